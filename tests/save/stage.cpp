// Progress: chapters, challenges, activities, achievements.
#include "core/run_doors.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

// Stands in for the running game: a test sets `chapter` and `activity`, and the saved progress
// asks for them. An activity of 0 means that no challenge is being played.
struct StageTest : PlayerTest, core::Answers<core::RunState>, core::Answers<AchieveConditions> {
  int chapter = 1, activity = 0;
  int Level_CurrentStage() const override { return chapter; }
  void SetLevel_CurrentStage(int value) override { chapter = value; }
  bool Challenge_ismainchallenge() const override { return activity != 0; }
  int ActiveID() const override { return activity; }
  // Knows only achievement 11, and each run adds 2 to it. False means that there is no condition
  // for the id.
  bool Excute(AchieveDataOne& one) override {
    if (one.achieveid != 11) return false;
    Achieve_AddProgress(one.achieveid, 2);
    return true;
  }

  StageTest()
      : PlayerTest(Csv({{"Stage_Level_stagechapter", "ID,ArgsOpen\n101,20\n102,20\n103,7\n{104..106},10\n"},
                        {"Stage_Level_chapter1", "RoomID\n{1..20}\n"},
                        {"Stage_Level_chapter2", "RoomID\n{1..30}\n"},
                        {"Stage_Level_activity", "ID,Type,Number\n1001,1010,2\n1101,1020,3\n"},
                        {"Achieve_Achieve", "ID,Stage,CondTypeArgs,Rewards\n11,1,3|x,2:50\n12,1,,\n21,2,5,\n"}})) {
    Start();
  }
};

TEST_F(StageTest, RoomsOfAllChaptersLeadToTheirChapter) {
  EXPECT_EQ(Stage_GetStage(), 1);
  // The rooms are counted across chapters: 20 in the first and 30 in the second, so 20 begins
  // chapter 2 and 50 ends it. Chapters 3 to 6 have no rooms in these tables, so 50 leads straight
  // to the last.
  for (auto [best, stage] : std::initializer_list<std::pair<int, int>>{{19, 1}, {20, 2}, {49, 2}, {50, 6}, {9999, 6}}) {
    mStage().InitMaxLevel(best);
    EXPECT_EQ(Stage_GetStage(), stage) << best;
  }
  // Room 20 lies on a border. For progress it is the beginning of chapter 2 at layer 0; for the
  // layer boxes it is still the last of chapter 1.
  EXPECT_EQ(Stage::GetStageLayer(20).stage, 2);
  EXPECT_EQ(Stage::GetStageLayer(20).layer, 0);
  EXPECT_EQ(Stage::GetLayerBoxStageLayer(20).stage, 1);
  EXPECT_EQ(Stage::GetLayerBoxStageLayer(20).layer, 20);
  Stage_GetNextEnd();
  Restart();
  EXPECT_EQ(Stage_GetNextID(), 2);
  EXPECT_EQ(mStage().MaxLevel, 9999);
}

TEST_F(StageTest, AChapterOpensByItsLastRoomAndStaysOpen) {
  Stage_CheckUnlockNext(19);
  EXPECT_EQ(Stage_GetStage(), 1);
  Stage_CheckUnlockNext(20);
  EXPECT_EQ(Stage_GetStage(), 2);
  EXPECT_TRUE(Stage_GetFirstIn());
  EXPECT_EQ(chapter, 2);
  // The row of the chapter to be opened decides: 103 asks for room 7, so chapter 2 need not be
  // played to its end.
  Stage_CheckUnlockNext(7);
  EXPECT_EQ(Stage_GetStage(), 3);
  // 27 rooms alone would give chapter 2, as 20 to 49 do.
  mStage().UpdateMaxLevel(27);
  EXPECT_EQ(Stage_GetStage(), 3) << "counting the rooms again once closed it";
  EXPECT_TRUE(mStage().bNewBestLevel);
  chapter = 1;
  Stage_CheckUnlockNext(20);
  EXPECT_EQ(Stage_GetStage(), 3) << "an older chapter opens nothing";
}

TEST_F(StageTest, ChallengesAndActivitiesAreCounted) {
  EXPECT_EQ(Challenge_GetPassCount(), 0);
  ChallengeSucceed();
  // The second activity has 3 runs a day and keeps 2 after this one. The first still has its own
  // 2.
  UseActiveCount(GetActives()[1]);
  Restart();
  EXPECT_EQ(Challenge_GetID(), 2102);
  EXPECT_TRUE(Challenge_IsFirstIn());
  EXPECT_EQ(GetActiveCount(0), 2);
  EXPECT_EQ(GetActiveCount(1), 2);
  EXPECT_TRUE(reports.Take().empty());
  // An index outside the list gives 0 and a report, not a crash.
  EXPECT_EQ(GetActiveCount(-1), 0);
  EXPECT_EQ(reports.Take()[0].message, "GetActiveCount[-1] is out of range, mActiveData.list.Count = 2");
}

TEST_F(StageTest, RunsOfActivitiesComeBackWithTheNextDay) {
  // Two runs are allowed, and the restart between them must not give the first one back.
  EXPECT_TRUE(BeginActive(0));
  Restart();
  EXPECT_TRUE(BeginActive(0));
  EXPECT_FALSE(BeginActive(0));
  EXPECT_EQ(GetActiveCount(0), 0);
  EXPECT_EQ(GetActiveCount(1), 3);
  now += 86400;
  EXPECT_TRUE(BeginActive(0)) << "also while the game stays open";
}

TEST_F(StageTest, AchievementsGrowWithTheRunsMadeForThem) {
  // No activity is set yet, so this run counts for nothing.
  Achieve_ExcuteCurrentStage();
  activity = 11;
  // The damaged count is taken as 0: the next runs make it 2 and then 4, which reaches the goal of
  // 3.
  Achieve_Get(11).currentcount = INT32_MIN;  // in a damaged save
  Achieve_ExcuteCurrentStage();
  EXPECT_FALSE(Achieve_IsFinish(11));
  Achieve_ExcuteCurrentStage();
  EXPECT_TRUE(Achieve_IsFinish(11));
  EXPECT_TRUE(Achieve_Claim(11));
  EXPECT_FALSE(Achieve_Claim(11)) << "once";
  EXPECT_FALSE(Achieve_Claim(21)) << "not finished";
  EXPECT_EQ(GetDiamond(), 50);
  Restart();
  EXPECT_EQ(Achieve_Get(11).currentcount, 4);
  EXPECT_TRUE(reports.Take().empty());
  EXPECT_EQ(Achieve_get_finish_count(1), 2) << "without a goal it is reached";
  // 11 has been claimed, so 12, which has no goal, is the one left to fetch.
  EXPECT_EQ(Achieve_get_finish_notgot_count(), 1);
  reports.Take();
  activity = 21;
  Achieve_ExcuteCurrentStage();
  EXPECT_EQ(reports.Take().size(), 1u) << "no such condition";
}

}  // namespace
}  // namespace LocalSave
