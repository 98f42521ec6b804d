// The state of a run: what is collected, counted and chosen.
#include "engine/settings.h"
#include "save/stage.h"
#include "tests/battle/fight.h"

namespace {

struct RunStates : Fight {
  BattleModuleData& run = BattleModuleData::Get();
};

TEST_F(RunStates, AChapterThatIsNotOpenYetIsNotChosen) {
  run.SetLevel_CurrentStage(5);
  EXPECT_EQ(run.Level_CurrentStage(), 1) << "the player has only the first";
  // With the saved choice deleted, InitState falls back to the highest open stage.
  engine::Settings::Get().Delete("Level_CurrentStage_Local");
  LocalSave::mStage().CurrentStage = 6;
  run.InitState();
  EXPECT_EQ(run.Level_CurrentStage(), 6) << "the highest, until one is chosen";
  run.SetLevel_CurrentStage(3);
  // Zero, a negative number and numbers above the 6 that are open leave the choice of 3 alone.
  for (int none : {0, -1, 7, 99}) run.SetLevel_CurrentStage(none);
  EXPECT_EQ(run.Level_CurrentStage(), 3);
  run.InitState();
  EXPECT_EQ(run.Level_CurrentStage(), 3) << "one was chosen";
}

TEST_F(RunStates, BossesOfARoomShareOneBar) {
  run.AddBossMaxHP(1000);
  run.AddBossMaxHP(1000);
  run.BossChangeHP(-1000);
  EXPECT_FLOAT_EQ(run.GetBossHPPercent(), 0.5f);
  run.BossChangeHP(-1000);
  // The bar is at 0 of 2000 here, and the next boss starts a new one: 500 of 500, not 500 of 2500.
  run.AddBossMaxHP(500);
  EXPECT_FLOAT_EQ(run.GetBossHPPercent(), 1);
  // Entering a room empties the bar, and a bar without bosses reads as 0.
  run.EnterRoom(2);
  EXPECT_EQ(run.GetBossHPPercent(), 0);
}

TEST_F(RunStates, CountsByRoomAndByKind) {
  for (int room : {0, 1, 3, 3, 4}) run.AddHittedCount(room);
  EXPECT_EQ(run.GetHittedCount(3), 3);
  EXPECT_EQ(run.GetHittedCount(), 5);
  run.AddKillMonsters(3001);
  run.AddKillMonsters(3001);
  run.AddKillMonsters(3002);
  EXPECT_EQ(run.GetKillMonsters(3001), 2);
  EXPECT_EQ(run.GetKillMonsters(), 3);
  EXPECT_EQ(run.GetKillBoss(5001), 0);
}

TEST_F(RunStates, AnOfferThatDoesNotExistIsSold) {
  run.SetFirstShopBuy(1);
  run.SetFirstShopBuy(2);
  EXPECT_FALSE(run.GetFirstShopBuy(0));
  EXPECT_TRUE(run.GetFirstShopBuy(1));
  EXPECT_TRUE(run.GetFirstShopBuy(2));
  // Asking about what does not exist is reported rather than thrown, twice in this test.
  EXPECT_EQ(reports.Take().size(), 2u);
}

}  // namespace
