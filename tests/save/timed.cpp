// What waits for the player: free boxes, the idle harvest, the price of gold.
#include "core/ask.h"
#include "core/game_time.h"
#include "engine/object.h"
#include "engine/scene.h"
#include "save/purse.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

// Answers for the server and the guide: `opened` gathers the systems that were announced, `hint`
// holds the object now pointed at, and `hasServer` decides whether the harvest must wait for the
// server's time.
struct TimedTest : PlayerTest, core::Answers<GameServer>, core::Answers<Guides> {
  core::ServerClock server;
  std::vector<int> opened;
  bool hasServer = false;
  bool IsSet() const override { return hasServer; }
  void SendSystemOpen(int system) override { opened.push_back(system); }
  engine::Object* hint = nullptr;
  void ShowHint(engine::Object* target) override { hint = target; }

  // The numbers are small enough to follow: a free normal box after 600 s, 10 gold for each minute
  // of harvest, and a super skill n that costs 10 * n.
  TimedTest()
      : PlayerTest(Csv({{"Equip_equip",
                         "Id,PropType,Overlying,UpgradeNeed\n1010201,0,0,30101\n10003,2,1,0\n10004,2,1,0\n30101,1,1,0\n"
                         "30102,1,1,0\n"},
                        {"Config_config", "ID,Value\n1036,600\n1033,86400\n140,1\n"},
                        {"Skill_slotout", "GroupID,LevelLimit\n108,3\n"},
                        {"Skill_super", "SkillID,Unlock,UnlockPrice\n{1..12},0,{10 * n}\n"},
                        {"Drop_harvest", "ID,GoldDrop,EquipExp\n1,10,5000\n"},
                        {"Shop_Shop", "ID,Price\n101,10\n102,25\n103,60\n"},
                        {"Shop_Gold", "ID,Level,Price\n1,1,100\n"},
                        {"Stage_Level_chapter1", "RoomID\n1\n"}})) {
    Start();
    now = 10;
  }
  static int64_t Now() { return Vyx::Util::Utils::GetTimeStamp(); }
};

