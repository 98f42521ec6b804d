/*
 * Tests what the player is given and what is taken: gold, diamonds, keys, revives, equipment and
 * experience. Give and Pay work on whole lists of amounts, and the tests compare the purse, the
 * returned Got and the progress of the daily tasks. The fixture sets up small tables and a player
 * with 5 keys, so the sums can be followed by hand. Some tests restart or move the clock to check
 * what lasts and what time adds.
 */
#include "save/purse.h"

#include "core/game_time.h"
#include "tables/characters.h"
#include "tables/config.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

using TableTool::DropData;

// In the table, 1020101 does not overlie, so each one is a piece of its own, while 30101 and the
// tickets 10003 and 10004 are stacks with a count.
struct PurseTest : PlayerTest {
  PurseTest()
      : PlayerTest(Csv(
            {{"Equip_equip",
              "Id,PropType,Overlying,Position\n1010201,0,0,1\n1020101,0,0,2\n30101,1,1,0\n10003,2,1,0\n10004,2,1,0\n"},
             {"Daily_Task", "ID,Type,Amount,Desp\n3,3,1000000,a\n4,4,1000000,b\n10,10,9,c\n"}})) {
    Fill<TableTool::Config_config>(tables.Config_config(),
                                   {{{}, 1001, "", 20}, {{}, 1002, "", 720}, {{}, 150, "", 10}});
    // Each row has a level, the experience needed to leave it and the rewards for reaching the
    // next one.
    Fill<TableTool::Character_Level>(
        tables.Character_Level(),
        {{{}, 1, 100, {}}, {{}, 2, 150, {"1,2,12", "1,3,1"}}, {{}, 3, 200, {"1,1,50"}}, {{}, 4, 300, {}}});
    Start();
    UserInfo_SetKey(5);
    // Fixes the order of the tasks, so Done(0) is gold gained, Done(1) gold spent and Done(2)
    // levels gained.
    mDailyTasks().tasks = {{{DailyTasks::GoldGained}, {DailyTasks::GoldSpent}, {DailyTasks::LevelUps}}};
  }
  static int Done(size_t task) { return mDailyTasks().tasks[task].progress; }
  static size_t Pieces(int id) {
    return size_t(std::ranges::count_if(GetHaveEquips(true), [&](auto& one) { return one->EquipID == id; }));
  }
};

TEST_F(PurseTest, APriceIsTakenWholeOrNotAtAll) {
  Give({Coins(100), Thing(30101, 4)});
  // The gold is asked for in two parts: 60 + 50 = 110 against 100 owned. Checked one by one, each
  // part would seem to be covered.
  Drops price{Coins(60), Thing(30101, 3), Coins(50)};
  EXPECT_FALSE(Pay(price));
  ASSERT_EQ(Missing(price).size(), 1u);
  EXPECT_EQ(Missing(price)[0].count, 10) << "both amounts count";
  EXPECT_EQ(GetGold(), 100);
  EXPECT_EQ(GetPropByID(30101)->Count, 4);
  Give({Coins(10)});
  EXPECT_TRUE(Pay(price));
  EXPECT_EQ(GetGold(), 0);
  EXPECT_EQ(GetPropByID(30101)->Count, 1);
  EXPECT_EQ(Done(0), 110);
  // The refused payment has not counted as spent.
  EXPECT_EQ(Done(1), 110);
  EXPECT_TRUE(Pay({})) << "what is free can be had";
  EXPECT_TRUE(Pay({Coins(-5)}));
  EXPECT_EQ(GetGold(), 0) << "nobody is paid for buying";
}

TEST_F(PurseTest, OfEqualPiecesTheLowestThatNobodyWearsGoes) {
  Give({Thing(1020101, 3)});
  ASSERT_EQ(Pieces(1020101), 3u);
  std::vector<EquipRef> all;
  for (auto& one : GetHaveEquips(true)) {
    if (one->EquipID == 1020101) all.push_back(one);
  }
  // The first piece is raised, the second worn and the third left as it was. The worn one is not
  // for sale, so two can be paid with, and the third goes first.
  EquipLevelUp(*all[0]);
  EquipWear(*all[1], 1);
  EXPECT_EQ(Owned(Thing(1020101, 1)), 2);
  EXPECT_FALSE(Pay({Thing(1020101, 3)}));
  EXPECT_TRUE(Pay({Thing(1020101, 1)}));
  EXPECT_FALSE(GetEquipByUniqueID(all[2]->UniqueID));
  EXPECT_TRUE(all[1]->IsWear());
}

