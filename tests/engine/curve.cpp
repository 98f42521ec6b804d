/*
 * Checks how Curve reads keys from text, what it gives between and beyond them, and which texts it
 * refuses.
 */
#include "engine/curve.h"

namespace engine {
namespace {

TEST(Curve, FollowsItsKeysAndHoldsItsEnds) {
  // A key is time, value, slope in, slope out. At 0.25 the cubic gives 0.15625 + 2 * 0.140625 - 2
  // * 0.046875 = 0.34375.
  Curve curve = *Curve::Parse("0,0,0,2|1,1,2,0");
  EXPECT_FLOAT_EQ(curve.At(-1), 0);
  EXPECT_FLOAT_EQ(curve.At(0.5f), 0.5f);
  EXPECT_FLOAT_EQ(curve.At(0.25f), 0.25f + 0.09375f);
  EXPECT_FLOAT_EQ(curve.At(7), 1);
  EXPECT_EQ(Curve().At(1), 0);

  curve.MoveKey(1, 2, 1);  // keeps its slopes
  // The span is now 2 long, so the slopes weigh double: 0.15625 + 4 * 0.140625 - 4 * 0.046875 =
  // 0.53125.
  EXPECT_FLOAT_EQ(curve.At(0.5f), 0.53125f);
  EXPECT_FLOAT_EQ(curve.At(2), 1);
  EXPECT_EQ(curve.Keys()[1].in, 2);
}

TEST(Curve, ShortKeysRunSmoothlyWithoutSwingingPast) {
  Curve curve = *Curve::Parse("0 0 | 0.1 1 | 0.2 1 | 1 3 | 2 4");
  for (float t = 0; t <= 0.1f; t += 0.01f) EXPECT_LE(curve.At(t), 1);
  for (float t = 0.1f; t <= 0.2f; t += 0.01f) EXPECT_FLOAT_EQ(curve.At(t), 1);
  for (float t = 0, last = 0; t <= 2; t += 0.01f) {
    EXPECT_GE(curve.At(t), last - 1e-5f);
    last = curve.At(t);
  }
  // An infinite slope out holds the value until the next key, which counts from exactly its own
  // time.
  Curve steps = *Curve::Parse("0 1 0 inf | 1 2 0 inf | 2 5");
  EXPECT_EQ(steps.At(0.99f), 1);
  EXPECT_EQ(steps.At(1), 2);
  EXPECT_EQ(steps.At(1.99f), 2);
}

TEST(Curve, RefusesWhatIsNoCurve) {
  // Among these are a key of three numbers, two keys at one time, and keys running backwards.
  // Infinity is allowed as a slope but not as a value.
  for (const char* text : {"a", "0", "0 1 2", "0 0 | 0 1", "1 0 | 0 1", "0 0 || 1 1", "nan 0", "0 inf"}) {
    EXPECT_FALSE(Curve::Parse(text)) << text;
  }
}

}  // namespace
}  // namespace engine
