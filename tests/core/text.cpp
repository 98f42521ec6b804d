/*
 * Checks the text helpers against literal results: filling numbered items of a format, cutting by
 * characters, hex in both directions, and joining values. A format that cannot be filled comes
 * back unchanged with one report, which CaughtReports collects.
 */
#include "core/text.h"

#include "core/error_reports.h"
#include "engine/random.h"

namespace Vyx::Util::Utils {
namespace {

TEST(FormatString, FillsItems) {
  EXPECT_EQ(FormatString("{0:D2}:{1:D2}", 5, 125), "05:125");
  EXPECT_EQ(FormatString("{1}{0}{1}", "a", 2.5f), "2.5a2.5");
  // The sign does not count towards the five digits of D5. In hex a negative int shows its 32-bit
  // pattern: 2^32 - 42 is FFFFFFD6.
  EXPECT_EQ(FormatString("{0:D5}|{0:X2}|{1:X2}", -42, uint8_t(10)), "-00042|FFFFFFD6|0A");
  EXPECT_EQ(FormatString("{{{0}}}", true), "{True}");
  EXPECT_EQ(FormatString("{0}", INT64_MIN), "-9223372036854775808");
  EXPECT_EQ(FormatString("{0}", UINT64_MAX), "18446744073709551615");
}

TEST(FormatString, ReportsOnceWhatItCannotFillAndReturnsTheFormat) {
  core::CaughtReports reports;
  // 4294967296 is 2^32: an index narrowed to 32 bits would become 0 and wrongly find the 7.
  for (const char* format : {"{0", "0}", "{1}", "{}", "{-1}", "{0:Q9}", "{0:D9999999}", "{4294967296}"}) {
    EXPECT_EQ(FormatString(format, 7), format);
    auto caught = reports.Take();
    ASSERT_EQ(caught.size(), 1u) << format;
    EXPECT_EQ(caught[0].title, "Utils.FormatString");
    EXPECT_EQ(caught[0].message, "mFormatStringBudier try failure!!! string :" + std::string(format));
  }
}

TEST(Text, CutsByCharactersNotBytes) {
  // The limit includes the dots: 2 characters and 3 dots make 5. A limit of 2 has no room for
  // them, so the text is cut bare.
  EXPECT_EQ(CutString("abcdef", 5), "ab...");
  EXPECT_EQ(CutString("abc", 3), "abc");
  EXPECT_EQ(CutString("几年前几月前", 5), "几年...");
  EXPECT_EQ(CutString("abcdef", 2), "ab");
  EXPECT_EQ(CutString("abc", -1), "");
}

TEST(Text, Hex) {
  EXPECT_EQ(ToHexString(std::vector<uint8_t>{0, 171, 255}), "00ABFF");
  // Blanks are skipped and a lone last digit is a byte of its own, so F gives 15. One wrong digit
  // empties the whole result.
  EXPECT_EQ(strToHexByte("00 ab F"), (std::vector<uint8_t>{0, 171, 15}));
  EXPECT_TRUE(strToHexByte("0g").empty());
}

TEST(Text, UniqueIdsHave37Characters) {
  engine::Random random;
  // Both ids end in this same 42, padded to five digits, so they can differ only in the 32
  // characters before it.
  random.scriptedLong = [](int64_t, int64_t) { return 42; };
  std::string id = GenerateUUID();
  EXPECT_EQ(id.size(), 37u);
  EXPECT_EQ(id.substr(32), "00042");
  EXPECT_NE(id, GenerateUUID());
  EXPECT_EQ(GetString("a", 1, "", 2.5f), "a12.5");
}

}  // namespace
}  // namespace Vyx::Util::Utils