TEST_F(PurseTest, EverythingIsGivenAtOnceAndSurvivesARestart) {
  Got got = Give({{TableTool::PropType::eEquip, 10000, 7},  // stand for diamonds, gold, keys and boxes
                  {TableTool::PropType::eEquip, 10001, 30},
                  {TableTool::PropType::eEquip, 10002, 40},
                  {TableTool::PropType::eEquip, 10003, 2},
                  {TableTool::PropType::eEquip, 10004, 1},
                  {TableTool::PropType::eCurrency, TableTool::Reborn, 1},
                  {TableTool::PropType::eHero, 0, 1},
                  Thing(1020101, 2),
                  Thing(30101, 5),
                  Thing(777, 1),
                  Coins(3),
                  {TableTool::PropType::eCurrency, 9, 1}});
  EXPECT_EQ(reports.Take().size(), 3u) << "no such hero, thing or currency";
  // Twelve entries, less three unknown ones, less one because the gold of 30 and of 3 is joined.
  EXPECT_EQ(got.list.size(), 8u) << "equal things joined, unknown ones left out";
  // Two separate pieces and one stack; tickets and currencies are not among the things.
  EXPECT_EQ(got.things.size(), 3u);
  EXPECT_TRUE(GetEquipByUniqueID(got.things[0].UniqueID)) << "the server hears the names in the bag";
  // Gives the save time to happen by itself before the restart.
  Wait(0.5);
  Restart();
  EXPECT_EQ(GetDiamond(), 7);
  EXPECT_EQ(GetGold(), 33);
  EXPECT_EQ(GetKey(), 45) << "more than there can be by themselves";
  EXPECT_EQ(GetDiamondExtraCount(BoxChoose_DiamondLarge), 2);
  EXPECT_EQ(GetDiamondExtraCount(BoxChoose_DiamondNormal), 1);
  EXPECT_EQ(GetRebornCount(), 1);
  EXPECT_EQ(Pieces(1020101), 2u);
  EXPECT_EQ(GetPropByID(30101)->Count, 5);
}

// A mistake in a table gave fewer pieces than it said, or turned revives into debts.
TEST_F(PurseTest, HugeAmountsStayWhatTheySay) {
  constexpr int kMost = INT32_MAX;
  const DropData revives{TableTool::PropType::eCurrency, TableTool::Reborn, kMost};
  // The second time, the stacks are already full, so adding must stop at the top and not wrap
  // round to a negative count.
  for (int i = 0; i < 2; ++i) {
    Got got =
        Give({Thing(1020101, kMost), Thing(30101, kMost), Thing(10003, kMost), revives, Coins(kMost), Keys(kMost)});
    EXPECT_EQ(reports.Take().size(), 1u);
    // The result must say how many pieces were really made and not how many were asked for.
    EXPECT_EQ(size_t(got.list[0].count), got.things.size() - 1) << "pieces, and one stack";
  }
  EXPECT_EQ(Pieces(1020101), 200u);
  EXPECT_EQ(GetPropByID(30101)->Count, kMost);
  EXPECT_EQ(GetDiamondExtraCount(BoxChoose_DiamondLarge), kMost);
  EXPECT_EQ(GetRebornCount(), kMost);
  // Gold is counted in 64 bits and keeps both gifts, 4294967294 in all, where the other counts
  // stop at INT32_MAX.
  EXPECT_EQ(GetGold(), 2 * int64_t(kMost));
  EXPECT_EQ(GetKey(), kMost);
  EXPECT_TRUE(Pay({revives, Coins(kMost), Thing(30101, kMost), Thing(10003, kMost), Keys(kMost)}));
  EXPECT_EQ(GetRebornCount() + GetKey() + GetPropByID(30101)->Count + GetPropByID(10003)->Count, 0);
}

// A login with another phone's copy brings the number of openings and no tickets.
TEST_F(PurseTest, TicketsAreAsManyAsTheOpeningsThatTheyStandFor) {
  // Sets only the number of openings. The tickets must follow it: one of three is paid, two are
  // left, and three more cannot be paid.
  SetDiamondExtraCount(BoxChoose_DiamondLarge, 3);
  EXPECT_TRUE(Pay({Thing(10003, 1)}));
  EXPECT_EQ(GetPropByID(10003)->Count, 2);
  EXPECT_FALSE(Pay({Thing(10003, 3)}));
}

