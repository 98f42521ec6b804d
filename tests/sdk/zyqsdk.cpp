// The second publisher's services, with a phone's side that writes down what it is asked.
#include <gmock/gmock.h>

#include "core/text.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "sdk/game_events.h"
#include "sdk/local_publisher.h"
#include "sdk/receiver.h"
#include "sdk/scramble.h"
#include "sdk/sdk_manager.h"
#include "sdk/zyqsdk_link.h"
#include "tests/sdk/listener.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// It writes into the fixture's vector through a reference, because ZYQSDK::Init takes ownership of
// the callback and a test could no longer read a vector kept inside it.
struct Told : ZYQSDK::SDKCallback {
  std::vector<std::string>& told;
  explicit Told(std::vector<std::string>& told) : told(told) {}
  void OnMailCountChanged(int count) override { told.push_back("mails " + std::to_string(count)); }
  void OnGotServerData(const std::string&, const ZYQSDK::Rewards& items) override {
    for (auto& item : items)
      told.push_back(Vyx::Util::Utils::GetString(item.itemId, " x ", item.count, " as ", item.type));
  }
  // The two levels differ so that a mix-up shows: the 7 comes back below in setDeathRoadName, the
  // 12 in setConsumeMaxLevel.
  int GetGameLevel(bool isMax) override { return isMax ? 12 : 7; }
  void ShowTips(const std::string& tip) override { told.push_back(tip); }
};

class ZyqTest : public ::testing::Test, protected Listener {
 protected:
  void Start() { ZYQSDK::Init(std::make_unique<Told>(told)); }
  // The frame after the send lets the engine deliver the message, so a test can check the result
  // as soon as this returns.
  void Hear(const char* object, const char* method, const char* text) {
    Bridge::Send(object, method, text);
    engine.Frame();
  }

  Engine engine{{PACKED_CONTENT, {}}};
  std::vector<std::string> told;
};

TEST_F(ZyqTest, EachLogIsSentFieldByField) {
  // Listen makes a fake of each named method that appends its name and arguments to asked, which
  // is how the order of the calls can be checked as well.
  OutsideClass log("com.solvane.gp.sdks.account.log.LogAPI",
                   Listen({"initLogT", "sendLog", "setDeathScore", "setDeathRoadName", "setDeathResult",
                           "setConsumeHeroId", "setConsumeMaxLevel", "setPageType", "setPageTo"}));
  ZYQSDK::SendStartGameLog();
  EXPECT_TRUE(asked.empty()) << "not started yet";
  Start();
  ZYQSDK::SendStartGameLog();
  EXPECT_THAT(asked,
              ElementsAre("initLogT 1", "setDeathScore -1", "setDeathRoadName 7", "setDeathResult -100", "sendLog 1"));
  asked.clear();
  // The score is cut off, not rounded: 1234.9 arrives as 1234.
  ZYQSDK::SendGameOverLog(false, 0, 0, 1234.9f, 60, 5);
  EXPECT_THAT(asked,
              ElementsAre("initLogT 1", "setDeathScore 1234", "setDeathRoadName 7", "setDeathResult 0", "sendLog 1"));
  asked.clear();
  ZYQSDK::SendConsumeLog(false, 20, 2, 7, 0);
  EXPECT_THAT(asked, ElementsAre("initLogT 2", "setConsumeHeroId 4_7", "setConsumeMaxLevel 12", "sendLog 2"));
  asked.clear();
  ZYQSDK::SendPageLog(false, "a", "b", "1");
  EXPECT_THAT(asked, ElementsAre("initLogT 8", "setPageType 2", "setPageTo b", "sendLog 8"));
}

