// What a certificate can be recognised by. Certificates are in DER form; an unreadable one gives empty bytes.
#pragma once

#include <string>

namespace engine {

std::string CertificateKey(const std::string& certificate);          // the public RSA key, as DER of PKCS#1
std::string CertificateFingerprint(const std::string& certificate);  // SHA-1, 20 bytes

}  // namespace engine
