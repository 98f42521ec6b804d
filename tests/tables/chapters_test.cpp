// Chapters, activities and achievements, as the run, the menus and the save ask for them.
#include "tables/chapters.h"
#include "core/error_reports.h"
#include "core/run_doors.h"
#include "engine/random.h"
#include "tables/activities.h"
#include "tables/doors.h"
#include "tables/pack.h"
#include "tables/registry.h"
#include "tables/tasks.h"

namespace TableTool {
namespace {

using Strings = std::vector<std::string>;

// The fixture itself answers what the tables ask about the run and the player, so a test changes a
// field such as room or mode and asks again. The reports are declared before the tables and so
// catch what these complain about while loading. The rows contain gaps, stray letters and entries
// of the wrong length on purpose, and the tests count the reports.
struct Chapters : testing::Test, core::Answers<core::RunState>, core::Answers<Player> {
  int mode = 1001, chapter = 2, room = 1, stage = 1, playerLevel = 5;
  bool hasRooms = true;
  int GetMode() const override { return mode; }
  int Level_CurrentStage() const override { return chapter; }
  int GetLayer() const override { return room; }
  int GetCurrentRoomID() const override { return room; }
  bool HasRooms() const override { return hasRooms; }
  int ActiveID() const override { return 1002; }
  int Stage_GetStage() const override { return stage; }
  int GetLevel() const override { return playerLevel; }

