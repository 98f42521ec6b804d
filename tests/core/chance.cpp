/*
 * Checks the weighted pickers and the seeded generator. The fixture's engine::Random supplies the
 * pickers' draws, either scripted to a fixed number or seeded, so the id that belongs to a draw
 * can be worked out by hand. XRandom carries its own state: two made from one seed must stay in
 * step, call by call.
 */
#include <numeric>

#include "core/weight_random.h"
#include "core/xrandom.h"
#include "engine/random.h"

namespace Vyx::Util {
namespace {

struct Weights : testing::Test {
  void Draw(int64_t value) {
    random.scriptedLong = [value](int64_t, int64_t) { return value; };
  }
  engine::Random random;
};

TEST_F(Weights, PickById) {
  WeightRandom picker;
  EXPECT_THROW(picker.GetRandom(), std::runtime_error);
  picker.Add(5, 0);
  EXPECT_THROW(picker.GetRandom(), std::runtime_error);
  picker.Add(7, 1);
  picker.Add(8, 3);
  // Weights 0, 1 and 3 share the draws 0 to 3: none for 5, draw 0 for 7, and 1 to 3 for 8.
  for (auto [draw, id] : {std::pair(0, 7), {1, 8}, {3, 8}}) {
    Draw(draw);
    EXPECT_EQ(picker.GetRandom(), id);
  }
  EXPECT_EQ(picker.ToString(), "5:0 7:1 8:3 ");
}

TEST_F(Weights, PickRecords) {
  WeightRandomOf<AttackCallData> picker;
  EXPECT_THROW(picker.GetRandom(), std::runtime_error);
  picker.Add({3001, 0.5f, 0}, 10);
  picker.Add({3002, 0.7f, 0}, 20);
  Draw(10);
  EXPECT_EQ(picker.GetRandom().hitratio, 0.7f);
  EXPECT_EQ(picker.GetRandom().ToString(), "AttackCallData id:3002, weight:20");
  EXPECT_EQ(picker.GetAllWeight(), 30);
}

TEST_F(Weights, NoIdTooOftenInARow) {
  random.Seed(1);
  // The first allows no repeat among the ids 0 and 1, so they must alternate; the second starts
  // empty and allows two in a row.
  WeightRandomCount alternating(1, 2), twice(2);
  twice.Add(1, 9);
  twice.Add(2, 1);
  int last = alternating.GetRandom(), streak = 0;
  for (int i = 0; i < 100; ++i) {
    int id = alternating.GetRandom();
    EXPECT_EQ(id, 1 - last);
    last = id;
    streak = twice.GetRandom() == 1 ? streak + 1 : 0;
    EXPECT_LE(streak, 2);
  }
  WeightRandomCount alone(1, 1);  // once drew for ever
  // Nothing but 0 has any weight, so the limit of one in a row has to give way.
  alone.Add(9, 0);
  EXPECT_EQ(alone.GetRandom() + alone.GetRandom() + alone.GetRandom(), 0);
}

TEST(XRandom, TheSeedDecidesEverything) {
  // These are the numbers java.util.Random gives for the same seeds.
  EXPECT_EQ(XRandom(0).nextInt(), -1155484576);
  EXPECT_EQ(XRandom(42).nextInt(10), 0);
  EXPECT_THROW(XRandom(1).nextInt(0), std::invalid_argument);

  XRandom one(7), other(7);
  EXPECT_EQ(one.nextInt(5, 5), 5);
  EXPECT_EQ(one.nextInt(5, 3), 5);
  EXPECT_EQ(one.nextInt(), other.nextInt()) << "nothing to choose, nothing drawn";

  uint8_t bytes[5];
  // A draw gives four bytes, lowest first, so the fifth byte starts a second draw.
  one.nextBytes(bytes);
  uint32_t first = uint32_t(other.nextInt()), second = uint32_t(other.nextInt());
  EXPECT_EQ(bytes[0], uint8_t(first));
  EXPECT_EQ(bytes[3], uint8_t(first >> 24));
  EXPECT_EQ(bytes[4], uint8_t(second));
  EXPECT_EQ(one.nextLong(), other.nextLong());
}

TEST(XRandom, IsUniformAndNormal) {
  XRandom random(3);
  double sum = 0, squares = 0;
  int counts[6] = {};
  for (int i = 0; i < 60000; ++i) {
    ++counts[random.nextInt(6)];
    double value = random.nextGaussian();
    sum += value;
    squares += value * value;
    double unit = random.nextDouble();
    EXPECT_TRUE(unit >= 0 && unit < 1);
    int ranged = random.nextInt(-3, 4);
    EXPECT_TRUE(ranged >= -3 && ranged < 4);
  }
  for (int count : counts) EXPECT_NEAR(count, 10000, 400);
  EXPECT_NEAR(sum / 60000, 0, 0.02);
  EXPECT_NEAR(squares / 60000, 1, 0.03);
}

}  // namespace
}  // namespace Vyx::Util
