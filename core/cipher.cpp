/*
 * Wraps OpenSSL so that callers hand over and get back plain strings. The AES and both DES forms
 * end in Run, RSA ends in RunRsa, and a failure in either comes out as an empty optional.
 * EncipherText puts the parts together: PasswordKey makes the key, AES enciphers, Base64 makes it
 * text; DecipherText goes the same way back. Nothing is kept between calls.
 */
#include "core/cipher.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/pem.h>
#include <openssl/rsa.h>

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
  // Reached only with a value outside the enum.
  return nullptr;
}

// The key's length is not checked here, and OpenSSL reads as many bytes as the cipher needs.
// Callers must check it first, as Aes, Des and TripleDes do.
std::optional<std::string> Run(const EVP_CIPHER* cipher, bool encipher, std::string_view bytes, std::string_view key,
                               std::string_view start, bool marked) {
  // A cipher without chaining has a start value of length 0, so TripleDes passes an empty one. The
  // upper bound keeps the size, with 16 more bytes, within the int that OpenSSL counts in.
  if (!cipher || int(start.size()) != EVP_CIPHER_get_iv_length(cipher) || bytes.size() > size_t(INT32_MAX) - 16)
    return {};
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  // Marking the fill adds at most one block, which is 16 bytes for AES and 8 for DES.
  std::string result(bytes.size() + 16, '\0');
  int length = 0, rest = 0;
  // The fill can be set only after the cipher is. Without marking, the final step fails unless the
  // bytes make up whole blocks; with it, deciphering fails there if the fill is malformed.
  if (!context || !EVP_CipherInit_ex(context.get(), cipher, nullptr, Data(key), Data(start), encipher) ||
      !EVP_CIPHER_CTX_set_padding(context.get(), marked) ||
      !EVP_CipherUpdate(context.get(), Data(result), &length, Data(bytes), int(bytes.size())) ||
      !EVP_CipherFinal_ex(context.get(), Data(result) + length, &rest)) {
    return {};
  }
  // Five bytes under marked AES: the update writes 0 bytes, the final step 16, and the 21 reserved
  // are cut to 16.
  result.resize(size_t(length + rest));
  return result;
}

std::optional<std::string> Aes(bool encipher, std::string_view bytes, std::string_view key, std::string_view start,
                               bool marked) {
  // The key's length chooses the kind of AES; any other length leaves null, which Run refuses.
  const EVP_CIPHER* cipher = key.size() == 16   ? EVP_aes_128_cbc()
                             : key.size() == 24 ? EVP_aes_192_cbc()
                             : key.size() == 32 ? EVP_aes_256_cbc()
                                                : nullptr;
  return Run(cipher, encipher, bytes, key, start, marked);
}

}  // namespace

std::string ToBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // one more for the end mark that the library writes
  // EVP_EncodeBlock doesn't count the end mark, so this cuts it off. Four bytes reserve 6 / 3 * 4
  // + 1 = 9 and leave 8.
  text.resize(size_t(EVP_EncodeBlock(Data(text), Data(bytes), int(bytes.size()))));
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  auto blank = [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; };
  // Declared outside the branch because `text` goes on to point into it.
  std::string clean;
  if (std::any_of(text.begin(), text.end(), blank)) {
    std::copy_if(text.begin(), text.end(), std::back_inserter(clean), [&](char c) { return !blank(c); });
    text = clean;
  }
  if (text.empty()) return std::string();
  // "QQ==" has end 2 and fill 2. With nothing but "====" the search finds no place, npos + 1 wraps
  // to 0, and the fill of 4 is refused.
  size_t end = text.find_last_not_of('=') + 1, fill = text.size() - end;
  // The library takes the fill anywhere.
  if (text.size() % 4 || fill > 2 || text.substr(0, end).find('=') != text.npos) return {};
  std::string bytes(text.size() / 4 * 3, '\0');
  if (EVP_DecodeBlock(Data(bytes), Data(text), int(text.size())) < 0) return {};
  // The library decodes each '=' as zero bits and counts the bytes in full: "QQ==" gives three, of
  // which only the first, 'A', belongs to the text.
  bytes.resize(bytes.size() - fill);
  return bytes;
}

// The result is raw bytes, 16 for Md5 and 32 for Sha256; LowerHex makes them readable.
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
  // Unsigned, since a negative char would give a negative index. The byte 0xab becomes "ab".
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
  // Rounds up to whole blocks: 20 bytes become 32, while 16 stay 16 and none stay none.
  filled.resize((bytes.size() + 15) / 16 * 16);
  return Aes(true, filled, key, start, false);
}

std::optional<std::string> AesDecipher(std::string_view bytes, std::string_view key, std::string_view start,
                                       Fill fill) {
  // With Fill::Zeros the fill comes back as part of the text, because nothing tells how long it
  // was.
  return Aes(false, bytes, key, start, fill == Fill::Marked);
}

