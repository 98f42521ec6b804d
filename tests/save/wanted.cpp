// The wanted board and the lucky wheel: what is won, marked and kept.
#include "save/wanted.h"

#include "engine/scene.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

// Every boss has the same prize of {2, 1, 40}, and the wheel has eight cells whose place in the
// list is the number that a draw gives. Cell 0 is the golden prize, although cell 4 holds the same
// thing.
struct WantedTest : PlayerTest {
  engine::Scene scene;
  WantedTest() {
    auto& manager = engine::Object::Make("Game").Add<WantedManager>();
    manager.awardOnesList.assign(WantedData::kBosses, {2, 1, 40});
    auto& wheel = engine::Object::Make("Wheel").Add<TreasureManger>();
    wheel.AwardList = {{1010201, 1}, {10004, 2}, {10000, 7}, {10001, 300},
                       {1010201, 1}, {10002, 1}, {10003, 3}, {10001, 9}};
    wheel.onePrice = 60, wheel.fivePrice = 270;
    Start();
  }
  // Hunt chooses the boss and must succeed, since Finished speaks of the boss chosen last.
  void Beat(int boss) {
    ASSERT_TRUE(mWanted().Hunt(boss)) << boss;
    mWanted().Finished(true);
  }
};

TEST_F(WantedTest, EachBossOpensTheNextAndLeavesItsPrizeOnce) {
  EXPECT_FALSE(mWanted().Hunt(1));
  EXPECT_TRUE(mWanted().Take(0, false).list.empty());
  for (int boss = 0; boss < 23; ++boss) {
    EXPECT_FALSE(mWanted().IsOpen(boss + 1));
    Beat(boss);
    // There are 23 bosses, 0 to 22. After the last one Next goes on to 23, but the current boss
    // stays at 22, so that it can still be used as an index.
    EXPECT_EQ(mWanted().currentBossID, std::min(boss + 1, 22));
    EXPECT_EQ(mWanted().Next(), boss + 1);
  }
  EXPECT_FALSE(mWanted().IsOpen(23));
  // A lost fight against an earlier boss takes nothing back.
  mWanted().Hunt(4);
  mWanted().Finished(false);
  EXPECT_EQ(mWanted().currentBossID, 22);
  EXPECT_TRUE(mWanted().HasPrize());
  // A boss has two prizes, kept apart by the flag, and each can be taken once.
  for (bool again : {false, true}) {
    EXPECT_EQ(mWanted().Take(7, again).list.size(), 3u);
    EXPECT_TRUE(mWanted().Take(7, again).list.empty()) << "once";
  }
  Restart();
  // Two prizes were taken: 2 * 40 diamonds, 2 * 2 normal tickets and 2 * 1 large ones.
  EXPECT_EQ(GetDiamond(), 80);
  EXPECT_EQ(GetDiamondExtraCount(BoxChoose_DiamondNormal), 4);
  EXPECT_EQ(GetDiamondExtraCount(BoxChoose_DiamondLarge), 2);
  EXPECT_TRUE(mWanted().IsTaken(7, false) && mWanted().IsTaken(7, true) && !mWanted().IsTaken(6, false));
  for (auto [boss, drop] : {std::pair(0, 1301), {2, 1301}, {3, 1304}, {8, 1305}, {14, 1306}, {17, 1306}, {18, 1307}}) {
    mWanted().Hunt(boss);
    EXPECT_EQ(mWanted().currentDropID(), drop) << boss;
  }
}

TEST_F(WantedTest, TriesAreTakenByTheRunAndComeBack) {
  for (int left : {2, 1, 0}) {
    ASSERT_TRUE(mWanted().Hunt(0));
    // Begin takes the try; Hunt just asks whether one is there. Each run also starts with 3
    // rebirths again.
    ASSERT_TRUE(mWanted().Begin());
    EXPECT_EQ(mWanted().ChallengesMake.Left(WantedData::kTries), left);
    EXPECT_EQ(mWanted().challgenRebornTimes, 3);
  }
  EXPECT_FALSE(mWanted().Hunt(0));
  EXPECT_FALSE(mWanted().Begin());
  Restart();
  EXPECT_FALSE(mWanted().Hunt(0));
  now += 300;
  EXPECT_TRUE(mWanted().Hunt(0)) << "a short visit brings one, too";
  // After a start the first try comes back in 300 s, and the next takes the full 1800 s.
  EXPECT_EQ(mWanted().ChallengesMake.Wait(WantedData::kTries), 1800);
}

