// The game server's answer to a login: it restores a whole account, or takes nothing from the one that is here.
#include "save/login.h"

#include "core/game_time.h"
#include "core/screen_doors.h"
#include "net/login.h"
#include "save/purse.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

using GameProtocol::CRespUserLoginPacket;

// Plays the game server, the sign-in and the queue of requests at once. Answers are given inside
// the call, so a test can look at the result as soon as DoLogin returns.
struct LoginTest : PlayerTest, core::Answers<GameServer>, core::Answers<SignIn>, core::Answers<Requests> {
  core::ServerClock server;
  // When this is empty, done gets a null pointer, which stands for a server that did not answer.
  std::optional<CRespUserLoginPacket> reply;
  std::vector<Mode> asked;
  void Login(Mode mode, std::function<void(const CRespUserLoginPacket*)> done) override {
    asked.push_back(mode);
    done(reply ? &*reply : nullptr);
  }
  void TryLogin(std::function<void(std::string_view, std::string_view)> done) override { done("id2", "name2"); }
  struct : core::Answers<core::Screens> {
    // Calls are written down in order, so a test can also see which of them came first.
    std::string story;
    void ReOpenMain() override { story += "main "; }
  } windows;

  // False stands for requests that the server has not been told yet.
  bool allTold = true;
  bool IsEmpty() override { return allTold; }