TEST_F(TimedTest, FreeBoxesBeginWithTheFirstGift) {
  auto normal = BoxChoose_DiamondNormal, large = BoxChoose_DiamondLarge;
  EXPECT_FALSE(IsBoxOpenFree(normal));
  EXPECT_EQ(GetDiamondBoxFreeCount(normal), 0);
  Modify_DiamondExtraCount(normal, 2);
  Modify_DiamondExtraCount(large, 1);
  Modify_DiamondExtraCount(large, -1);
  // Three changes to the tickets, on two kinds of box, announce the system just once.
  EXPECT_EQ(opened, std::vector<int>{GAME_SYSTEM_DIAMONDBOX});
  EXPECT_EQ(GetDiamondBoxFreeCount(normal), 2);
  EXPECT_EQ(GetPropByID(10004)->Count, 2);
  EXPECT_EQ(GetPropByID(10003)->Count, 0);

  EXPECT_FALSE(IsBoxOpenFree(normal));
  now += 600;
  // Asking is not without effect: a yes uses up the finished wait and begins the next.
  EXPECT_TRUE(IsBoxOpenFree(normal));
  EXPECT_FALSE(IsBoxOpenFree(normal)) << "the next wait has begun";
  EXPECT_FALSE(IsBoxOpenFree(large));

  // With false the count stops at 1. With true, two lines below, it may go beyond that.
  Modify_TimeBoxCount(normal, 3, false);
  EXPECT_EQ(GetTimeBoxCount(normal), 1);
  Modify_TimeBoxCount(normal, 1, true);
  now += 50;
  Modify_TimeBoxCount(normal, -1, false);
  EXPECT_EQ(GetTimeBoxCount(normal), 1);
  EXPECT_EQ(GetTimeBoxTime(normal), Now()) << "spent from full: the refill begins";
  SetTimeBoxTime(large, TimeBoxOne::kNotStarted);
  EXPECT_EQ(GetTimeBoxTime(large), TimeBoxOne::kNotStarted);
  SetTimeBoxTime(normal, Now() + 1'000'000'000);
  now += 600;
  EXPECT_FALSE(IsBoxOpenFree(normal)) << "begun in the future, by a wrong clock: it begins now";
  now += 600;
  EXPECT_TRUE(IsBoxOpenFree(normal));
  Modify_TimeBoxCount(normal, -1, false);
  now += 50;
  Modify_TimeBoxCount(normal, -1, false);
  // The first taking began the wait. The second, 50 s later, finds the box not full and leaves
  // that beginning alone.
  EXPECT_EQ(GetTimeBoxTime(normal), Now() - 50);
  int64_t time = GetTimeBoxTime(normal);
  Restart();
  EXPECT_EQ(GetTimeBoxTime(normal), time);
  EXPECT_TRUE(mGuideData().is_system_open(GAME_SYSTEM_DIAMONDBOX));
}

TEST_F(TimedTest, SystemsOpenOnceAndHintsComeInTheirOrder) {
  GuideData& guide = mGuideData();
  // 31 and 40 need a mask of 64 bits, and the repeated 1 must leave it unchanged.
  for (int index : {1, 1, 31, 40}) guide.system_open(index);
  EXPECT_EQ(guide.mGameSystemMask, (1ll << 1) + (1ll << 31) + (1ll << 40)) << "a second opening carried into the next";
  engine::Scene scene;
  engine::Object& button = engine::Object::Make("button");
  EXPECT_FALSE(guide.CheckDiamondBox(button, 0)) << "no free box";
  SetDiamondExtraCount(BoxChoose_DiamondNormal, 1);
  // The hint numbered 1 is refused while the guide still stands at 0. Moving the guide to 2 leaves
  // the shown hint in place, and moving it to 1 takes it away.
  EXPECT_FALSE(guide.CheckDiamondBox(button, 1));
  EXPECT_TRUE(guide.CheckDiamondBox(button, 0));
  EXPECT_EQ(hint, &button);
  guide.SetIndex(2);
  EXPECT_TRUE(hint);
  guide.SetIndex(1);
  EXPECT_FALSE(hint);
}

TEST_F(TimedTest, TheHarvestFillsWhileThePlayerIsAway) {
  HarvestData& harvest = mHarvest();
  hasServer = true;
  AddCard(108, 1);
  now += 3600;
  // A server exists but has not told its time, so the hour that has passed brings nothing.
  EXPECT_FALSE(harvest.refresh_rewards()) << "no server time yet";
  EXPECT_FALSE(harvest.can_reward());
  server.SetNetTime(1'600'000'000);
  harvest.Unlock();
  // Pins the drops to their lowest value, so that the amounts below are exact.
  random.scriptedLong = [](int64_t min, int64_t) { return min; };
  // 90 s pay one minute and leave 30 s over; 30 more complete the second minute, so the gold is 2
  // * 10.
  now += 90;
  EXPECT_TRUE(harvest.refresh_rewards());
  EXPECT_FALSE(harvest.refresh_rewards());
  now += 30;
  EXPECT_TRUE(harvest.refresh_rewards()) << "the seconds were kept";
  EXPECT_EQ(harvest.gold, 20);
  EXPECT_EQ(harvest.mItems.at(30101).count, 2) << "what the weapon needs";
  // 90 + 30 + 58 * 60 s make one hour, the least that can be collected. One second is held back to
  // test the border.
  now += 58 * 60 - 1;
  EXPECT_FALSE(harvest.can_reward());
  now += 1;
  EXPECT_TRUE(harvest.can_reward());

  now += 10 * 86400;
  harvest.refresh_rewards();
  // The cap of 1440 minutes includes what was already waiting: ten days on top of an hour still
  // give 14,400.
  EXPECT_EQ(harvest.gold, 1440 * 10) << "at most a day";
  EXPECT_EQ(harvest.Get_to_pack().list[0].count, 14400);
  EXPECT_EQ(GetGold(), 14400);
  EXPECT_EQ(GetPropByID(30101)->Count, 1440);
  EXPECT_FALSE(harvest.refresh_rewards()) << "the days beyond the longest absence once came after the collection";
  EXPECT_TRUE(harvest.GetList().empty());
  now += 60;
  EXPECT_TRUE(harvest.refresh_rewards());
}

// Without a server nobody ever told the time, and nothing could be taken.
TEST_F(TimedTest, WithoutAServerTheHarvestGoesByThePhonesClockHoweverWrongThatIs) {
  HarvestData& harvest = mHarvest();
  random.scriptedLong = [](int64_t, int64_t max) { return max - 1; };
  // This day passes before the card is there and must not count.
  now += 86400;
  AddCard(108, 1);
  EXPECT_FALSE(harvest.can_reward()) << "it begins with its card";
  EXPECT_EQ(harvest.wait_time(), 3600);
  now += 2 * 3600;
  EXPECT_TRUE(harvest.can_reward());
  // Two hours are 120 minutes of 10 gold.
  EXPECT_EQ(harvest.Get_to_pack().list[0].count, 1200);
  EXPECT_TRUE(harvest.Get_to_pack().list.empty()) << "a second finger";
  EXPECT_EQ(GetGold(), 1200);

  constexpr double kYears = 3 * 365 * 86400.;
  // Moves the clock three years forward, six back and three forward, with a restart after each
  // jump. Forward, the harvest may be ready at once but holds no more than a day; backward, the
  // wait must not grow beyond the usual hour, and what had gathered is kept.
  for (double jump : {kYears, -2 * kYears, kYears}) {
    now += 600;
    mHarvest().refresh_rewards();
    const int waits = mHarvest().gold;
    now += jump;
    Restart();
    EXPECT_EQ(mHarvest().can_reward(), jump > 0);
    mHarvest().refresh_rewards();
    EXPECT_GE(mHarvest().gold, waits) << "what was there stays";
    EXPECT_LE(mHarvest().wait_time(), 3600);
    now += 3600;
    EXPECT_TRUE(mHarvest().can_reward()) << "an hour is an hour";
    EXPECT_LE(mHarvest().Get_to_pack().list[0].count, 14400) << "at most a day";
  }
}

TEST_F(TimedTest, GoldCostsWhatItsHoursWouldBring) {
  // 150 gold at 100 gold for a diamond are 1.5, rounded up to 2.
  EXPECT_EQ(GetNeedDiamond(150), 2) << "without a harvest by the shop's rate";
  AddCard(108, 1);
  // 4800 is what the harvest brings in eight hours, 600 an hour. There are three rows in the shop,
  // so index 3 gives 0.
  EXPECT_EQ(ShopLocal::buy_golds(0), 4800);
  EXPECT_EQ(ShopLocal::buy_golds(3), 0);
  // 2400 is half of the 4800 that cost 10 diamonds, hence 5. At that rate 14,400 would cost 30,
  // but the second row's price of 25 applies.
  EXPECT_EQ(GetNeedDiamond(2400), 5);
  EXPECT_EQ(GetNeedDiamond(14400), 25);
}

TEST_F(TimedTest, NineSuperSkillsAreThePlayers) {
  SuperSkillData& skills = mSuperSkillData();
  // The table has twelve rows, of which nine are taken in; unlocking 12 therefore has no effect.
  EXPECT_EQ(skills.mList.size(), 9u);
  skills.UnlockuperSkillOne(9);
  skills.UnlockuperSkillOne(12);
  skills.SetSelectSuperSkill(9);
  Restart();
  EXPECT_EQ(mSuperSkillData().GetSuperSkillOne(9)->unlockPrice, 90) << "as its row says, also in an old save";
  EXPECT_TRUE(mSuperSkillData().SuperSkillOneIsUnlock(9));
  EXPECT_FALSE(mSuperSkillData().SuperSkillOneIsUnlock(12));
  EXPECT_EQ(mSuperSkillData().currentSuperSkillID, 9);
}

}  // namespace
}  // namespace LocalSave
