#include "core/cipher.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

namespace core {
namespace {

const unsigned char* Data(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }
unsigned char* Data(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

const EVP_MD* Find(Digest digest) {
  switch (digest) {
    case Digest::Md5:
      return EVP_md5();
    case Digest::Sha1:
      return EVP_sha1();
    case Digest::Sha256:
      return EVP_sha256();
    case Digest::Sha384:
      return EVP_sha384();
    case Digest::Sha512:
      return EVP_sha512();
    case Digest::RipeMd160:
      return EVP_ripemd160();
  }
  return nullptr;
}

std::optional<std::string> Aes(bool encipher, std::string_view bytes, std::string_view key, std::string_view start,
                               bool marked) {
  const EVP_CIPHER* cipher = key.size() == 16   ? EVP_aes_128_cbc()
                             : key.size() == 24 ? EVP_aes_192_cbc()
                             : key.size() == 32 ? EVP_aes_256_cbc()
                                                : nullptr;
  if (!cipher || start.size() != 16 || bytes.size() > size_t(INT32_MAX) - 16) return {};
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  std::string result(bytes.size() + 16, '\0');
  int length = 0, rest = 0;
  if (!context || !EVP_CipherInit_ex(context.get(), cipher, nullptr, Data(key), Data(start), encipher) ||
      !EVP_CIPHER_CTX_set_padding(context.get(), marked) ||
      !EVP_CipherUpdate(context.get(), Data(result), &length, Data(bytes), int(bytes.size())) ||
      !EVP_CipherFinal_ex(context.get(), Data(result) + length, &rest)) {
    return {};
  }
  result.resize(size_t(length + rest));
  return result;
}

}  // namespace

std::string ToBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // one more for the end mark that the library writes
  text.resize(size_t(EVP_EncodeBlock(Data(text), Data(bytes), int(bytes.size()))));
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  auto blank = [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; };
  std::string clean;
  if (std::any_of(text.begin(), text.end(), blank)) {
    std::copy_if(text.begin(), text.end(), std::back_inserter(clean), [&](char c) { return !blank(c); });
    text = clean;
  }
  if (text.empty()) return std::string();
  size_t end = text.find_last_not_of('=') + 1, fill = text.size() - end;
  // The library takes the fill anywhere.
  if (text.size() % 4 || fill > 2 || text.substr(0, end).find('=') != text.npos) return {};
  std::string bytes(text.size() / 4 * 3, '\0');
  if (EVP_DecodeBlock(Data(bytes), Data(text), int(text.size())) < 0) return {};
  bytes.resize(bytes.size() - fill);
  return bytes;
}

std::string Hash(Digest digest, std::string_view bytes) {
  std::string result(EVP_MAX_MD_SIZE, '\0');
  unsigned length = 0;
  EVP_Digest(bytes.data(), bytes.size(), Data(result), &length, Find(digest), nullptr);
  result.resize(length);
  return result;
}

std::string Hmac(Digest digest, std::string_view key, std::string_view bytes) {
  std::string result(EVP_MAX_MD_SIZE, '\0');
  unsigned length = 0;
  HMAC(Find(digest), key.data(), int(key.size()), Data(bytes), bytes.size(), Data(result), &length);
  result.resize(length);
  return result;
}

std::string LowerHex(std::string_view bytes) {
  std::string text;
  for (unsigned char byte : bytes) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

std::optional<std::string> AesEncipher(std::string_view bytes, std::string_view key, std::string_view start,
                                       Fill fill) {
  if (fill == Fill::Marked) return Aes(true, bytes, key, start, true);
  std::string filled(bytes);
  filled.resize((bytes.size() + 15) / 16 * 16);
  return Aes(true, filled, key, start, false);
}

std::optional<std::string> AesDecipher(std::string_view bytes, std::string_view key, std::string_view start,
                                       Fill fill) {
  return Aes(false, bytes, key, start, fill == Fill::Marked);
}

std::optional<std::string> PasswordKey(std::string_view password) {
  std::string key = ToBase64(password);
  if (key.size() < 16) return {};
  key.resize(16);
  for (char& c : key) {
    if (c >= 'a' && c <= 'z') c = char(c - 'a' + 'A');
  }
  return key;
}

std::optional<std::string> EncipherText(std::string_view text, std::string_view password) {
  auto key = PasswordKey(password);
  auto bytes = key ? AesEncipher(text, *key, *key, Fill::Marked) : std::nullopt;
  return bytes ? std::optional(ToBase64(*bytes)) : std::nullopt;
}

std::optional<std::string> DecipherText(std::string_view text, std::string_view password) {
  auto key = PasswordKey(password);
  auto bytes = key ? FromBase64(text) : std::nullopt;
  return bytes ? AesDecipher(*bytes, *key, *key, Fill::Marked) : std::nullopt;
}

}  // namespace core
