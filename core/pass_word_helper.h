// Digests and ciphers of texts, under the names that the game's files and tools know them by. The save files use
// cipher.h itself.
//
// Digests are upper-case hex digits, and none for an empty text. A cipher that fails answers none; the DES ciphers
// answer a text that says so.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/cipher.h"

namespace PassWordHelper {

using Text = std::string_view;
using Result = std::optional<std::string>;

// Without keys of their own the two RSA ciphers fail. PEM texts, in the stored settings.
constexpr const char *PublicRsaKey = "PublicRsaKey", *PrivateRsaKey = "PrivateRsaKey";

inline bool IsEmpty(Text value) { return value.empty(); }
Result HashAlgorithmBase(core::Digest digest, Text source);
inline Result Md532(Text source) { return HashAlgorithmBase(core::Digest::Md5, source); }
Result Md532Salt(Text source, Text salt);
inline Result Sha1(Text source) { return HashAlgorithmBase(core::Digest::Sha1, source); }
inline Result Sha256(Text source) { return HashAlgorithmBase(core::Digest::Sha256, source); }
inline Result Sha512(Text source) { return HashAlgorithmBase(core::Digest::Sha512, source); }
Result HmacAlgorithmBase(core::Digest digest, Text source, Text keyVal);
inline Result HmacSha1(Text source, Text keyVal) { return HmacAlgorithmBase(core::Digest::Sha1, source, keyVal); }
inline Result HmacSha256(Text source, Text keyVal) { return HmacAlgorithmBase(core::Digest::Sha256, source, keyVal); }
inline Result HmacSha384(Text source, Text keyVal) { return HmacAlgorithmBase(core::Digest::Sha384, source, keyVal); }
inline Result HmacSha512(Text source, Text keyVal) { return HmacAlgorithmBase(core::Digest::Sha512, source, keyVal); }
inline Result HmacMd5(Text source, Text keyVal) { return HmacAlgorithmBase(core::Digest::Md5, source, keyVal); }
inline Result HmacRipeMd160(Text source, Text keyVal) {
  return HmacAlgorithmBase(core::Digest::RipeMd160, source, keyVal);
}

// Passwords need ten bytes, of which twelve count. The result is Base64.
Result AesStr(Text source, Text keyVal, Text ivVal);
Result UnAesStr(Text source, Text keyVal, Text ivVal);
// Passwords of any length, filled up with blanks; bytes in and out.
Result AesByte(Text data, Text keyVal, Text ivVal);
Result UnAesByte(Text data, Text keyVal, Text ivVal);

Result Rsa(Text source);
Result UnRsa(Text source);

// Passwords of eight characters, the rest doesn't count. "01-AB-FF"
std::string Des(Text source, Text keyVal, Text ivVal);
std::string UnDes(Text source, Text keyVal, Text ivVal);
// "01ABFF"
std::string Des3(Text source, Text keyVal);
std::string UnDes3(Text source, Text keyVal);

inline std::string Base64(Text source) { return core::ToBase64(source); }
inline Result UnBase64(Text source) { return core::FromBase64(source); }
Result Str2Bytes(Text source);  // of hex digits; blanks don't count

}  // namespace PassWordHelper

namespace NetEncrypt {

inline PassWordHelper::Result Encrypt_UTF8(std::string_view text, std::string_view password) {
  return core::EncipherText(text, password);
}
inline PassWordHelper::Result DesDecrypt(std::string_view text, std::string_view password) {
  return core::DecipherText(text, password);
}
void RSAGenerateKey(std::string& privateKey, std::string& publicKey);
void EncryptTest();  // says in the log whether a text comes back

}  // namespace NetEncrypt
