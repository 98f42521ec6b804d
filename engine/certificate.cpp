/*
 * Parses certificates with OpenSSL and derives two marks from them: the public key encoded anew,
 * and a hash over the bytes as they were given.
 */
#include "engine/certificate.h"

#include <openssl/sha.h>
#include <openssl/x509.h>

namespace engine {
namespace {

std::unique_ptr<X509, decltype(&X509_free)> Read(const std::string& certificate) {
  auto* bytes = reinterpret_cast<const unsigned char*>(certificate.data());
  // d2i_X509 moves the pointer it is given, so it gets a local one. On failure the result holds
  // null.
  return {d2i_X509(nullptr, &bytes, long(certificate.size())), X509_free};
}

}  // namespace

std::string CertificateKey(const std::string& certificate) {
  auto read = Read(certificate);
  // The key is borrowed from `read`: it must not be freed, and `read` has to outlive its use.
  EVP_PKEY* key = read ? X509_get0_pubkey(read.get()) : nullptr;
  if (!key || EVP_PKEY_base_id(key) != EVP_PKEY_RSA) return {};
  unsigned char* bytes = nullptr;
  // Given a null pointer, OpenSSL allocates the buffer itself, hence the OPENSSL_free below.
  int length = i2d_PublicKey(key, &bytes);
  std::string der(reinterpret_cast<char*>(bytes), length > 0 ? size_t(length) : 0);
  OPENSSL_free(bytes);
  return der;
}

std::string CertificateFingerprint(const std::string& certificate) {
  if (!Read(certificate)) return {};
  std::string digest(SHA_DIGEST_LENGTH, '\0');
  SHA1(reinterpret_cast<const unsigned char*>(certificate.data()), certificate.size(),
       reinterpret_cast<unsigned char*>(digest.data()));
  return digest;
}

}  // namespace engine