  LoginTest()
      : PlayerTest(Csv({{"Equip_equip", "Id,Overlying,Position\n1010201,0,1\n1020101,0,2\n30101,1,0\n"},
                        {"Skill_slotout", "GroupID,LevelLimit\n101,9\n"},
                        {"Drop_FakeDrop", "ID,DropID,RandNum,JumpDrop\n1001,1,3,1001\n"},
                        {"Skill_slotoutcost", "Id,CoinCost\n{1..9},{n}\n"},
                        {"Stage_Level_chapter2", "RoomID\n{1..9}\n"}})) {
    Start();
    reply.emplace();
    reply->m_nUserRawId = 77;
    // More than a signed 32-bit number can hold, so any narrowing on the way shows.
    reply->m_nCoins = 4'000'000'000;
    reply->m_nDiamonds = 5;
    reply->m_nLevel = 9;
    reply->m_nTreasureRandomCount = 4;
    reply->m_nMaxLayer = 20;
    reply->m_nLayerBoxID = 3;
    reply->m_nGameSystemMask = 2;
    // The first is the server's present time, the second the start of the harvest.
    reply->m_arrayTimestampData = {1'600'000'000, 1'599'990'000};
    // The place in the list says what an entry is for: keys, normal box, large box, keys from ads.
    // Only two are sent here, so the large box stays at kNotStarted.
    reply->m_arrayRestoreData = {{12, 20, 1'599'999'000}, {1, 1, 0}};
    // The first two become equipment and 101, a group in Skill_slotout, becomes a card. 5000 and
    // 50 are in neither table and must leave nothing behind.
    reply->m_arrayEquipData = {{"a", 1, 1010201, 3, 1},
                               {"b", 2, 1020101, 2, 1},
                               {"c", 3, 5000, 1, 1},
                               {"d", 4, 101, 4, 1},
                               {"e", 5, 50, 4, 1}};
  }
};

TEST_F(LoginTest, AReplyRestoresTheAccount) {
  DoLogin_Start([&] { windows.story += "started "; });
  EXPECT_EQ(windows.story, "started ") << "a first login opens nothing again";
  EXPECT_EQ(asked, std::vector<Mode>{Mode::eLoop});
  EXPECT_EQ(GetServerUserID(), 77u);
  EXPECT_EQ(GetGold(), 4'000'000'000) << "once it became negative";
  EXPECT_EQ(GetLevel(), 9);
  EXPECT_EQ(GetKey(), 12);
  EXPECT_EQ(GetUserInfo().Show_Key, 12) << "the bar had the old number until the next start";
  EXPECT_EQ(GetKeyTime(), 1'599'999'000);
  EXPECT_EQ(Vyx::Util::Utils::GetTimeStamp(), 1'600'000'000);
  EXPECT_EQ(GetTimeBoxTime(BoxChoose_DiamondNormal), 1'600'000'000) << "no time means now, by the server's clock";
  EXPECT_EQ(GetTimeBoxTime(BoxChoose_DiamondLarge), TimeBoxOne::kNotStarted);
  EXPECT_EQ(mHarvest().startservertime, 1'599'990'000);
  // The mask has one bit for each system: 2 is bit 1.
  EXPECT_TRUE(mGuideData().is_system_open(1));
  EXPECT_EQ(Stage_GetStage(), 2);
  EXPECT_EQ(Stage_GetNextID(), 4);
  // Four were already drawn, so the next price is that of row 5, and each row costs its own Id.
  EXPECT_EQ(Card_GetRandomGold(), 5);
  EXPECT_EQ(Data().mDropCard.count, 1);
  EXPECT_EQ(GetWearCards().size(), 1u);
  EXPECT_EQ(GetHaveEquips(true).size(), 2u);
  EXPECT_EQ(GetPropByID(1020101)->Level, 2);
}

// Each start and each return of the network took back what the menu had sold and raised.
TEST_F(LoginTest, LaterRepliesTakeNothingBack) {
  // This first answer takes the reply over. From here on the account is known as 77, and the
  // changes below are newer than what the server says.
  DoLogin(Mode::eUDP, {});
  Modify_Gold(-1000);
  Modify_Diamond(7);
  GiveLevels(1);
  Modify_Key(-5, true);
  Modify_RebornCount(2);
  Stage_GetNextEnd();
  mStage().UpdateMaxLevel(25);
  AddCard(101, 1);
  EquipLevelUp(*GetPropByID(1020101));
  SetTimeBoxTime(BoxChoose_DiamondNormal, 1'599'000'000);
  mHarvest().Clear();
  // Blanks, in a copy, the three fields that a later reply may still change, so that the
  // comparison covers all the rest of the data.
  auto save = [this] {
    SaveData data = player->data;
    data.mGuideData.mGameSystemMask = data.userInfo.AdKeyCount = 0, data.mExtra.mTransID = 0;
    return engine::WriteJson(engine::JsonFrom(data));
  };
  std::string before = save();
  GetUserInfo().AdKeyCount = 6;
  DoLogin(Mode::eUDP, {});
  EXPECT_EQ(UserInfo_GetAdKeyCount(), 6) << "the reply says nothing about it";
  // The new mask, packet number and fourth restore entry may come in. The keys and the time of the
  // normal box differ from the local ones too, but must stay out.
  reply->m_nGameSystemMask = 4;
  reply->m_nTransID = 9;
  reply->m_arrayRestoreData = {{1, 20, 5}, {9, 1, 5}, {9, 1, 0}, {3, 3, 0}};
  DoLogin(Mode::eUDP, {});
  EXPECT_NE(save(), before);
  EXPECT_EQ(GetTimeBoxTime(BoxChoose_DiamondLarge), 1'600'000'000) << "it had not begun here";
  // Puts back the one other thing that the reply was allowed to set; after that nothing may differ
  // from before.
  SetTimeBoxTime(BoxChoose_DiamondLarge, TimeBoxOne::kNotStarted);
  EXPECT_EQ(save(), before);
  // Level 2 came with the first reply and one was added here. The reply still says 2.
  EXPECT_EQ(GetPropByID(1020101)->Level, 3);
  EXPECT_EQ(SaveExtra().mTransID, 9u);
  EXPECT_EQ(UserInfo_GetAdKeyCount(), 3);
  // Masks are joined and not replaced: 2 and then 4 leave both bits set.
  EXPECT_TRUE(mGuideData().is_system_open(1) && mGuideData().is_system_open(2)) << "none is shut";
}

// Rooms are compared first and the level only when they are equal, against the reply's room 20 and
// level 9. Room 19 loses in spite of level 12, and a full tie keeps what is here.
TEST_F(LoginTest, TheFirstAnswerReplacesOnlyWhatHasNotGotAsFar) {
  struct Case {
    int room, level;
    bool replaced;
  } cases[] = {{21, 1, false}, {20, 9, false}, {20, 8, true}, {19, 12, true}};
  for (auto [room, level, replaced] : cases) {
    // Without this the second case would be a later login of account 77, which replaces nothing.
    SetServerUserID(0);
    mStage().InitMaxLevel(room);
    SetLevel(level);
    UserInfo_SetGold(3);
    DoLogin(Mode::eUDP, {});
    EXPECT_EQ(GetGold(), replaced ? 4'000'000'000 : 3) << room << " " << level;
    EXPECT_EQ(GetServerUserID(), 77u);
  }
}

// It was kept for an account that had no name yet, and nobody found it again.
TEST_F(LoginTest, TheRunThatIsPlayedAtTheFirstAnswerCanGoOn) {
  player->run.record.emplace();
  player->run.record->bHaveBattle = true;
  player->run.record->TmxID = "1_0001";
  DoLogin(Mode::eUDP, {});
  // Drops what is in memory, so the run has to be found on disk under the account that the answer
  // has just named.
  Restart();
  BattleIn_CheckInit();
  EXPECT_TRUE(BattleIn_GetIn());
}

// What a returning player had won here and not told yet was missing from then on.
TEST_F(LoginTest, ACopyThatLackedAWinIsTakenOverOnceMoreUnlessThePlayerHasGoneOn) {
  // The server's copy with 100 is taken over while a win is still untold, so a second takeover
  // stays due. It waits until all is told and then brings 150, unless gold was spent in between,
  // which leaves 100 - 10 = 90.
  for (bool goesOn : {false, true}) {
    // Makes the reply's account 77 a different one again, so each pass begins with a takeover.
    SetServerUserID(5);
    reply->m_nCoins = 100;
    allTold = false;
    DoLogin(Mode::eUDP, {});
    // That a second takeover is due must survive a restart, or the 150 would never come.
    Restart();
    reply->m_nCoins = 150;
    DoLogin(Mode::eUDP, {});
    EXPECT_EQ(GetGold(), 100) << "it is still being told";
    allTold = true;
    if (goesOn) Modify_Gold(-10);
    DoLogin(Mode::eUDP, {});
    EXPECT_EQ(GetGold(), goesOn ? 90 : 150);
    // The second takeover happens once; a further reply must change nothing, whichever way the
    // player went.
    reply->m_nCoins = 0;
    DoLogin(Mode::eUDP, {});
    EXPECT_EQ(GetGold(), goesOn ? 90 : 150);
  }
}

TEST_F(LoginTest, AnotherAccountOpensTheMainWindowAgain) {
  SetServerUserID(5);
  // The reply brings no equipment at all, so the weapon must come from the game itself.
  reply->m_arrayEquipData.clear();
  DoLogin(Mode::eUDP, [&] { windows.story += "done "; });
  EXPECT_EQ(windows.story, "done main ");
  EXPECT_EQ(GetServerUserID(), 77u);
  EXPECT_TRUE(Equip_GetWeapon() || GetPropByID(1010201)->IsWear()) << "nobody is without a weapon";
}

// Letters, tasks of the day, heroes, achievements and more stayed for whoever came next; and who came back had lost
// what the menu had sold.
TEST_F(LoginTest, EachAccountHasItsOwnGame) {
  // Gives one string for an account's whole game. Fields that may differ between two visits are
  // blanked; gold and user ID are added by hand because userInfo is emptied, and the equipment
  // because it lies outside the data.
  auto all = [this] {
    SaveData data = player->data;
    data.userInfo = {}, data.mExtra.mTransID = 0, data.mShopLocal.bRefresh = true;
    std::string equips;
    for (auto& one : player->equips.list)
      equips +=
          std::to_string(one->EquipID) + ":" + std::to_string(one->Level) + "x" + std::to_string(one->Count) + " ";
    return engine::WriteJson(engine::JsonFrom(data)) + equips + std::to_string(GetGold()) + " " + GetUserID();
  };
  // Changes both names of the account: the one the player signs in with and the one the server
  // answers with.
  auto signIn = [this](uint64_t account) {
    SetUserID(LoginType::eGP, std::to_string(account), "");
    reply->m_nUserRawId = account;
    DoLogin(Mode::eUDP, {});
  };
  signIn(77);
  const std::string fresh = all();
  EXPECT_EQ(player->data.userInfo.ServerUserID, 77u);

  signIn(5);
  GameProtocol::CMailInfo letter;
  letter.m_nMailID = 9, letter.m_nCoins = 50;
  Mail().AddMail(letter);
  Mail().Take(9);
  player->data.mDailyTasks.completeTaskCount = 2;
  player->data.mAchieveData.list[3].isgot = true;
  player->data.mHeroData.mList[1002].unlock = true;
  player->data.mWanted.Boss_Killed = 7;
  player->data.mActivity.loginCount = 4;
  player->data.mTreasure.LuckyValue = 30;
  settings.SetInt("Level_CurrentStage_Local", 2);
  mStage().UpdateMaxLevel(25);
  EquipLevelUp(*GetPropByID(1020101));
  player->run.record.emplace();
  // The run carries the number of its account and is saved at once, so it must be absent for 77
  // and there again for 5.
  player->run.record->bHaveBattle = true, player->run.record->TmxID = "1_0001", player->run.record->serveruserid = 5;
  player->thread.DoThreadSave(EThreadWriteType::eBattle);
  const std::string played = all();

  // The second pass restarts after each change of account, so both games must also come whole from
  // disk.
  for (bool restarts : {false, true}) {
    signIn(77);
    if (restarts) Restart();
    EXPECT_EQ(all(), fresh);
    EXPECT_FALSE(settings.Has("Level_CurrentStage_Local"));
    BattleIn_CheckInit();
    EXPECT_FALSE(BattleIn_GetIn());
    signIn(5);
    if (restarts) Restart();
    EXPECT_EQ(all(), played);
    BattleIn_CheckInit();
    EXPECT_TRUE(BattleIn_GetIn()) << "its run waits";
  }
  // Room 30 is further than the 25 reached here, so the server's copy wins over the game that was
  // kept, and the letters and marks of that game go with it.
  reply->m_nMaxLayer = 30;  // on another phone
  reply->m_nCoins = 12;
  signIn(77), signIn(5);
  EXPECT_EQ(GetGold(), 12);
  EXPECT_TRUE(Mail().list.empty() && !player->data.mAchieveData.list[3].isgot);
}

// What leaves and what comes lie in three files.
TEST_F(LoginTest, AChangeOfAccountsIsWholeOrHasNotBeen) {
  // With nothing from the server, each account begins with no gold, no diamonds and a weapon of
  // level 3. Each visit adds one to all three, so the level must be gold + 3.
  reply->m_nCoins = reply->m_nDiamonds = 0;
  player.reset();
  std::set<uint64_t> found;
  int64_t most = 0;
  for (int round = 0; round < 12 || ((found.size() < 3 || most < 5) && round < 120); ++round) {
    const int patience = 1 + round / 12;  // where the machine is busy
    PlayAndKill((8000 + round % 12 * 5000) * patience, [&] {
      // Goes round the accounts 1, 2 and 3. From 0, where there is none yet, the first is 1, and
      // after 3 comes 1 again.
      for (uint64_t next = GetServerUserID();; next = next % 3 + 1) {
        reply->m_nUserRawId = next % 3 + 1;
        DoLogin(Mode::eUDP, {});
        // Marks the game with the number of its account, so one that was stored under the wrong
        // number is found out below.
        GetUserInfo().Score = int(GetServerUserID());
        Modify_Gold(1), Modify_Diamond(1);
        EquipLevelUp(*GetPropByID(1010201));
        Wait(0.06), Wait(0.06);
        usleep(300);
      }
    });
    Start();
    const uint64_t here = GetServerUserID();
    found.insert(here);
    // Looks first at the account that was in play, then at each of the three, and then at the
    // first again, which by now has been put away and fetched back.
    for (uint64_t account : {here, uint64_t(1), uint64_t(2), uint64_t(3), here}) {
      if (!account) continue;
      reply->m_nUserRawId = account;
      DoLogin(Mode::eUDP, {});
      ASSERT_EQ(GetDiamond(), GetGold()) << "round " << round;
      ASSERT_EQ(GetPropByID(1010201)->Level, GetGold() + 3) << "round " << round;
      // An account without gold may not have been played yet and has no mark to compare.
      ASSERT_TRUE(GetGold() == 0 || GetUserInfo().Score == int(account)) << "round " << round;
      most = std::max(most, GetGold());
    }
    player.reset();
  }
  // Without several accounts found and some gold in them, the kills would have hit nothing worth
  // checking.
  EXPECT_GE(found.size(), 3u);
  EXPECT_GE(most, 5);
}

TEST_F(LoginTest, WithoutAnAnswerTheGameStartsAllTheSame) {
  // DoLogin_Start must call back on a null answer too, or the player would be stuck before the
  // menu.
  reply.reset();
  Modify_Gold(3);
  bool started = false;
  DoLogin_Start([&] { started = true; });
  EXPECT_TRUE(started);
  EXPECT_EQ(GetGold(), 3);
  EXPECT_FALSE(GetUserInfo().bLogined);
}

// The next start spoke as nobody again, and the server answered with a new game.
TEST_F(LoginTest, WhoSignsInBeforeThereIsAnyAccountStaysSignedIn) {
  // TryLogin signs in as "id2" while there is no account to compare with. The login that follows
  // must keep that name and save it.
  LocalSave::TryLogin([](bool, const CRespUserLoginPacket*) {});
  DoLogin(Mode::eUDP, {});
  Restart();
  EXPECT_EQ(GetUserID(), "id2");
}

TEST_F(LoginTest, TryingFindsAnotherAccountAndChangesNothing) {
  std::string told;
  // The packet is read only when the account is another one.
  auto tell = [&](bool same, const CRespUserLoginPacket* other) {
    told += same ? "same " : "other " + std::to_string(other->m_nUserRawId) + " ";
  };
  std::string mine = GetUserID();
  SetServerUserID(5);
  LocalSave::TryLogin(tell);
  EXPECT_EQ(GetUserID(), "id2");
  DoLogin(Mode::eUDP, {});  // took the other account over while the player was still being asked
  // Until the player has chosen, a login that answers with account 77 must leave account 5 in
  // place.
  EXPECT_EQ(GetServerUserID(), 5u);
  // Now the answer is the account that is here, so the trial ends with the player's own name back
  // in use.
  SetServerUserID(77);
  LocalSave::TryLogin(tell);
  EXPECT_EQ(GetUserID(), mine);
  reply.reset();
  LocalSave::TryLogin(tell);
  // The third try got no answer and so told nothing; only two entries are there.
  EXPECT_EQ(told, "other 77 same ");
  EXPECT_EQ(GetUserID(), mine) << "nobody has said who that is";
  EXPECT_EQ(GetGold(), 0);
}

}  // namespace
}  // namespace LocalSave
