// The campaigns' rules: what is paid, given and marked, and how long anybody waits.
#include "save/activity.h"

#include <gmock/gmock.h>

#include "engine/resources.h"
#include "save/equips.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

// The test clock now counts in seconds, so adding kDay leads to the same time on the next day.
constexpr double kDay = 86400;
constexpr int kRing = 1050103, kScroll = 30101;

// In an offer item1 and item2 are the costs and item3 is what is given: twice 100 Coin buy 5 Gem,
// and a ring with 5 keys buys 4 scrolls. ExchangeCount limits how often that works. The Params of
// a challenge are chapter and room, so 2,3 is the third room of chapter 2. DrawChapter and
// Exchange take the place of a row in these lists, counted from 0, so a new row in between shifts
// the tests.
const char* kCampaigns = R"(<campaigns>
  <LoginRewards>
    <one Type="Coin" Count="100"/><one Type="Gem" Count="7"/><one Type="Key" Count="2"/><one Type="Coin" Count="400"/>
  </LoginRewards>
  <DownloadRewards><one Type="Coin" Count="1"/><one Type="Gem" Count="50"/></DownloadRewards>
  <ChanllengeRewards>
    <one Type="Gem" Count="1" Params="1,10"/><one Type="Gem" Count="10" Params="2,3"/>
    <one Type="Gem" Count="100" Params="2,30"/>
  </ChanllengeRewards>
  <ExchangeItems>
    <offer ExchangeCount="2">
      <item1 Type="Coin" Count="100"/><item2 Type="Coin" Count="100"/><item3 Type="Gem" Count="5"/>
    </offer>
    <offer ExchangeCount="3">
      <item1 Type="Equip" Id="1050103"/><item2 Type="Key" Count="5"/><item3 Type="Equip" Id="30101" Count="4"/>
    </offer>
  </ExchangeItems>
</campaigns>)";

struct ActivityTest : PlayerTest {
  engine::Resources resources{""};
  ActivityTest()
      : PlayerTest(Csv({{"Equip_equip", "Id,PropType,Position,Overlying\n1010201,0,1,0\n1050103,0,5,0\n30101,2,0,1\n"},
                        {"Stage_Level_stagechapter", "ID\n101\n102\n103\n"},
                        {"Stage_Level_chapter1", "RoomID\n{1..20}\n"},
                        {"Stage_Level_chapter2", "RoomID\n{1..30}\n"}})) {
    resources.AddRecordKind<ActivityRewardConfig>("campaigns");
    resources.AddFile({"Campaigns", "campaigns", kCampaigns, "test", 1});
    Start();
    // These calls change the player that Start has made, so they come after it. With gold and
    // diamonds at 0 the tests can compare plain totals, and 100 keys are enough for whatever they
    // pay.
    UserInfo_SetGold(0);
    UserInfo_SetDiamond(0);
    UserInfo_SetKey(100);
  }
};

TEST_F(ActivityTest, AGiftADayAndOneMoreForTwentyKeys) {
  auto& kept = mActivity();
  ASSERT_TRUE(kept.DrawLogin()) << "the first one costs nothing";
  EXPECT_EQ(GetGold(), 100);
  EXPECT_FALSE(kept.DrawLogin());
  // Keys count towards a further gift when they are paid. 7 are too few; with the next 28 there
  // are 35, of which the gift takes 20 and leaves the 15 checked below.
  Pay({Keys(7)});
  EXPECT_FALSE(kept.CanDrawLogin());
  Pay({Keys(28)});
  ASSERT_TRUE(kept.DrawLogin());
  EXPECT_EQ(GetDiamond(), 7);
  EXPECT_EQ(kept.power, 15);
  now += kDay;
  const int keys = GetKey();
  ASSERT_TRUE(kept.DrawLogin());
  EXPECT_EQ(kept.power, 0) << "a new day begins anew";
  // The third gift is two of Key, yet it raises the extra count of the large diamond box by 2 and
  // leaves the purse's keys alone.
  EXPECT_EQ(GetDiamondExtraCount(BoxChoose_DiamondLarge), 2);
  EXPECT_EQ(GetKey(), keys);
  now += kDay;
  Restart();
  ASSERT_TRUE(mActivity().DrawLogin());
  EXPECT_EQ(GetGold(), 500);
  now += kDay;
  EXPECT_FALSE(mActivity().DrawLogin()) << "there were four";
  EXPECT_EQ(GetGold(), 500);
}

