/*
 * Checks numbers turned into text, text into numbers, and wide numbers into narrower ones, mostly
 * at the limits of the types.
 */
#include "engine/numbers.h"

namespace engine {
namespace {

TEST(Numbers, TextForPeople) {
  EXPECT_EQ(ToText(7.5f), "7.5");
  EXPECT_EQ(ToText(0.1f + 0.2f), "0.3");
  EXPECT_EQ(ToText(-0.f), "0");
  EXPECT_EQ(ToText(1234567.f), "1234567");
  EXPECT_EQ(ToText(0.1 + 0.2), "0.3");
  EXPECT_EQ(ToText(INT64_MIN), "-9223372036854775808");
  // This sum is not the float nearest to 0.3. ToText shortens it to 0.3, while the exact text must
  // lead back to the same bits.
  float odd = 0.1f + 0.2f;
  EXPECT_EQ(ParseNumber<float>(ToExactText(odd)), odd);
}

TEST(Numbers, ParsingTakesWholeNumbersOnly) {
  EXPECT_EQ(ParseNumber<int>(" +12 "), 12);
  EXPECT_EQ(ParseNumber<float>("-0.25"), -0.25f);
  // The last one is one more than an int can hold; it is refused, not clamped as in ToInt.
  for (const char* bad : {"", " ", "12a", "1,5", "1.5", "+-1", "+", "2147483648"}) {
    EXPECT_FALSE(ParseNumber<int>(bad)) << bad;
  }
  for (const char* bad : {"nan", "inf", "1e99", "1.5.2"}) EXPECT_FALSE(ParseNumber<float>(bad)) << bad;
  EXPECT_FALSE(ParseNumber<uint32_t>("-1"));
  EXPECT_EQ(ParseNumber("x", 3.5f), 3.5f);
}

TEST(Numbers, ConversionTruncatesAndSaturates) {
  EXPECT_EQ(ToInt(-2.9), -2);
  EXPECT_EQ(ToInt(1e20), INT32_MAX);
  EXPECT_EQ(ToInt(-1e20), INT32_MIN);
  EXPECT_EQ(ToInt(std::nan("")), 0);
  EXPECT_EQ(ToLong(9.3e18), INT64_MAX);
}

}  // namespace
}  // namespace engine