TEST_F(PurseTest, ExperienceBringsLevelsAndWhatTheyBring) {
  SetExp(3);
  // 3 + 97 reaches the 100 of level 1, the next 150 finish level 2, and 4 are left over.
  Got got = Give({{TableTool::PropType::eCurrency, TableTool::LevelExp, 97 + 150 + 4}});
  EXPECT_EQ(GetLevel(), 3);
  EXPECT_EQ(GetExp(), 4);
  EXPECT_EQ(GetDiamond(), 12);
  EXPECT_EQ(GetGold(), 2050) << "and 2,000 with the third level";
  EXPECT_EQ(GetKey(), 20) << "each new level fills them";
  // The player had 5 keys and got one as a reward, so filling up to 20 added 14. At level 3 they
  // were full already.
  EXPECT_EQ(got.keys, 14);
  EXPECT_EQ(got.level, 1);
  EXPECT_EQ(got.exp, 3);
  ASSERT_EQ(got.levels.size(), 2u);
  EXPECT_EQ(got.levels[1].rewards[0].count, 2050);
  EXPECT_EQ(Done(2), 2);

  // Far more than the table has levels for, so rising must end at its last row.
  Give({{TableTool::PropType::eCurrency, TableTool::LevelExp, 100000}});
  EXPECT_EQ(GetLevel(), 4) << "there is no more";
  EXPECT_TRUE(Give({{TableTool::PropType::eCurrency, TableTool::LevelExp, 5}}).levels.empty());
  SetLevel(1), SetExp(20);
  EXPECT_EQ(GiveLevels(2).levels.size(), 2u);
  EXPECT_EQ(GetExp(), 0) << "a gift asks for no experience";
  // From level 3 only one step is left, however many are asked for.
  EXPECT_EQ(GiveLevels(INT32_MAX).levels.size(), 1u);
}

TEST_F(PurseTest, KeysStopAtTheMaximumAndAGrantNeverTakes) {
  constexpr int most = 20;
  // Without leave to go over, 19 + 5 stops at 20, but 23 stays 23, as cutting it down would take
  // keys away. The refill clock starts only when the count falls from the maximum or more to below
  // it: 21 - 3 starts it, 21 - 1 is still full, and 19 - 1 keeps the clock that is running.
  struct Case {
    int before;
    int64_t amount;
    bool over;
    int after;
    bool refillBegins;
  } cases[] = {{most - 1, 5, false, most, false},    {most + 3, 5, false, most + 3, false},
               {most - 1, 5, true, most + 4, false}, {most, -1, false, most - 1, true},
               {most + 1, -1, false, most, false},   {most - 1, -1, false, most - 2, false},
               {most + 1, -3, false, most - 2, true}};
  // Lies a little in the past, so a clock that was started anew can be told from one left alone.
  const int64_t begin = Vyx::Util::Utils::GetTimeStamp() - 5;
  for (auto& one : cases) {
    UserInfo_SetKeyTime(begin);
    UserInfo_SetKey(one.before);
    Modify_Key(one.amount, one.over);
    EXPECT_EQ(GetKey(), one.after) << one.before << " " << one.amount;
    EXPECT_EQ(GetKeyTime() != begin, one.refillBegins) << one.before << " " << one.amount;
  }
}

// They came only while the menu's bar was there.
TEST_F(PurseTest, KeysComeBackWithTimeWhoeverLooks) {
  UserInfo_SetKeyTime(Vyx::Util::Utils::GetTimeStamp());
  const int each = GameConfig::GetKeyRecoverTime();
  // Moves the time without running the queue, so GetKey itself must add what is due: 5 + 2 = 7.
  // The 10 seconds left over count towards the next key.
  now += each * 2 + 10;
  EXPECT_EQ(GetKey(), 7);
  EXPECT_EQ(RefillKeys(), each - 10);
  now += each * 100;
  EXPECT_TRUE(IsKeyMax());
  EXPECT_EQ(GetKey(), 20);
  EXPECT_EQ(RefillKeys(), 0);
}

// Whoever had played with a clock that was a year ahead got no key for a year.
TEST_F(PurseTest, KeysComeAgainAfterTheClockWasSetBack) {
  now += 365 * 86400;
  // Spending all keys starts the refill at a time that lies a year ahead once the clock is set
  // back. The restart must bring it to the present.
  Modify_Key(-GetKey(), true);
  now -= 365 * 86400;
  Restart();
  EXPECT_EQ(GetKeyTime(), Vyx::Util::Utils::GetTimeStamp());
}

TEST_F(PurseTest, ChangesOfGoldAreTold) {
  std::vector<std::pair<int64_t, int64_t>> events;
  GoldUpdateEvent().Add([&](int64_t gold, int64_t change) { events.emplace_back(gold, change); });
  Modify_Gold(100);
  Modify_Gold(-30);
  Modify_Gold(0);
  Modify_Gold(3'000'000'000);
  // Progress stops at the task's amount, though more than three billion were gained.
  EXPECT_EQ(Done(0), 1000000) << "done";
  EXPECT_EQ(events[1], std::pair(int64_t(70), int64_t(-30)));
  // The change by 0 is told as well.
  EXPECT_EQ(events.size(), 4u);
}

}  // namespace
}  // namespace LocalSave