std::optional<std::string> Des(Way way, std::string_view bytes, std::string_view key, std::string_view start) {
  // They encipher twice to the text itself, or undo each other. The lowest bit of a byte doesn't count.
  static constexpr std::string_view kWeak[] = {
      {"\0\0\0\0\0\0\0\0", 8},
      {"\xfe\xfe\xfe\xfe\xfe\xfe\xfe\xfe", 8},
      {"\xe0\xe0\xe0\xe0\xf0\xf0\xf0\xf0", 8},
      {"\x1e\x1e\x1e\x1e\x0e\x0e\x0e\x0e", 8},
      {"\0\x1e\0\x1e\0\x0e\0\x0e", 8},
      {"\x1e\0\x1e\0\x0e\0\x0e\0", 8},
      {"\0\xe0\0\xe0\0\xf0\0\xf0", 8},
      {"\xe0\0\xe0\0\xf0\0\xf0\0", 8},
      {"\0\xfe\0\xfe\0\xfe\0\xfe", 8},
      {"\xfe\0\xfe\0\xfe\0\xfe\0", 8},
      {"\x1e\xe0\x1e\xe0\x0e\xf0\x0e\xf0", 8},
      {"\xe0\x1e\xe0\x1e\xf0\x0e\xf0\x0e", 8},
      {"\x1e\xfe\x1e\xfe\x0e\xfe\x0e\xfe", 8},
      {"\xfe\x1e\xfe\x1e\xfe\x0e\xfe\x0e", 8},
      {"\xe0\xfe\xe0\xfe\xf0\xfe\xf0\xfe", 8},
      {"\xfe\xe0\xfe\xe0\xfe\xf0\xfe\xf0", 8},
  };
  std::string plain(key);
  // Clears the bit that doesn't count, so one entry covers all spellings of a key: 0xff is
  // compared as 0xfe and 0x01 as 0.
  for (char& c : plain) c = char(c & 0xfe);
  if (key.size() != 8 || std::count(std::begin(kWeak), std::end(kWeak), plain)) return {};
  // The library has the single form no more; three times the same key is the same.
  std::string thrice = std::string(key) + std::string(key) + std::string(key);
  return Run(EVP_des_ede3_cbc(), way == Way::Encipher, bytes, thrice, start, true);
}

std::optional<std::string> TripleDes(Way way, std::string_view bytes, std::string_view key) {
  if (key.size() != 16) return {};
  // The two halves are two keys; the first serves again for the third pass. Each block stands by
  // itself, hence no start value.
  return Run(EVP_des_ede_ecb(), way == Way::Encipher, bytes, key, {}, true);
}

namespace {

using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Memory = std::unique_ptr<BIO, decltype(&BIO_free)>;

// Enciphering and deciphering have the same signatures in OpenSSL, so the caller chooses the way
// by the pair of functions it passes.
std::optional<std::string> RunRsa(const Key& key, decltype(&EVP_PKEY_encrypt_init) begin,
                                  decltype(&EVP_PKEY_encrypt) run, std::string_view bytes) {
  // ReadKey gives null for a text that is no such key.
  if (!key) return {};
  std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)> context(EVP_PKEY_CTX_new(key.get(), nullptr),
                                                                      EVP_PKEY_CTX_free);
  // As long as the modulus, 128 bytes for 1024 bits. Deciphering yields less, and `run` sets the
  // true length.
  std::string result(size_t(EVP_PKEY_get_size(key.get())), '\0');
  size_t length = result.size();
  if (!context || begin(context.get()) <= 0 ||
      EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_OAEP_PADDING) <= 0 ||
      run(context.get(), Data(result), &length, Data(bytes), bytes.size()) <= 0) {
    return {};
  }
  result.resize(length);
  return result;
}

template <class Reader>
Key ReadKey(std::string_view text, Reader read) {
  Memory memory(BIO_new_mem_buf(text.data(), int(text.size())), BIO_free);
  // Without a callback of its own, OpenSSL would ask for the password of a locked key on the
  // terminal.
  auto noPassword = [](char*, int, int, void*) { return 0; };
  return Key(read(memory.get(), nullptr, noPassword, nullptr), EVP_PKEY_free);
}

}  // namespace

RsaKeys NewRsaKeys() {
  Key key(EVP_RSA_gen(1024), EVP_PKEY_free);
  auto text = [&](auto write) {
    Memory memory(BIO_new(BIO_s_mem()), BIO_free);
    write(memory.get());
    char* bytes = nullptr;
    // The pointer leads into the memory of the BIO, so the bytes are copied before that is freed.
    long length = BIO_get_mem_data(memory.get(), &bytes);
    return std::string(bytes, size_t(length));
  };
  // Written without a password, as ReadKey can supply none.
  return {text([&](BIO* to) { PEM_write_bio_PrivateKey(to, key.get(), nullptr, nullptr, 0, nullptr, nullptr); }),
          text([&](BIO* to) { PEM_write_bio_PUBKEY(to, key.get()); })};
}
std::optional<std::string> RsaEncipher(std::string_view bytes, std::string_view publicKey) {
  return RunRsa(ReadKey(publicKey, PEM_read_bio_PUBKEY), EVP_PKEY_encrypt_init, EVP_PKEY_encrypt, bytes);
}
std::optional<std::string> RsaDecipher(std::string_view bytes, std::string_view privateKey) {
  return RunRsa(ReadKey(privateKey, PEM_read_bio_PrivateKey), EVP_PKEY_decrypt_init, EVP_PKEY_decrypt, bytes);
}

std::optional<std::string> PasswordKey(std::string_view password) {
  std::string key = ToBase64(password);
  // Ten bytes make 16 characters of Base64, nine only 12. From a longer password just the first 12
  // bytes count.
  if (key.size() < 16) return {};
  key.resize(16);
  // Part of the file format: without it, texts enciphered before could not be read. The password
  // "abcdefghij" gives "YWJjZGVmZ2hpag==" and so the key "YWJJZGVMZ2HPAG==".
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
  // No key means no bytes either, so the next line reads *key only when there is one.
  auto bytes = key ? FromBase64(text) : std::nullopt;
  return bytes ? AesDecipher(*bytes, *key, *key, Fill::Marked) : std::nullopt;
}

}  // namespace core
