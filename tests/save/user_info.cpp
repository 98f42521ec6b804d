#include "save/user_info.h"

#include "core/ask.h"
#include "core/game_time.h"
#include "tables/characters.h"
#include "tables/config.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

struct UserInfoTest : PlayerTest {
  UserInfoTest() {
    Fill<TableTool::Config_config>(tables.Config_config(), {{{}, 1001, "", 20}, {{}, 150, "", 10}});
    Fill<TableTool::Character_Level>(tables.Character_Level(), {{{}, 1, 100, {}}, {{}, 2, 150, {}}, {{}, 3, 200, {}}});
    Start();
  }
};

TEST_F(UserInfoTest, ANewPlayerBeginsWithKeysAndEverythingSurvivesARestart) {
  EXPECT_TRUE(GetUserInfo().isInit);
  EXPECT_EQ(GetKey(), 40);
  EXPECT_EQ(GetUserInfo().KeyTrustCount, 10);
  EXPECT_EQ(GetUserInfo().Show_Gold, 0);
  EXPECT_EQ(GetFreeRebornCount(), 1);
  EXPECT_EQ(GetKeyTime(), Vyx::Util::Utils::GetTimeStamp());

  Modify_Gold(5'000'000'000, true);
  Modify_Diamond(7, false);
  SetUserID(LoginType::eGP, "id", "金");
  Modify_FreeRebornCount(2);
  int64_t began = GetKeyTime();
  now += 1000;
  Restart();
  EXPECT_EQ(GetGold(), 5'000'000'000);
  EXPECT_EQ(GetShowDiamond(), 7) << "the bar has caught up";
  EXPECT_EQ(GetUserName(), "金");
  EXPECT_EQ(GetLoginType(), LoginType::eGP);
  EXPECT_EQ(GetFreeRebornCount(), 3);
  EXPECT_EQ(GetKeyTime(), began);
  EXPECT_TRUE(reports.Take().empty());
}

TEST_F(UserInfoTest, EverythingIsOnDiskWhenThePhonePutsTheAppAway) {
  Modify_Gold(77, true);
  BattleIn_CheckInit();
  BattleIn_UpdateGold(5);
  device.SetPaused(true);
  SaveData saved;
  utils.GetXml("localsave.txt", saved);
  EXPECT_EQ(saved.userInfo.Gold, 77);
  BattleInBase run;
  utils.GetXml("0-battle.txt", run);
  EXPECT_EQ(run.gold, 5);
}

TEST_F(UserInfoTest, GoldIsTold) {
  std::vector<std::pair<int64_t, int64_t>> events;
  GoldUpdateEvent().Add([&](int64_t gold, int64_t change) { events.emplace_back(gold, change); });
  Modify_Gold(100, false);
  Modify_Gold(-30, true);
  Modify_Gold(0, true);
  Modify_Gold(3'000'000'000, true);
  EXPECT_EQ(events[1], std::pair(int64_t(70), int64_t(-30)));
  EXPECT_EQ(events.size(), 4u);
  EXPECT_FALSE(Use_Gold(4'000'000'000));
  EXPECT_TRUE(Use_Gold(3'000'000'070));
  EXPECT_EQ(GetGold(), 0);
}

TEST_F(UserInfoTest, KeysStopAtTheMaximumAndAGrantNeverTakes) {
  constexpr int most = 20;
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
  for (auto& one : cases) {
    UserInfo_SetKeyTime(5);
    UserInfo_SetKey(one.before);
    Modify_Key(one.amount, one.over);
    EXPECT_EQ(GetKey(), one.after) << one.before << " " << one.amount;
    EXPECT_EQ(GetKeyTime() != 5, one.refillBegins) << one.before << " " << one.amount;
  }
}

// Whoever had played with a clock that was a year ahead got no key for a year.
TEST_F(UserInfoTest, KeysComeAgainAfterTheClockWasSetBack) {
  now += 365 * 86400;
  Modify_Key(-GetKey(), true);
  now -= 365 * 86400;
  Restart();
  EXPECT_EQ(GetKeyTime(), Vyx::Util::Utils::GetTimeStamp());
}

TEST_F(UserInfoTest, LevelsRiseOneByOne) {
  Modify_Exp(100 + 150, false);
  LevelUp();
  EXPECT_EQ(GetLevel(), 2);
  LevelUp();
  EXPECT_EQ(GetLevel(), 3);
  EXPECT_EQ(GetExp(), 0);
  LevelUp();
  EXPECT_EQ(GetLevel(), 3);
}

TEST_F(UserInfoTest, TheAccountHasANewNameOnlyOnceItIsSettled) {
  SetUserID(LoginType::eGP, "old", "Old");
  SetUserTemp("new", "New");
  EXPECT_EQ(GetUserID() + GetUserName(), "newNew");
  EXPECT_EQ(GetUserInfo().UserID, "old");
  RefreshUserIDFromTemp();
  EXPECT_EQ(GetUserInfo().UserID + GetUserInfo().UserName, "newNew");
  SetServerUserID(1);
  EXPECT_EQ(GetServerUserIDSub(), "01");
  SetServerUserID(0xABCDEF'0000000002);
  EXPECT_EQ(GetServerUserIDSub(), "02");
}

}  // namespace
}  // namespace LocalSave