  engine::Random random;
  core::CaughtReports reports;
  LocalModelManager tables{TablesFromCsv(
      {{"Stage_Level_stagechapter",
        "ID,StyleSequence,ExpBase,ExpAdd,GameType,GameArgs,ScrollRate,ScrollRateBoss\n"
        "101,,,,,,,\n102,03_ice|xx_hell|05,10,3,1,3|20,\"2,10,3,5\",\"1,1,2,2\"\n103,,,,,,\"1,2\",\n"},
       {"Stage_Level_chapter1", "RoomID\n{1..25}\n"},
       {"Stage_Level_chapter2",
        "RoomID,Attributes,StandardDefence,RoomIDs,RoomIDs1\n"
        "1,Attack + 3|GoldDrop% + 0.5|GoldDrop% + 9,70,\"1 0\n01|1002\",1 003\n{2..50},,,1004,\n"},
       {"Stage_Level_chapter4", "RoomID,Attributes\n1,HP + 1\n"},
       {"Stage_Level_activity",
        "ID,Type,StageLevel,LevelCondition,Number,StyleSequence\n"
        "1101,1020,,,,\n1003,1010,,,,\n1001,1010,,5,3,\n1002,1010,P,6,4,07\n2000,,,,,\n2101,,,,,\n2102,,,,,\n2104,,,,,"
        "\n"},
       {"Stage_Level_activitylevel", "RoomID\nP001\nP002\nP004\n"},
       {"Achieve_Achieve", "ID,Stage,GlobalType,Rewards\n11,1,1,2:50|x:50|7|1:2:3\n12,1,0,\n13,1,0,\n21,2,1,\n"}})};
};

TEST_F(Chapters, RoomsAreCountedAndLookedUp) {
  auto& chapters = tables.Stage_Level_stagechapter();
  EXPECT_EQ(chapters.GetAllMaxLevel(0), 0);
  // Chapter 1 counts as 20 although its table has 25 rows. Chapter 2 adds its own 50, which makes
  // 70.
  EXPECT_EQ(chapters.GetAllMaxLevel(1), 20) << "whatever its table holds";
  EXPECT_EQ(chapters.GetAllMaxLevel(2), 70);
  EXPECT_TRUE(chapters.IsMaxLevel(2, 50));
  EXPECT_FALSE(chapters.IsMaxLevel(2, 49));
  EXPECT_EQ(chapters.GetStageLevelStandardDefence(2, 1), 70);
  // Rooms just below and above the 1 to 50 of the table get no attributes and a defence of 100.
  for (int outside : {0, 51}) {
    EXPECT_TRUE(chapters.GetStageLevelAttributes(2, outside).empty());
    EXPECT_EQ(chapters.GetStageLevelStandardDefence(2, outside), 100);
  }
  EXPECT_EQ(chapters.GetStageLevelAttributes(4, 1), Strings{"HP + 1"}) << "this chapter's file has no notes";
  // 1 + 0.5 from the first GoldDrop% entry of room 1; the second one, + 9, does not count. Room 2
  // has none and stays at 1.
  EXPECT_EQ(chapters.GetGoldDropPercent(1), 1.5f);
  EXPECT_EQ(chapters.GetGoldDropPercent(2), 1);

  auto& rooms = tables.Stage_Level_chapter1();
  // With 0 as the last argument RoomIDs1 is used, or RoomIDs where that is empty, as in room 2.
  // With 1 it is RoomIDs, whose entries lose the blanks and line breaks inside them.
  EXPECT_EQ(rooms.GetStageLevel_RoomIds(2, 1, 0), Strings{"1 003"});
  EXPECT_EQ(rooms.GetStageLevel_RoomIds(2, 1, 1), (Strings{"1001", "1002"}));
  EXPECT_EQ(rooms.GetStageLevel_RoomIds(2, 2, 0), Strings{"1004"});
}

TEST_F(Chapters, StylesTitlesAndExperienceFollowTheRun) {
  auto& chapters = tables.Stage_Level_stagechapter();
  // A style holds for ten rooms and the sequence then starts over: (31 - 1) / 10 = 3, which is the
  // first of three again. Room 0 falls to the first as well. The number before the underscore
  // counts, and "xx" reads as 0.
  for (auto [at, style] : std::initializer_list<std::pair<int, int>>{{0, 3}, {10, 3}, {11, 0}, {21, 5}, {31, 3}}) {
    room = at;
    EXPECT_EQ(chapters.GetStyleID(), style) << at;
  }
  // The loop above has left the room at 31.
  EXPECT_EQ(chapters.GetExp(), 10 + 31 * 3);
  mode = 1010;
  EXPECT_EQ(chapters.GetExp(), 0);
  // In this mode the style comes from the row of the active activity, 1002, whose sequence is
  // "07". Without rooms it falls back to 1.
  EXPECT_EQ(chapters.GetStyleID(), 7);
  hasRooms = false;
  EXPECT_EQ(chapters.GetStyleID(), 1);

  EXPECT_EQ(chapters.GetChapterFullName(3), "Chapter_FullName 3 ChapterName_3");
  EXPECT_EQ(chapters.GetChapterFullName(11), "Chapter_HeroMode 11 ChapterName_11");
  EXPECT_EQ(chapters.GetMaxChapter_Hero(), 7);
  stage = 7;
  EXPECT_EQ(chapters.GetMaxChapter_Hero(), 6);
  EXPECT_EQ(chapters.waveroom_get_monsterwave_time(), 20);
  EXPECT_EQ(chapters.waveroom_get_bosswave(), 0);

  // Drops the reports so far, so that the count at the end covers just the questions about chapter
  // 9, which has no row.
  reports.Take();
  mode = 1001;
  hasRooms = true;
  chapter = 9;
  EXPECT_EQ(chapters.GetGoldRate(), 0);
  EXPECT_EQ(chapters.GetStyleID(), 1) << "no styles at all divided by zero";
  EXPECT_EQ(reports.Take().size(), 2u);
}

TEST_F(Chapters, MonstersDropEquipmentExperience) {
  auto& chapters = tables.Stage_Level_stagechapter();
  EXPECT_EQ(reports.Take().size(), 1u) << "an entry of two numbers";
  // 21 fits the boss column "1,1,2,2": one drop of 2, since the lowest and the highest amount are
  // equal.
  EXPECT_EQ(chapters.GetEquipExpDrop(21), std::vector<int>{2});
  // The upper bound is exclusive, so this picks the highest amount: "2,10,3,5" gives two drops of
  // 5.
  random.scriptedLong = [](int64_t, int64_t max) { return max - 1; };
  EXPECT_EQ(chapters.GetEquipExpDrop(1), (std::vector<int>{5, 5}));
  chapter = 1;
  // Chapter 1 has both columns empty, which gives no drops but one report.
  EXPECT_TRUE(chapters.GetEquipExpDrop(1).empty());
  EXPECT_EQ(reports.Take().size(), 1u);
}

TEST_F(Chapters, ActivitiesAreGroupedAndChallengesCounted) {
  auto& activities = tables.Stage_Level_activity();
  ASSERT_EQ(activities.GetDifficults().size(), 2u);
  auto& gold = activities.GetDifficults()[0];
  EXPECT_EQ(gold.type, 1010);
  // Within a type the rows are sorted by ID and not left in table order, where 1001 would be
  // second. The type 1010 also comes before 1020, whose row stands first.
  EXPECT_EQ(gold.GetData(1)->ID, 1002);
  EXPECT_EQ(gold.GetCount(1), 4);
  // The player's level is 5: the condition of 5 is met, that of 6 is not.
  EXPECT_TRUE(gold.GetData(0)->Unlock());
  EXPECT_FALSE(gold.GetData(1)->Unlock());
  EXPECT_EQ(gold.GetData(3), nullptr);
  // Counting stops at the first gap: 2101 and 2102 are found, 2103 is missing, so 2104 is not
  // reached. The layers P001, P002 and P004 below stop at 2 in the same way.
  EXPECT_EQ(activities.GetChallengeList().size(), 2u);
  EXPECT_EQ(tables.Stage_Level_activitylevel().GetMaxLayer(), 2);
  EXPECT_EQ(tables.Stage_Level_activitylevel().GetMaxLayer(5), 0);
}

TEST_F(Chapters, AchievementsByStageAndTheirRewards) {
  auto& achievements = tables.Achieve_Achieve();
  EXPECT_EQ(achievements.GetStageList(1, true), (std::vector<int>{11, 12, 13}));
  // With false, the rows whose GlobalType is 1 are left out: 11 here, and the only one of stage 2
  // below.
  EXPECT_EQ(achievements.GetStageList(1, false), (std::vector<int>{12, 13}));
  EXPECT_TRUE(achievements.GetStageList(2, false).empty());
  std::string rewards;
  for (const DropData& reward : achievements.GetBeanById(11)->GetRewards()) rewards += reward.ToString();
  // Broken entries are kept as far as they can be read: "x:50" becomes 0:50, "7" gets the amount
  // 0, and the third number of "1:2:3" is dropped. Each of the three gives a report.
  EXPECT_EQ(rewards, "2:50!0:50!7:0!1:2!");
  EXPECT_EQ(reports.Take().size(), 3u);
}

}  // namespace
}  // namespace TableTool
