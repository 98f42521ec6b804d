// Where the game server is, and how the two recognise each other. All of it are stored settings and none is ever
// logged; while no host is set there is no server.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Vyx::Net::NetConfig {

constexpr const char* kHost = "server_host";                    // a name, and a port if it isn't the usual one
constexpr const char* kIPs[] = {"server_ip_0", "server_ip_1"};  // IPv4 addresses of the same server
constexpr const char* kSalt = "server_salt";                    // signs what is sent: 37 upper-case hex digits
// The one certificate that the server may show, both as upper-case hex digits.
constexpr const char* kPublicKey = "server_key";            // 540 digits
constexpr const char* kFingerprint = "server_fingerprint";  // SHA-1

bool HasServer();
std::string GetPath(const std::string& ip);  // the address to send to; an empty ip stands for the host's name
std::string GetIP(int index);                // the first one for an unknown index
std::string RandomIP();

// What shows the server that a request comes from the game.
std::string GetSHA256(int64_t time, std::string_view body);

// Accepts only the pinned certificate. With unset pins nobody is accepted. From any thread.
class CTolvanSSLCertVerify {
 public:
  CTolvanSSLCertVerify();  // reads the pins
  bool ValidateCertificate(const std::string& certificate) const;

 private:
  std::string key_, fingerprint_;
};

}  // namespace Vyx::Net::NetConfig