TEST_F(WantedTest, DamagedNumbersMakeASoundBoard) {
  // Once with all bits set and once with only the highest, which belongs to no boss. Such a bit
  // must neither open anything nor leave a prize that nobody can take.
  for (uint32_t bits : {~0u, 1u << 31}) {
    mWanted().Boss_Killed = bits;
    mWanted().Refresh();
    Restart();
    EXPECT_FALSE(mWanted().IsOpen(23) || mWanted().IsBeaten(30) || mWanted().IsOpen(-1));
    for (int boss = 0; boss < 23; ++boss) mWanted().Take(boss, false);
    EXPECT_FALSE(mWanted().HasPrize());
  }
}

TEST_F(WantedTest, ASpinIsPaidDrawnAndGivenTogether) {
  // Five spins cost 270, and the 59 left over are one short of a single spin at 60.
  Modify_Diamond(270 + 59);
  auto five = Spin(5, false);
  ASSERT_TRUE(five);
  EXPECT_EQ(five->cells.size(), 5u);
  EXPECT_EQ(mTreasure().LuckyValue, 5);
  int64_t won = 0;
  // Cell 2 gives 7 diamonds, so a spin can return part of its price. The balance is set to 59
  // again below for that reason.
  for (int cell : five->cells) won += cell == 2 ? 7 : 0;
  EXPECT_EQ(GetDiamond(), 59 + won);
  UserInfo_SetDiamond(59);
  EXPECT_FALSE(Spin(1, false)) << "one diamond is missing";
  // A refused spin must not raise the luck either.
  EXPECT_EQ(mTreasure().LuckyValue, 5);
  EXPECT_TRUE(Spin(1, true)) << "each start begins with a free one";
  EXPECT_FALSE(Spin(1, true));
  EXPECT_EQ(mTreasure().adtime.Wait(TreasureData::kDraws), 300);
}

TEST_F(WantedTest, FullLuckIsTheGoldenPrize) {
  Modify_Diamond(1'000'000);
  for (int luck : {100, 98, 5000}) {
    mTreasure().LuckyValue = luck;
    auto cells = Spin(5, false)->cells;
    // At 98 two draws fill the luck to 100, so the third, index 2, is golden and two remain to
    // count. At 100 or above the first is golden and four remain.
    int golden = luck == 98 ? 2 : 0;
    EXPECT_EQ(cells[size_t(golden)], 0) << luck;
    EXPECT_EQ(mTreasure().LuckyValue, 4 - golden) << "it begins anew with the rest of them";
  }
  // Luck below 0 counts as 0, so one spin makes it 1.
  mTreasure().LuckyValue = -9;
  Spin(1, false);
  EXPECT_EQ(mTreasure().LuckyValue, 1);
  // The pairs are the first and last chance of each cell, out of 100,000: 1 for cell 0, 9 for cell
  // 4, 5000 each for 2 and 6, 15,000 each for 1 and 5, and 30,000 each for 3 and 7.
  for (auto [chance, cell] : {std::pair(0, 0),
                              {1, 4},
                              {9, 4},
                              {10, 2},
                              {5009, 2},
                              {5010, 6},
                              {10009, 6},
                              {10010, 1},
                              {25009, 1},
                              {25010, 5},
                              {40009, 5},
                              {40010, 3},
                              {70009, 3},
                              {70010, 7},
                              {99999, 7}}) {
    EXPECT_EQ(DrawCell(chance), cell) << chance;
  }
}

}  // namespace
}  // namespace LocalSave
