/*
 * Builds server addresses, signs requests and compares the server's certificate with two pins. The
 * address and salt settings are looked up anew on each call, while the verifier copies its pins
 * when constructed. A pin changed later therefore reaches only verifiers made afterwards.
 */
#include "server/net_config.h"

#include "core/cipher.h"
#include "core/debugger.h"
#include "engine/certificate.h"
#include "engine/sequence.h"
#include "engine/settings.h"

namespace Vyx::Net::NetConfig {
namespace {

std::string Setting(const char* name) { return engine::Settings::Get().GetText(name); }
std::string UpperHex(std::string_view bytes) {
  return Util::Utils::ToHexString({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}

}  // namespace

bool HasServer() { return !Setting(kHost).empty(); }

std::string GetPath(const std::string& ip) {
  std::string host = Setting(kHost), port = ":12020";
  size_t colon = host.find(':');
  if (colon != host.npos) port = host.substr(colon), host.resize(colon);
  return "https://" + (ip.empty() ? host : ip) + port;
}

std::string GetIP(int index) { return Setting(kIPs[index == 1]); }
// Not from the source of the rules: when the network fails must not change a game.
std::string RandomIP() { return GetIP(engine::Sequences::Get().random.Int(0, 2)); }

std::string GetSHA256(int64_t time, std::string_view body) {
  return UpperHex(core::Hash(core::Digest::Sha256, Setting(kSalt) + std::to_string(time) + std::string(body)));
}

CTolvanSSLCertVerify::CTolvanSSLCertVerify() : key_(Setting(kPublicKey)), fingerprint_(Setting(kFingerprint)) {}

bool CTolvanSSLCertVerify::ValidateCertificate(const std::string& certificate) const {
  std::string key = UpperHex(engine::CertificateKey(certificate));
  std::string fingerprint = UpperHex(engine::CertificateFingerprint(certificate));
  // An unset pin and a value that could not be extracted are both empty and would compare equal,
  // so empty values are ruled out first.
  if (!key.empty() && !fingerprint.empty() && key == key_ && fingerprint == fingerprint_) return true;
  Debugger::LogFormat("!!!!!!!!!SSL[{0}][{1}] Certificate Info Verify Failed!!!!!!!!!", key == key_ ? "" : key,
                      fingerprint == fingerprint_ ? "" : fingerprint);  // only what is wrong: pins stay out of the log
  return false;
}

}  // namespace Vyx::Net::NetConfig