TEST_F(ZyqTest, WhatThePublisherSendsReachesTheGameWhateverItIs) {
  Start();
  ZYQSDK::Init();  // the first callback stays
  const char* phone = ZYQSDK::SDKCallbackInf::kName;
  Hear(phone, "onMailCountChanged", "3");
  // An entry is split at its underscores into a kind, an id and a count, and the kind is mapped to
  // the game's type: 1_5002_3 becomes 5002 x 3 as 0. Kind 3 depends on the id: -1 gives type 4,
  // but 7 gives type 0. The unknown kind 9 ends as 6. The last three entries are malformed and
  // leave just one line between them, 0 x 0 as 6.
  Hear(phone, "onGotCDKey", R"({"status":1,"data":["1_5002_3","3_-1_0","3_7_0","9_1_1","_","broken",7]})");
  EXPECT_THAT(told, ElementsAre("mails 3", "5002 x 3 as 0", "-1 x 0 as 4", "7 x 0 as 0", "1 x 1 as 6", "0 x 0 as 6"));
  told.clear();
  // Twelve messages go out and six tips must come back, so a refusal may not be shown for both
  // methods each time.
  for (const char* refused : {"", "[]", "{", R"({"status":0,"data":["1_1_1"]})", R"({"status":1})", R"({"data":[]})"}) {
    Hear(phone, "onGotCDKey", refused);
    Hear(phone, "giveUserReward", refused);
  }
  EXPECT_EQ(told, std::vector<std::string>(6, "Invalid Code"));
  told.clear();
  Hear(ZYQSDK::SDKLinkUI::kName, "reduceUserItems", "5002_30");
  // Without a count nothing is taken, so just the first of the two messages leaves a line.
  Hear(ZYQSDK::SDKLinkUI::kName, "reduceUserItems", "5002");
  EXPECT_THAT(told, ElementsAre("5002 x 30 as 5"));
}

TEST_F(ZyqTest, SettingsFromAfar) {
  int listeners = 0;
  ZYQSDK::OnGotPackageListDataEvent().Add([&](const std::string&) { ++listeners; });
  // The values are a number, a zero, an object, a word, an empty text and a number in quotes, so
  // that each getter meets a type that isn't its own.
  Hear(ZYQSDK::SDKLinkUI::kName, "onGotPackListData",
       R"({"param":{"n":3,"off":0,"o":{"a":1},"t":"x","e":"","f":"1.5"}})");
  EXPECT_EQ(listeners, 1);
  EXPECT_EQ(ZYQSDK::GetServerParamI("n", 9), 3);
  EXPECT_EQ(ZYQSDK::GetServerParamI("t", 9), 9);
  // The default is the opposite of what is expected here and in the next check, so falling back to
  // it would fail. The word in t is no truth value, and there the default does count.
  EXPECT_TRUE(ZYQSDK::GetServerParamB("n", false));
  EXPECT_FALSE(ZYQSDK::GetServerParamB("off", true));
  EXPECT_TRUE(ZYQSDK::GetServerParamB("t", true));
  EXPECT_EQ(ZYQSDK::GetServerParamF("f", 0), 1.5f);
  EXPECT_EQ(ZYQSDK::GetServerParamS("o", ""), R"({"a":1})");
  // An empty text that was sent is an answer, and the default is for names that are missing.
  EXPECT_EQ(ZYQSDK::GetServerParamS("e", "x"), "");
  EXPECT_EQ(ZYQSDK::GetServerParamS("missing", "x"), "x");

  Start();
  // Both getters answer 5, so the check holds whichever of them is asked. The list still has 3 and
  // the default is 9, so a 5 can only come from the account.
  OutsideClass account(LocalPublisher::kClass, {{"getRemoteStringParam", [](BridgeArguments) { return "5"; }},
                                                {"getRemoteLongParam", [](BridgeArguments) { return int64_t(5); }}});
  EXPECT_EQ(ZYQSDK::GetServerParamI("n", 9), 5) << "the account's own come first";
}

TEST_F(ZyqTest, ARefusedPermissionIsToldToWhoeverAsksLater) {
  int told = 0;
  auto listener = [&] { ++told; };
  Start();
  // The refusal comes before anybody listens. It has to be remembered, told at once to the
  // listener that is added next, and told again when another one arrives.
  Hear(ZYQSDK::SDKLinkUI::kName, "RefuseStoragePermission", "");
  ZYQSDK::OnRefuseStoragePermission(listener);
  EXPECT_EQ(told, 1);
  Hear(ZYQSDK::SDKLinkUI::kName, "RefuseStoragePermission", "");
  EXPECT_EQ(told, 2);
}

