// Ciphers, digests and Base64. Bytes in, bytes out, from any thread; what cannot be done answers none.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace core {

std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);  // blanks and line ends are passed over

enum class Digest { Md5, Sha1, Sha256, Sha384, Sha512, RipeMd160 };
std::string Hash(Digest digest, std::string_view bytes);
std::string Hmac(Digest digest, std::string_view key, std::string_view bytes);
std::string LowerHex(std::string_view bytes);

// AES, each block chained to the one before. A key has 16, 24 or 32 bytes, the start value 16. The last block is
// filled up either so that the fill can be told from the text, or with zeros, which a reader has to cut off itself.
enum class Fill { Marked, Zeros };
std::optional<std::string> AesEncipher(std::string_view bytes, std::string_view key, std::string_view start, Fill fill);
std::optional<std::string> AesDecipher(std::string_view bytes, std::string_view key, std::string_view start, Fill fill);

// DES, each block chained to the one before, with a key and a start value of 8 bytes; keys that hide nothing are
// refused. Triple DES: a key of 16 bytes, each block by itself. Both mark how the last block was filled.
enum class Way { Encipher, Decipher };
std::optional<std::string> Des(Way way, std::string_view bytes, std::string_view key, std::string_view start);
std::optional<std::string> TripleDes(Way way, std::string_view bytes, std::string_view key);

// RSA with OAEP; keys as PEM texts. Only so many bytes fit: 86 for the keys made here.
struct RsaKeys {
  std::string privateKey, publicKey;
};
RsaKeys NewRsaKeys();  // of 1024 bits
std::optional<std::string> RsaEncipher(std::string_view bytes, std::string_view publicKey);
std::optional<std::string> RsaDecipher(std::string_view bytes, std::string_view privateKey);

// The form of save files: Base64 of AES, key and start value both made from the password, which needs ten bytes.
// Deciphering with a wrong password nearly always answers none.
std::optional<std::string> EncipherText(std::string_view text, std::string_view password);
std::optional<std::string> DecipherText(std::string_view text, std::string_view password);
std::optional<std::string> PasswordKey(std::string_view password);  // those 16 bytes

}  // namespace core
