/*
 * Checks digests and ciphers against known results and by round trips, and pins how each function
 * refuses input it cannot use. Some return an error text in place of a result and others return
 * nothing, so a caller has to know which kind it is using. The RSA functions read their keys from
 * the settings and give nothing until these are stored.
 */
#include "core/pass_word_helper.h"

#include "engine/files.h"
#include "engine/settings.h"

using namespace PassWordHelper;

namespace {

constexpr const char* kLong = "文字 and text, longer than a block";

TEST(PassWordHelper, DigestsAreUpperCaseAndNoneOfNothing) {
  EXPECT_EQ(Md532("abc"), "900150983CD24FB0D6963F7D28E17F72");
  EXPECT_EQ(Sha1("abc"), "A9993E364706816ABA3E25717850C26C9CD0D89D");
  EXPECT_EQ(HmacMd5("what do ya want for nothing?", "Jefe"), "750C783E6AB0B503EAA86E310A5DB738");
  EXPECT_EQ(Md532Salt("abc", ""), Md532("abc"));
  EXPECT_EQ(Md532Salt("abc", "x"), Md532("abc『x』"));
  EXPECT_FALSE(Sha256("") || HmacSha512("", "key"));
}

TEST(PassWordHelper, CiphersComeBackAndRefuseWhatIsTooShort) {
  std::string block = *Str2Bytes("0123456789ABCDEF"), key = *Str2Bytes("133457799BBCDFF1");
  auto known = core::Des(core::Way::Encipher, block, key, std::string(8, '\0'));
  ASSERT_TRUE(known);
  // Compares the first block only, since padding may follow it.
  EXPECT_EQ(known->substr(0, 8), Str2Bytes("85 E8 13 54 0F 0A B4 05"));

  std::string secret = Des(kLong, "password", "12345678 and more");
  EXPECT_EQ(secret.find_first_not_of("0123456789ABCDEF-"), secret.npos) << secret;
  EXPECT_EQ(secret[2], '-');
  // Key and vector count only up to their eighth character, so the longer texts used on either
  // side still match.
  EXPECT_EQ(UnDes(secret, "password!", "12345678"), kLong);
  EXPECT_EQ(Des("x", "short", "12345678"), "转换出错！");
  EXPECT_EQ(Des("x", std::string(8, '\1'), "12345678"), "转换出错！") << "a weak key";
  EXPECT_EQ(UnDes("", "password", "12345678"), "解密出错！");
  EXPECT_EQ(UnDes3(Des3(kLong, "ten letters"), "ten letters"), kLong);
  EXPECT_EQ(Des3("x", "too short"), "TripleDES加密出现错误");
  EXPECT_EQ(UnDes3("0", "ten letters"), "TripleDES解密出现错误");

  // Empty text is still padded to one block of 16 bytes, which is 24 characters in Base64.
  EXPECT_EQ(AesStr("", "ten letters", "ten letters")->size(), 24u);
  EXPECT_EQ(UnAesStr(*AesStr(kLong, "ten letters", "other words"), "ten letters", "other words"), kLong);
  EXPECT_FALSE(AesStr("x", "too short", "too short"));
  EXPECT_EQ(UnAesByte(*AesByte(kLong, "k", ""), "k ", " "), kLong) << "filled up with blanks";
  EXPECT_FALSE(UnAesByte("no block", "k", ""));
}

TEST(PassWordHelper, RsaNeedsKeysOfItsOwn) {
  engine::Files files{""};
  engine::Settings settings{files.Path("settings.xml")};
  EXPECT_FALSE(Rsa("secret") || UnRsa("c2VjcmV0"));
  std::string privateKey, publicKey;
  NetEncrypt::RSAGenerateKey(privateKey, publicKey);
  settings.SetText(PublicRsaKey, publicKey);
  settings.SetText(PrivateRsaKey, privateKey);
  EXPECT_EQ(UnRsa(*Rsa("secret")), "secret");
  // Random padding makes two results for the same text differ, so they cannot be compared to find
  // equal texts.
  EXPECT_NE(Rsa("secret"), Rsa("secret"));
  // One RSA block holds a limited text, set by key size and padding; 87 bytes exceed it and are
  // refused, not split.
  EXPECT_FALSE(Rsa(std::string(87, 'x')));
}

}  // namespace
