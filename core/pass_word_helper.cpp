/*
 * Wraps the ciphers and digests of core so that they take and give texts. Each function first
 * shapes its password into key bytes, then calls the cipher, then writes the bytes as Base64 or
 * hex digits; the reverse functions undo these steps in opposite order. A failed step leaves an
 * empty Result that is passed on to the end, where the DES functions replace it with a fixed
 * message.
 */
#include "core/pass_word_helper.h"

#include "core/debugger.h"
#include "engine/settings.h"

namespace PassWordHelper {
namespace {

using core::Way;

std::string Hex(std::string_view bytes) {
  return Vyx::Util::Utils::ToHexString({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}
// Counts bytes, not letters, so a long password may be cut inside a UTF-8 letter.
std::string Blanks(Text text, size_t length) {
  std::string filled(text.substr(0, length));
  filled.resize(length, ' ');
  return filled;
}
// Eight characters as one byte each.
std::string Ascii8(Text text) {
  std::string bytes;
  for (char c : text) {
    if ((c & 0xc0) == 0x80) continue;  // the rest of a letter
    bytes += c & 0x80 ? '?' : c;
    if (bytes.size() == 8) break;
  }
  return bytes;
}

}  // namespace

Result HashAlgorithmBase(core::Digest digest, Text source) {
  return source.empty() ? Result() : Hex(core::Hash(digest, source));
}
// With a salt, even an empty source has a digest, because the brackets are hashed too. Without
// one, the source is hashed as it is.
Result Md532Salt(Text source, Text salt) {
  return Md532(salt.empty() ? std::string(source) : std::string(source) + "『" + std::string(salt) + "』");
}
Result HmacAlgorithmBase(core::Digest digest, Text source, Text keyVal) {
  return source.empty() ? Result() : Hex(core::Hmac(digest, keyVal, source));
}

Result AesStr(Text source, Text keyVal, Text ivVal) {
  // Both passwords must yield a key before either is dereferenced.
  auto key = core::PasswordKey(keyVal), start = core::PasswordKey(ivVal);
  auto bytes = key && start ? core::AesEncipher(source, *key, *start, core::Fill::Marked) : Result();
  return bytes ? core::ToBase64(*bytes) : Result();
}
Result UnAesStr(Text source, Text keyVal, Text ivVal) {
  auto key = core::PasswordKey(keyVal), start = core::PasswordKey(ivVal), bytes = core::FromBase64(source);
  return key && start && bytes ? core::AesDecipher(*bytes, *key, *start, core::Fill::Marked) : Result();
}
Result AesByte(Text data, Text keyVal, Text ivVal) {
  return core::AesEncipher(data, Blanks(keyVal, 32), Blanks(ivVal, 16), core::Fill::Marked);
}
Result UnAesByte(Text data, Text keyVal, Text ivVal) {
  return core::AesDecipher(data, Blanks(keyVal, 32), Blanks(ivVal, 16), core::Fill::Marked);
}

Result Rsa(Text source) {
  auto bytes = core::RsaEncipher(source, engine::Settings::Get().GetText(PublicRsaKey));
  return bytes ? core::ToBase64(*bytes) : Result();
}
Result UnRsa(Text source) {
  auto bytes = core::FromBase64(source);
  return bytes ? core::RsaDecipher(*bytes, engine::Settings::Get().GetText(PrivateRsaKey)) : Result();
}

std::string Des(Text source, Text keyVal, Text ivVal) {
  auto bytes = core::Des(Way::Encipher, source, Ascii8(keyVal), Ascii8(ivVal));
  if (!bytes) return "转换出错！";
  std::string text = Hex(*bytes);
  // Goes from the end to the front, so that an inserted dash doesn't shift the places still to
  // come: "01ABFF" becomes "01AB-FF", then "01-AB-FF".
  for (size_t at = text.size() - 2; at > 0; at -= 2) text.insert(at, "-");
  return text;
}
std::string UnDes(Text source, Text keyVal, Text ivVal) {
  constexpr const char* kFailed = "解密出错！";
  std::string bytes;
  // Running up to and including source.size() makes an empty source or a trailing dash give an
  // empty piece, which fails below instead of passing unnoticed.
  for (size_t at = 0; at <= source.size();) {
    size_t end = std::min(source.find('-', at), source.size());
    auto digits = Str2Bytes(source.substr(at, end - at));
    if (!digits || digits->size() != 1) return kFailed;
    bytes += *digits;
    at = end + 1;
  }
  return core::Des(Way::Decipher, bytes, Ascii8(keyVal), Ascii8(ivVal)).value_or(kFailed);
}

std::string Des3(Text source, Text keyVal) {
  auto key = core::PasswordKey(keyVal);
  auto bytes = key ? core::TripleDes(Way::Encipher, source, *key) : Result();
  return bytes ? Hex(*bytes) : "TripleDES加密出现错误";
}
std::string UnDes3(Text source, Text keyVal) {
  auto key = core::PasswordKey(keyVal), bytes = Str2Bytes(source);
  return (key && bytes ? core::TripleDes(Way::Decipher, *bytes, *key) : Result()).value_or("TripleDES解密出现错误");
}

Result Str2Bytes(Text source) {
  auto digits = std::count_if(source.begin(), source.end(), [](char c) { return c != ' '; });
  auto bytes = Vyx::Util::Utils::strToHexByte(source);
  // An odd count can't form whole bytes, and each pair must have given one: "01 AB" counts four
  // digits and needs two bytes.
  if (digits % 2 || bytes.size() * 2 != size_t(digits)) return {};
  return std::string(bytes.begin(), bytes.end());
}

}  // namespace PassWordHelper

void NetEncrypt::RSAGenerateKey(std::string& privateKey, std::string& publicKey) {
  core::RsaKeys keys = core::NewRsaKeys();
  privateKey = keys.privateKey;
  publicKey = keys.publicKey;
}

void NetEncrypt::EncryptTest() {
  std::string privateKey, password;
  RSAGenerateKey(privateKey, password);
  Debugger::Log("加密前：test string");
  // The public key's text merely serves as password and start value here; no RSA cipher runs.
  auto secret = PassWordHelper::AesStr("test string", password, password);
  Debugger::Log("解密后：" + PassWordHelper::UnAesStr(secret.value_or(""), password, password).value_or(""));
}
