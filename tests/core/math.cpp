/*
 * Checks rounding, angles, the spread of bullets and the price formulas at the values where sign,
 * range or a missing divisor decides the result. No engine is needed; the bullet check alone
 * catches reports.
 */
#include "core/error_reports.h"
#include "core/formula.h"
#include "core/heading.h"
#include "core/math_vyx.h"
#include "engine/random.h"

namespace Vyx::Util {
namespace {

using namespace MathVyx;
using namespace Utils;

TEST(MathVyx, RoundsAndSigns) {
  EXPECT_EQ(CeilBig(1.2f), 2);
  // Rounds away from zero, so a slightly negative number becomes -1 and not 0.
  EXPECT_EQ(CeilBig(-0.01f), -1);
  EXPECT_EQ(CeilBig(0), 0);
  // Halves go to the even neighbour: 2.5 falls to 2 but 3.5 rises to 4.
  EXPECT_EQ(RoundToInt(2.5f), 2);
  EXPECT_EQ(RoundToInt(3.5f), 4);
  EXPECT_EQ(RoundToInt(-2.5f), -2);
  EXPECT_EQ(CeilToInt(1e20f), INT32_MAX);
  EXPECT_EQ(GetSymbol(0), -1);
  EXPECT_EQ(GetSymbolString(0), "+");
  EXPECT_EQ(Clamp(1, 5, 3), 5);
  // The smallest 64-bit number has no positive counterpart, so it comes back unchanged.
  EXPECT_EQ(MathVyx::Abs(INT64_MIN), INT64_MIN);
}

TEST(MathVyx, TurnsTheShorterWay) {
  EXPECT_FLOAT_EQ(MoveTowardsAngle(350, 10, 5), 355);
  EXPECT_FLOAT_EQ(MoveTowardsAngle(10, 350, 5), 5);
  EXPECT_FLOAT_EQ(MoveTowardsAngle(350, 10, 30), 10);
  // 810 is two full turns and 90, so the way is 90 and one step covers 45 of it.
  EXPECT_FLOAT_EQ(MoveTowardsAngle(0, 720 + 90, 45), 45);
}

TEST(Heading, IsClockwiseFromAhead) {
  struct {
    float x, z, angle;
  } cases[] = {{0, 1, 0}, {1, 1, 45}, {1, 0, 90}, {0, -1, 180}, {-1, 0, 270}, {-0.0001f, 1, 359.99f}};
  for (auto& c : cases) EXPECT_EQ(getAngle(c.x, c.z), c.angle) << c.x << " " << c.z;
  EXPECT_NEAR(GetDirection(90).x, 1, 1e-6);
  // Digits past the second are cut toward zero, not rounded.
  EXPECT_EQ(GetFloat2(-1.239f), -1.23f);
}

TEST(Heading, BulletsShareTheArc) {
  // Three bullets leave two gaps of 45 degrees, centred on 0.
  EXPECT_EQ(GetBulletAngle(0, 3, 90), -45);
  EXPECT_EQ(GetBulletAngle(1, 3, 90), 0);
  EXPECT_EQ(GetBulletAngle(2, 3, 90), 45);
  EXPECT_EQ(GetBulletAngle(0, 1, 90), 0);  // was divided by zero
  core::CaughtReports reports;
  EXPECT_EQ(GetBulletAngle(0, 2, 360), -180);
  EXPECT_EQ(reports.Take().at(0).message, "allangle：360 >= 360f!!!");
}

TEST(Formula, DefenceAndThePriceOfGold) {
  EXPECT_EQ(Formula::GetDefence(100, 0), 0.5f);
  EXPECT_EQ(Formula::GetDefence(100, 200), 0.25f);
  Formula::GoldPrices prices{{1000, 3000, 9000}, {10, 25, 60}, 30};
  // Prices run straight between the steps and are rounded up: 2000 lies midway from 1000 to 3000,
  // so 10 and 25 give 17.5 and then 18. Past the last step its slope goes on: 12000 costs 60 +
  // 17.5, hence 78.
  std::pair<int64_t, int64_t> cases[] = {{500, 5},   {1000, 10}, {1001, 11}, {2000, 18},
                                         {3000, 25}, {9000, 60}, {12000, 78}};
  for (auto& [gold, diamonds] : cases) EXPECT_EQ(Formula::GetNeedDiamond(gold, prices), diamonds) << gold;
  prices.golds = {};  // nothing harvested yet: the price was infinite
  // Without steps the last number serves as gold per diamond: 500 / 30 is 16.7, hence 17.
  EXPECT_EQ(Formula::GetNeedDiamond(500, prices), 17);
  EXPECT_EQ(Formula::GetNeedDiamond(0, prices), 1);
}

}  // namespace
}  // namespace Vyx::Util
