/*
 * Holds the encodings, digests, ciphers and packing to known answers and round trips. Damaged or
 * foreign input has to come back as no result at all, which keeps it apart from a text that is
 * merely empty.
 */
#include "core/cipher.h"

#include "core/lzma.h"

namespace core {
namespace {

TEST(Cipher, Base64TakesOnlyWhatItWrites) {
  for (std::string bytes : {"", "f", "fo", "foo", "foob"}) EXPECT_EQ(FromBase64(ToBase64(bytes)), bytes);
  EXPECT_EQ(ToBase64("foob"), "Zm9vYg==");
  EXPECT_EQ(FromBase64("Zm9v\r\nYg==\n"), "foob");
  // Among these are a length that is no multiple of four, padding in the middle, a group of
  // nothing but padding, and characters outside the alphabet.
  for (auto wrong : {"Zm9vY", "Zm=vYg==", "Zm9v====", "Zm9-", "{\"a\":1}", "="})
    EXPECT_FALSE(FromBase64(wrong)) << wrong;
}

TEST(Cipher, DigestsAsPublished) {
  EXPECT_EQ(LowerHex(Hash(Digest::Md5, "abc")), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(LowerHex(Hash(Digest::Sha1, "abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
  EXPECT_EQ(LowerHex(Hash(Digest::RipeMd160, "abc")), "8eb208f7e05d987a9b044a8e98c6b087f15a0bfc");
  EXPECT_EQ(LowerHex(Hmac(Digest::Sha256, "Jefe", "what do ya want for nothing?")),
            "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
}

TEST(Cipher, AesAsPublished) {
  std::string key, start, text;  // the first block of the standard's example for chained blocks
  for (int byte : {0x2b, 0x7e, 0x15, 0x16, 0x28, 0xae, 0xd2, 0xa6, 0xab, 0xf7, 0x15, 0x88, 0x09, 0xcf, 0x4f, 0x3c}) {
    key += char(byte);
  }
  for (int byte : {0x6b, 0xc1, 0xbe, 0xe2, 0x2e, 0x40, 0x9f, 0x96, 0xe9, 0x3d, 0x7e, 0x11, 0x73, 0x93, 0x17, 0x2a}) {
    text += char(byte);
  }
  for (int byte = 0; byte < 16; ++byte) start += char(byte);
  // The text is exactly one block, so filling with zeros adds nothing and 16 bytes come out.
  auto bytes = AesEncipher(text, key, start, Fill::Zeros);
  ASSERT_TRUE(bytes);
  EXPECT_EQ(LowerHex(*bytes), "7649abac8119b246cee98e9b12e9197d");
  EXPECT_EQ(AesDecipher(*bytes, key, start, Fill::Zeros), text);
  EXPECT_FALSE(AesEncipher(text, "short", start, Fill::Zeros));
}

// Files of players carry this form, so it never changes.
TEST(Cipher, TextUnderAPassword) {
  std::string password = "q8vskhemqtwb3yfgufs0agkvrcb6fty";
  EXPECT_EQ(PasswordKey(password), "CTI8UHY4U9EBCAMN");
  EXPECT_FALSE(PasswordKey("ninebytes"));
  EXPECT_TRUE(PasswordKey("ten bytes!"));
  for (std::string text : {"", "金币 100", "sixteen bytes ok"}) {
    auto enciphered = EncipherText(text, password);
    ASSERT_TRUE(enciphered);
    // The filling adds at least one byte: up to 15 bytes make one block of 16, or 24 characters in
    // Base64, while 16 bytes make two blocks, 32 bytes and 44 characters.
    EXPECT_EQ(enciphered->size(), text.size() < 16 ? 24u : 44u);
    EXPECT_EQ(DecipherText(*enciphered, password), text);
  }
  for (auto wrong : {"", "{\"Gold\":1}", "AAAA", "AAAAAAAAAAAAAAAAAAAAAA=="}) {
    EXPECT_FALSE(DecipherText(wrong, password)) << wrong;
  }
}

TEST(Lzma, PacksWithItsLengthAndRefusesDamage) {
  std::string bytes;
  for (int i = 0; i < 20'000; ++i) bytes += std::to_string(i % 97);
  auto packed = PackLzma(bytes);
  ASSERT_TRUE(packed);
  EXPECT_LT(packed->size(), bytes.size() / 20);
  uint64_t length = 0;
  // The LZMA header is one byte of properties and four of dictionary size, then the length in
  // eight bytes, lowest first; the plain copy relies on a little-endian machine.
  std::memcpy(&length, packed->data() + 5, sizeof(length));
  EXPECT_EQ(length, bytes.size());
  EXPECT_EQ(UnpackLzma(*packed), bytes);
  // The limit is inclusive: the exact size passes and one byte less is refused.
  EXPECT_EQ(UnpackLzma(*packed, bytes.size()), bytes);
  EXPECT_FALSE(UnpackLzma(*packed, bytes.size() - 1));
  EXPECT_FALSE(UnpackLzma(packed->substr(0, packed->size() / 2)));
  EXPECT_FALSE(UnpackLzma("no packed bytes at all"));
  EXPECT_EQ(UnpackLzma(*PackLzma("")), "");
}

}  // namespace
}  // namespace core