TEST_F(ActivityTest, OlderSavesHaveTheirMarksAmongTheSettings) {
  settings.SetInt("ActivityManager_LoginActivityPowerConsum", 13);
  settings.SetText("ActiveLoginUICtrl_lastDrawTime", "637506720000000000");
  settings.SetInt("ActivityLoginModule_hasDrawCount", 2);
  settings.SetText("ActivityChapter_hasDrawCount", R"({"1":",10"})");
  settings.SetText("ActivityExchangePanel_saveKey_surplus", "[1,0]");
  // An empty value takes the place of what Start had set up, so that Init has to read the older
  // settings. Their surplus text [1,0] comes back as one exchange left of the first offer and none
  // of the second.
  mActivity() = {};
  mActivity().Init();
  auto& kept = mActivity();
  EXPECT_EQ(kept.power, 13);
  EXPECT_FALSE(kept.CanDrawLogin()) << "one was taken today";
  EXPECT_EQ(kept.loginCount, 2);
  EXPECT_EQ(kept.ChapterCanDraw(1, 10), ActivityRewardDrawState::HasDraw);
  EXPECT_EQ(kept.GetSurplus(0), 1);
  EXPECT_EQ(kept.GetSurplus(1), 0);
}

TEST_F(ActivityTest, AClockThatWasYearsWrongLocksNobodyOutForLongerThanADay) {
  ASSERT_TRUE(mActivity().DrawLogin());
  // The clock jumps 10 years ahead, 15 back and 5 ahead again. After the jump back the last draw
  // lies in the future, and a plain comparison of times would then refuse a gift for years.
  for (double years : {10., -15., 5.}) {
    SCOPED_TRACE(years);
    // There are four gifts in all, so the count is set back; otherwise a refusal could also mean
    // that none was left.
    mActivity().loginCount = 0;
    now += years * 365 * kDay;
    mActivity().CanDrawLogin();  // somebody looks
    now += kDay;
    EXPECT_TRUE(mActivity().DrawLogin());
  }
}

TEST_F(ActivityTest, RoomsPayOnceTheyWereReached) {
  using enum ActivityRewardDrawState;
  auto& kept = mActivity();
  EXPECT_FALSE(kept.DrawChapter(0));
  mStage().MaxLevel = 24;  // the fourth of the second chapter
  // Chapter 1 has 20 rooms, so level 24 is room 4 of chapter 2. Rooms 1,10 and 2,3 are reached and
  // 2,30 is not, which leaves two waiting, worth 1 + 10 diamonds.
  EXPECT_EQ(kept.Waits(ActivityType::Challenge), 2);
  EXPECT_TRUE(kept.DrawChapter(0));
  EXPECT_FALSE(kept.DrawChapter(0));
  EXPECT_TRUE(kept.DrawChapter(1));
  EXPECT_FALSE(kept.DrawChapter(2)) << "30 begins with 3, which was taken";
  EXPECT_EQ(GetDiamond(), 11);
  Restart();
  EXPECT_EQ(mActivity().ChapterCanDraw(2, 3), HasDraw);
  EXPECT_EQ(mActivity().ChapterCanDraw(2, 30), CanNotDraw);
  // A chapter's taken rooms are kept as text with a comma before the number. Whole numbers have to
  // be compared, since a search for part of the text would mix up 3 and 30.
  EXPECT_EQ(mActivity().chapters["2"], ",3");
}

