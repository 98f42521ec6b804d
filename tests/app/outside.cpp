// Videos and gift codes in the whole game: from what the player presses to the prize.
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

#include "ads/ad_film.h"
#include "ads/module/ad_unit.h"
#include "ads/play_ad.h"
#include "battle/battle_module_data.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "player/empty_room.h"
#include "save/equips.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "screens/events/wheel_windows.h"
#include "screens/mail/gift_reward.h"
#include "sdk/doors.h"
#include "sdk/local_publisher.h"
#include "sdk/pay_and_ad_utils.h"
#include "sdk/qtessmar.h"
#include "sdk/sdk_manager.h"
#include "tests/harness/game.h"

using namespace engine;
using SDKTool::PayAndAdUtils;
using testing::ElementsAre;
using namespace std::string_literals;

namespace {

// Reports a local network before the first 30 frames, so a test body begins with the start of the
// game behind it.
struct Outside : GameTest {
  Outside() {
    Device::Get().reachability = [] { return Reachability::Local; };
    play.Frames(30);
  }
  static bool Tip() { return Scene::Get().Find("FrontTips/TipsUIOne"); }
};

TEST_F(Outside, AVideoPaysOnceWhenItWasSeenToItsEnd) {
  std::string heard;
  auto ask = [&] {
    playAd(
        -2, "playerfreeTiLi_button", [&] { heard += "prize "; }, [&] { heard += "nothing "; });
  };
  ask();
  // Asked again before a frame has run: the second request is answered at once with its second
  // callback, while the first stays pending. That is why "nothing " stands before "prize " in the
  // end.
  ask();
  EXPECT_EQ(heard, "nothing ") << "one is on";
  EXPECT_TRUE(play.Until(60, AdFilm::Shown));
  EXPECT_TRUE(play.Until(600, [] { return !AdFilm::Shown(); }));
  play.Frames(3);
  EXPECT_EQ(heard, "nothing prize ");

  heard.clear();
  ask();
  ASSERT_TRUE(play.Until(60, AdFilm::Shown));
  AdFilm::Shown()->Close->onClick();
  play.Frames(300);
  EXPECT_EQ(heard, "nothing ") << "left early";
  EXPECT_FALSE(AdFilm::Shown());
  // Three requests so far: one seen to its end, one refused and one left early. Together they make
  // one play of place -2.
  EXPECT_EQ(QAdModule::PlaysToday(-2), 1) << "of this place, by the day";

  heard.clear();
  ask();
  EXPECT_TRUE(play.Until(60, AdFilm::Shown)) << "and the next one is there again";
}

TEST_F(Outside, AGiftCodePaysOnce) {
  // The middle part of an entry is what is given, the last its count. Three of the six entries of
  // HELLO are shown as prizes below: 50001 turns into 10001, 50002 into 10000, and 30101 keeps its
  // id. Id 77 and the count -9 must not spoil the others. NONE has a number where a list belongs.
  // WriteFile gives back something true on failure, hence ASSERT_FALSE.
  ASSERT_FALSE(WriteFile(Files::Get().Path(LocalPublisher::kGiftCodes),
                         R"({"HELLO": ["1_50001_500", "1_50002_20", "1_50003_1", "1_30101_4", "1_77_1", "1_50001_-9"],
                            "GROW": ["2_50004_2"], "NONE": 5})"));
  int paid = 0;
  std::vector<std::pair<int, int>> shown;
  auto redeem = [&](const char* code) {
    PayAndAdUtils::Instance()->doSendCdk(code, [&](const SDKTool::GiftPrize& prize) {
      ++paid;
      for (auto& one : prize.things) shown.emplace_back(one.EquipID, one.Count);
    });
    // The answer comes some frames later. Running them here lets the checks after a call see its
    // result.
    play.Frames(3);
  };
  int64_t gold = LocalSave::GetGold(), diamonds = LocalSave::GetDiamond();
  int level = LocalSave::GetLevel();
  redeem("HELLO");
  EXPECT_EQ(paid, 1);
  EXPECT_THAT(shown, ElementsAre(std::pair(10001, 500), std::pair(10000, 20), std::pair(30101, 4)));
  EXPECT_EQ(LocalSave::GetGold(), gold + 500);
  EXPECT_EQ(LocalSave::GetDiamond(), diamonds + 20);
  EXPECT_FALSE(Tip());

  for (const char* code : {"HELLO", "hello", "NONE", ""}) redeem(code);
  EXPECT_EQ(paid, 1);
  EXPECT_TRUE(Tip());
  EXPECT_EQ(LocalSave::GetGold(), gold + 500);
  redeem("GROW");
  EXPECT_EQ(LocalSave::GetLevel(), level + 2);
  EXPECT_GE(LocalSave::GetUserInfo().Exp, 0);
  EXPECT_GT(LocalSave::GetGold(), gold + 500) << "levels bring what they always bring";
}

// A game that is left or killed right after a code was typed lost the code, the prize or both.
TEST(GiftCode, IsNeitherLostNorPaidTwiceWhenTheGameEnds) {
  namespace fs = std::filesystem;
  std::string files = fs::temp_directory_path() / ("tolvane_gift_" + std::to_string(getpid())), left = files + "_left";
  std::unique_ptr<Driver> play;
  auto start = [&](const std::string& folder) {
    // Ends the old game before the new one is built. Without this, the assignment would build the
    // second while the first still lives.
    play.reset();
    play = std::make_unique<Driver>(EngineOptions{PACKED_CONTENT, folder, false, 720, 1280});
    Device::Get().reachability = [] { return Reachability::Local; };
    play->Frames(30);
  };
  int paid = 0;
  // Runs no frames itself, so that the test decides how far the game gets after the code was
  // typed. paid lives outside the games and counts through all three.
  auto redeem = [&] { PayAndAdUtils::Instance()->doSendCdk("HELLO", [&](auto&) { ++paid; }); };
  start(files);
  int64_t gold = LocalSave::GetGold();
  ASSERT_FALSE(WriteFile(Files::Get().Path(LocalPublisher::kGiftCodes), R"({"HELLO": ["1_50001_500"]})"));
  redeem();  // and leaves in the same frame

  // Ends the first game with no frame in between. The prize had not come, so the code must still
  // be good: gold is as before, and the same code pays in the second game.
  start(files);
  EXPECT_EQ(LocalSave::GetGold(), gold);
  redeem();
  for (int frame = 0; frame < 60; ++frame) {  // less than the two seconds in which the game is saved anyhow
    play->Frames(1);
    // 60 sleeps of 2000 microseconds make 0.12 seconds of real time, so that the save can reach
    // the disk while the frames run.
    usleep(2000);
  }
  EXPECT_EQ(paid, 1);
  // Copied while the second game still runs, so nothing that is written at an orderly end can get
  // in. The prize and the used code must both be on disk by now.
  fs::copy(files, left, fs::copy_options::recursive);  // what a killed game leaves behind

  start(left);
  EXPECT_EQ(LocalSave::GetGold(), gold + 500);
  redeem();
  play->Frames(3);
  EXPECT_EQ(paid, 1);
  play.reset();
  for (const std::string& folder : {files, left}) fs::remove_all(folder);
}

TEST_F(Outside, ThePublishersServicesStartWithTheGameAndPayNothingForAnAnswerThatIsNone) {
  auto& services = *QTessmar::Instance();
  bool started = false;
  services.OnInit([&] { started = true; });
  EXPECT_TRUE(started);
  int signedIn = 0;
  services.doPlatLogin(0, [&](int status, const std::string&) { signedIn = status; });
  EXPECT_EQ(signedIn, 1);

  std::string answer;
  OutsideClass publisher(LocalPublisher::kClass, {{"getCDKeyWithCallback", [&](BridgeArguments given) {
                                                     for (int i = 0; i < 2; ++i) {
                                                       // Argument 1 names the object that the answer goes
                                                       // to. It is sent twice within one call, to show that
                                                       // the second one pays nothing.
                                                       Bridge::Send(ArgumentAt<std::string>(given, 1), "OnResult",
                                                                    answer);
                                                     }
                                                     return BridgeValue();
                                                   }}});
  int64_t gold = LocalSave::GetGold();
  int paid = 0;
  auto redeem = [&](const char* text) {
    answer = text;
    PayAndAdUtils::Instance()->doSendCdk("HELLO", [&](auto&) { ++paid; });
    play.Frames(3);
  };
  // In turn: empty, no JSON, a list for an object, status 2, no status, data that is a text, no
  // data. The fourth and fifth hold a good prize list, so it is the status that stops them.
  for (const char* wrong : {"", "no", "[]", R"({"status":2,"data":["1_50001_5"]})", R"({"data":["1_50001_5"]})",
                            R"({"status":1,"data":"1_50001_5"})", R"({"status":1})"}) {
    redeem(wrong);
  }
  EXPECT_EQ(paid, 0);
  EXPECT_TRUE(Tip());
  // One entry of six is good and pays 5. 99999999999 does not fit into 32 bits, 1_50001 has no
  // count, and the last three are no prizes at all; bad entries are left out one by one.
  redeem(R"({"status":1,"data":["1_50001_5","1_50001_99999999999","1_50001",{"a":1},null,"x_y_z"]})");
  EXPECT_EQ(paid, 1) << "it was answered twice";
  EXPECT_EQ(LocalSave::GetGold(), gold + 5);
}

TEST_F(Outside, WhatThePlayerDoesIsCountedWhereItHappens) {
  std::vector<std::string> counted;
  OutsideClass analytics("com.solvane.gp.sdks.analysis.Analystics", {{"sendStreamEvent", [&](BridgeArguments given) {
                                                                        counted.push_back(ArgumentAt(given, 0, ""s));
                                                                        return BridgeValue();
                                                                      }}});
  // Events sent over the bridge and log lines beginning with GET_ go into one list, so that the
  // check at the end covers their order among each other.
  int listener = AddLogListener([&](std::string_view text, std::string_view, LogKind, bool) {
    if (text.starts_with("GET_")) counted.emplace_back(text);
  });
  WindowUI::GameBegin();
  ASSERT_TRUE(BeginRun(play));
  EnterEmptyRoom(play);
  ASSERT_TRUE(WindowUI::ShowWindow(WindowID_GameTurnTable));
  auto* wheel = Scene::Get().FindComponent<GameTurnTableUICtrl>();
  for (bool seen : {false, true}) {
    wheel->Button_TenAd->onClick();
    ASSERT_TRUE(play.Until(60, AdFilm::Shown));
    seen ? AdFilm::Shown()->Film->onEnd() : AdFilm::Shown()->Close->onClick();
    play.Frames(300);
  }
  WindowUI::CloseWindow(WindowID_GameTurnTable);
  LocalSave::EquipOne found;
  found.EquipID = 1010201, found.Count = 1;
  BattleModuleData::Get().AddEquip(found);
  WindowUI::ShowWindow(WindowID_GameOver);
  WindowUI::ShowWindow(WindowID_Main);
  play.Frames(30);
  // The listener refers to counted, so it has to go before this local does.
  RemoveLogListener(listener);
  EXPECT_THAT(counted,
              ElementsAre("游戏内_player_bestLevel_Everytime_1_0", "游戏内_player_bestLevel_Everytime_1_1",
                          "游戏内_GameTurnAD_button_10", "GET_1010201_1_1_EMain_battle_0", "游戏外_playMain_button"));
}

TEST_F(Outside, ThePhonesAccountIsTakenOverOnceItHasAnswered) {
  // Keeps the answer instead of giving it, so that the test decides when the phone speaks and what
  // it says.
  struct : core::Answers<sdk::GameServices> {
    std::function<void(bool, const std::string&)> done;
    bool Available() const override { return true; }
    void Authenticate(std::function<void(bool, const std::string&)> answer) override { done = std::move(answer); }
    User LocalUser() const override { return {"G:12:3", "Ann"}; }
  } phone;
  std::vector<std::string> heard;
  auto hear = [&](const SdkManager::LoginData& data) {
    heard.push_back(std::to_string(data.bSuccess) + " " + data.userid + " " + data.username);
  };
  SdkManager::Login(hear);
  EXPECT_TRUE(heard.empty());
  phone.done(false, "no");
  EXPECT_EQ(LocalSave::GetUserID(), "");
  SdkManager::Login(hear);
  phone.done(true, "");
  EXPECT_EQ(LocalSave::GetUserID(), "G:12:3");
  EXPECT_EQ(LocalSave::GetLoginType(), LocalSave::LoginType::eGP);

  Device::Get().reachability = [] { return Reachability::None; };
  SdkManager::Login(hear);  // not asked at all
  EXPECT_THAT(heard, ElementsAre("0  ", "1 G:12:3 Ann", "0  "));

  // The save has an id but no valid type. The saved G123 wins over the phone's G:12:3, while the
  // name comes from the phone and the type is set anew.
  LocalSave::SetUserID(LocalSave::LoginType::eInvalid, "G123", "");
  SdkManager::GameCenter_Login(hear);
  phone.done(true, "");
  EXPECT_EQ(heard.back(), "1 G123 Ann");
  EXPECT_EQ(LocalSave::GetLoginType(), LocalSave::LoginType::eGameCenter);
}

}  // namespace
