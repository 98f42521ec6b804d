/*
 * Checks what a player's account holds at the start, after a restart and after the app is put
 * away. The tables are filled before Start, since a new player's first values come out of them.
 * Values are changed through the free functions and read back either through these, after Restart,
 * or straight from the saved files.
 */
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

  // More than 32 bits can hold, so the value must stay 64 bits wide in memory and in the file.
  Modify_Gold(5'000'000'000);
  Modify_Diamond(7);
  SetUserID(LoginType::eGP, "id", "金");
  Modify_FreeRebornCount(2);
  int64_t began = GetKeyTime();
  now += 1000;
  Restart();
  EXPECT_EQ(GetGold(), 5'000'000'000);
  EXPECT_EQ(GetUserInfo().Show_Diamond, 7);
  EXPECT_EQ(GetUserName(), "金");
  EXPECT_EQ(GetLoginType(), LoginType::eGP);
  EXPECT_EQ(GetFreeRebornCount(), 3);
  EXPECT_EQ(GetKeyTime(), began);
  EXPECT_TRUE(reports.Take().empty());
}

TEST_F(UserInfoTest, EverythingIsOnDiskWhenThePhonePutsTheAppAway) {
  Modify_Gold(77);
  BattleIn_CheckInit();
  BattleIn_UpdateGold(5);
  // Pausing alone must write everything. The files are read directly, because a restart would also
  // save on the way.
  device.SetPaused(true);
  SaveData saved;
  utils.GetXml("localsave.txt", saved);
  EXPECT_EQ(saved.userInfo.Gold, 77);
  BattleInBase run;
  utils.GetXml("0-battle.txt", run);
  EXPECT_EQ(run.gold, 5);
}

TEST_F(UserInfoTest, TheAccountHasANewNameOnlyOnceItIsSettled) {
  SetUserID(LoginType::eGP, "old", "Old");
  // The temporary name is what the getters show, while the saved fields keep the old account until
  // RefreshUserIDFromTemp.
  SetUserTemp("new", "New");
  EXPECT_EQ(GetUserID() + GetUserName(), "newNew");
  EXPECT_EQ(GetUserInfo().UserID, "old");
  RefreshUserIDFromTemp();
  EXPECT_EQ(GetUserInfo().UserID + GetUserInfo().UserName, "newNew");
  SetServerUserID(1);
  EXPECT_EQ(GetServerUserIDSub(), "01");
  // The highest bit is set, so the number does not fit a signed 64-bit type. Still the last two
  // digits count, with a leading zero.
  SetServerUserID(0xABCDEF'0000000002);
  EXPECT_EQ(GetServerUserIDSub(), "02");
}

}  // namespace
}  // namespace LocalSave