TEST_F(ZyqTest, AccountsAnswerAndNamesAreRefusedByTheirStatus) {
  OutsideClass account(LocalPublisher::kClass, {{"getChannelId", [](BridgeArguments) { return "77"; }},
                                                {"updateUserInfo", [](BridgeArguments arguments) {
                                                   EXPECT_EQ(ArgumentAt<std::string>(arguments, 1), "Ann");
                                                   return BridgeValue();
                                                 }}});
  EXPECT_EQ(ZYQSDK::User().Ask<std::string>("getChannelId"), "9999999") << "not started yet";
  Start();
  EXPECT_EQ(ZYQSDK::User().Ask<std::string>("getChannelId"), "77");
  std::vector<bool> renamed;
  // No text at all and status 1 count as success. Status 0, an object without a status and
  // something that is no object count as refusal.
  for (const char* answer : {"", R"({"status":1})", R"({"status":0})", "{}", "[]"}) {
    ZYQSDK::updateUserInfo("Ann", "", [&](bool ok, const std::string&) { renamed.push_back(ok); });
    Hear(OnStringResult::kShared, OnStringResult::kMethod, answer);
  }
  EXPECT_THAT(renamed, ElementsAre(true, true, false, false, false));
}

TEST_F(ZyqTest, InTheMakersEditorEverythingSucceedsAtOnce) {
  Start();
  // The flag is global and would change the tests that run after this one, so it is put back below
  // before the check.
  sdk::inEditor = true;
  EXPECT_EQ(ZYQSDK::User().Ask<std::string>("getNickName"), "pc");
  ZYQSDK::getCDKey("X", [&](const std::string& answer, const ZYQSDK::Rewards&) { told.push_back("code" + answer); });
  ZYQSDK::ShowAdAndVideo(3, [&](bool success, PushType type, AdPlayResultCode code, int) {
    if (success) told.push_back(std::string(NameOf(type)) + std::string(NameOf(code)));
  });
  sdk::inEditor = false;
  EXPECT_THAT(told, ElementsAre("code", "AD成功"));
}

TEST_F(ZyqTest, ReadyMadeEventsAreToldOnceOrByLevel) {
  Start();
  OutsideClass counts("com.solvane.gp.sdks.analysis.Analystics", Listen({"sendStreamEvent", "sendStreamEventJson"}));
  OutsideClass account(LocalPublisher::kClass, Listen({"sendFBEvent"}));
  GameEvents::sendEnterMainPage();
  GameEvents::sendEnterMainPage();
  // Empty arguments are written too, which is where the double and trailing spaces come from. The
  // second call adds nothing.
  EXPECT_THAT(asked, ElementsAre("sendStreamEvent FirstLoginScreen  0", "sendFBEvent FirstLoginScreen "));
  asked.clear();
  // The level goes into an argument of the stream event, as lv_4, but into the name of the other
  // one, as zLevelSuccess_4.
  GameEvents::sendGameResult(4, true);
  EXPECT_THAT(asked, ElementsAre(R"(sendFBEvent fb_mobile_level_achieved {"fb_level":"4"})",
                                 "sendStreamEvent zLevelSuccess lv_4 0", "sendFBEvent zLevelSuccess_4 "));
  asked.clear();
  GameEvents::sendLevelUp("Ann", 5);
  EXPECT_THAT(asked, ElementsAre(R"(sendStreamEventJson level_up {"character":"Ann","level":5} 0)"));
}

TEST(Scramble, ComesBackAsItWas) {
  for (std::string text : {"", "0", "A", "-1234567", "abc", "abcd", "\xff\x00\x80 漢字"}) {
    std::string stored = sdk::Encode(text);
    // Three bytes become four letters, and a remainder is rounded up: 1 byte takes 2 letters, 3
    // take 4, and 4 take 6.
    EXPECT_EQ(stored.size(), (text.size() * 4 + 2) / 3);
    EXPECT_TRUE(std::ranges::all_of(stored, [](char letter) { return letter > ' ' && letter < 127; }));
    EXPECT_EQ(sdk::Decode(stored), text);
  }
}

TEST_F(ZyqTest, EventsThatLeaveALine) {
  std::vector<std::string> lines;
  int listener = AddLogListener([&](std::string_view text, std::string_view, LogKind kind, bool) {
    if (kind == LogKind::Error) lines.emplace_back(text);
  });
  SdkManager::send_event("app_start");
  SdkManager::send_event_equipment("GET", 7, 1, 1, EquipSource::EMain_battle, 0);
  SdkManager::send_event_equip_combine("click", 0, {}, {});
  // The listener refers to the local lines, so it has to go before they do.
  RemoveLogListener(listener);
  EXPECT_THAT(lines, ElementsAre("GET_7_1_1_EMain_battle_0", "click_0__"));
}

}  // namespace