TEST_F(ActivityTest, WhatIsWornIsNeverPaidWith) {
  for (int level : {7, 1, 3}) {
    EquipOne ring = GetNewEquipByID(kRing, 1);
    ring.Level = level;
    // The ring of level 1 is worn and would be the cheapest to give away. The exchanges have to
    // take those of level 3 and 7, and the third one fails although the ring that is left would
    // fit.
    ring.WearIndex = level == 1 ? 2 : -1;
    AddEquipInternal(ring);
  }
  EXPECT_TRUE(mActivity().Exchange(1));
  EXPECT_TRUE(mActivity().Exchange(1)) << "and the lowest of the others first";
  EXPECT_FALSE(mActivity().Exchange(1));
  int left = 0;
  // Levels are added up instead of counting rings, so a sum of 1 also tells that the one left is
  // the worn ring.
  for (auto& one : GetHaveEquips(true)) left += one->EquipID == kRing ? one->Level : 0;
  EXPECT_EQ(left, 1);
  EXPECT_EQ(GetPropByID(kScroll)->Count, 8);
  EXPECT_EQ(mActivity().GetSurplus(1), 1);
  EXPECT_EQ(GetKey(), 90);
}

TEST_F(ActivityTest, TwoCostsOfOneKindAreBothPaid) {
  UserInfo_SetGold(150);
  // 150 gold covers either cost of 100 but not both, so the costs must be added up before anything
  // is taken. With 900, two exchanges take 400 and leave 500.
  EXPECT_FALSE(mActivity().Exchange(0));
  EXPECT_EQ(GetGold(), 150);
  UserInfo_SetGold(900);
  EXPECT_TRUE(mActivity().Exchange(0));
  EXPECT_TRUE(mActivity().Exchange(0));
  EXPECT_FALSE(mActivity().Exchange(0)) << "two were on offer";
  EXPECT_EQ(GetGold(), 500);
  EXPECT_EQ(GetDiamond(), 10);
}

// The gold lies in one file with the diamonds, the rings and scrolls in another.
TEST_F(ActivityTest, KilledInAnExchangePaidAndGivenOrNeither) {
  int before = 0;
  for (int round = 0; round < 40; ++round) {
    player.reset();
    KillAmongDeeds(round * 1000, [&] {
      mActivity().surplus = {9, 9};
      UserInfo_SetKey(100);
      AddEquipInternal(GetNewEquipByID(kRing, 1));
      mActivity().Exchange(1);
      // Set back to 0, the count makes the draw pay the first gift, 100 gold, in each round. The
      // 20 power pays for it when the day's free gift is already gone.
      mActivity().loginCount = 0, mActivity().power = 20;
      mActivity().DrawLogin();  // 100 gold for each four scrolls
    });
    Start();
    int rings = 0, scrolls = GetPropByID(kScroll) ? GetPropByID(kScroll)->Count : 0;
    for (auto& one : GetHaveEquips(true)) rings += one->EquipID == kRing;
    ASSERT_EQ(rings, 0) << "round " << round;
    // 4 scrolls come with one exchange and 100 gold with the draw after it, so after any number of
    // rounds both quotients must agree. A difference would mean that one file was written without
    // the other.
    ASSERT_EQ(scrolls / 4, GetGold() / 100) << "round " << round;
    // std::exchange returns the scrolls of the round before, so each round must have added some; a
    // round that was killed before its exchange was kept would fail here.
    ASSERT_GT(scrolls, std::exchange(before, scrolls));
  }
}

TEST_F(ActivityTest, DamagedNumbersHarmNothing) {
  auto& kept = mActivity();
  // Each number lies outside what play can reach, and surplus has three entries for two offers.
  // The count of -5 must lead to the first gift, whose 100 gold make 1100 of 1000.
  kept.loginCount = -5, kept.power = INT32_MIN, kept.lastDrawTime = INT64_MAX, kept.surplus = {-3, INT32_MAX, 8};
  kept.chapters = {{"", ",,x,"}, {"1", "10"}, {"2", ",3,99999999999999999999"}};
  mStage().MaxLevel = 24;
  UserInfo_SetGold(1000);
  EXPECT_FALSE(kept.Exchange(0));
  // Rooms 1,10 and 2,3 are both reached at level 24, but the damaged marks leave just one of them
  // waiting.
  EXPECT_EQ(kept.Waits(ActivityType::Challenge), 1);
  kept.LoginActivityPowerConsum(20);
  EXPECT_TRUE(kept.DrawLogin());
  EXPECT_EQ(GetGold(), 1100);
}

}  // namespace
}  // namespace LocalSave
