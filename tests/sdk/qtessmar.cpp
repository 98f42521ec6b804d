// The first publisher's services on each of their platforms.
#include "sdk/qtessmar.h"

#include <gmock/gmock.h>

#include "engine/device.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/numbers.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "sdk/cloud_archive.h"
#include "sdk/item_store.h"
#include "sdk/local_publisher.h"
#include "sdk/pack_file.h"
#include "sdk/qsdk_android.h"
#include "sdk/zyqsdk_link.h"
#include "tests/sdk/listener.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Drives the QTessmar facade on its own platform, elsewhere and in the editor. Requests leave
// through the Java classes, where a Listener notes them, and answers return as messages to a named
// object and are handled in the next frame. On its own platform the answers go to the "Services"
// object, while other calls make a receiver whose name the Listener keeps in last. Start has to
// come before such messages, because it creates the object that hears them.
constexpr int kOwnPlatform = 100100;

class TessmarTest : public ::testing::Test, protected Listener {
 protected:
  // Puts the global flag back even when an ASSERT has ended the test.
  ~TessmarTest() override { sdk::inEditor = false; }
  // Sets the network before the frame in which the facade starts. With appId 0 it does not run on
  // the publisher's own platform.
  QTessmar& Start(int appId = 0) {
    Device::Get().reachability = [] { return Reachability::Local; };
    auto& facade = Object::Make("Services").Add<QTessmar>();
    facade.appId = appId;
    engine.Frame();
    return facade;
  }
  // Sends a message as the phone would and runs the frame that delivers it.
  void Hear(std::string object, const char* method, const char* text) {
    Bridge::Send(std::move(object), method, text);
    engine.Frame();
  }
  // Adds to the list of results but replaces the rewards, so these belong to the latest answer.
  QTessmar::CDKeyResult Codes() {
    return [this](bool ok, const std::vector<QRewardItem>& items) {
      answers.push_back(ok);
      rewards = items;
    };
  }

  Engine engine{{PACKED_CONTENT, {}}};
  std::vector<bool> answers;
  std::vector<QRewardItem> rewards;
};

struct GiftCase {
  const char* answer;
  bool ok;
};
// The order matters: other tests take the first row as a good answer and the third as a refused
// one. Success needs a status of 1, as number or text, and an array as data, which may be empty.
constexpr GiftCase kGifts[] = {
    {R"({"status":1,"data":["1_50001_100","2_50004_3","3_-1_0","4_7_2","a_b_c",null,5]})", true},
    {R"({"status":"1","data":[]})", true},
    {R"({"status":0,"data":["1_1_1"]})", false},
    {R"({"status":1})", false},
    {R"({"status":1,"data":{"a":1}})", false},
    {R"({"status":"x","data":["1_1_1"]})", false},
    {"[]", false},
    {"{", false},
    {"", false},
};

TEST_F(TessmarTest, AGiftCodeIsAnsweredWhateverThePublisherSends) {
  OutsideClass account(LocalPublisher::kClass, Listen({"getCDKeyWithCallback"}));
  QTessmar& facade = Start();
  std::vector<bool> expected;
  for (const GiftCase& gift : kGifts) {
    facade.GetCDKeyDataAndDealByGame("CODE", Codes());
    // The latest text passed to the Java side is the name of the receiver for this code.
    Hear(last, OnStringResult::kMethod, gift.answer);
    expected.push_back(gift.ok);
    // An entry reads kind_id_count: "1_50001_100" adds 100 of item 50001. The unknown kind 4 keeps
    // its id and count with the default type, "a_b_c" gives zeros, and the null and the 5 are left
    // out.
    if (&gift == kGifts) {
      EXPECT_THAT(
          rewards,
          ElementsAre(QRewardItem{50001, 100, QRewardType::AddItem}, QRewardItem{50004, 3, QRewardType::UpgradeItem},
                      QRewardItem{-1, 0, QRewardType::OpenLevels}, QRewardItem{7, 2}, QRewardItem{0, 0}));
    }
  }
  EXPECT_EQ(answers, expected);

  // This request gets no answer. The next one has a receiver of its own, so the message to it must
  // not wake this hearer.
  facade.GetCDKeyDataAndDealByGame("CODE", [](bool, const auto&) { FAIL() << "this answer never came"; });
  facade.GetCDKeyDataAndDealByGame("CODE", Codes());
  answers.clear();
  Hear(last, OnStringResult::kMethod, kGifts[0].answer);
  EXPECT_THAT(answers, ElementsAre(true));

  Device::Get().reachability = [] { return Reachability::None; };
  facade.GetCDKeyDataAndDealByGame("CODE", Codes());
  // No frame is run here, so the refusal comes inside the call.
  EXPECT_THAT(answers, ElementsAre(true, false)) << "at once without a network";
}

TEST_F(TessmarTest, OnItsOwnPlatformThePublisherAnswersTheGamesObject) {
  OutsideClass own(std::string(QSDK::kSdkApi), Listen({"initAPIT", "getPacksListT", "getCDKeyT", "updateUserT"}));
  QTessmar& facade = Start(kOwnPlatform);
  // The line ends in a space because initAPIT also gets an empty text.
  EXPECT_THAT(asked, ElementsAre("initAPIT 100100 ", "getPacksListT onGotPackageListData"));

  // Two codes wait under one fixed name, so each message uses up one of them. The broken message
  // counts as an answer too, and the third message finds nobody waiting and pays nothing.
  for (int i = 0; i < 2; ++i) facade.GetCDKeyDataAndDealByGame("CODE", Codes());
  Hear("Services", "OnGotCDKeyData", kGifts[0].answer);
  Hear("Services", "OnGotCDKeyData", "broken");
  Hear("Services", "OnGotCDKeyData", kGifts[0].answer);
  EXPECT_THAT(answers, ElementsAre(true, false)) << "each code has its answer, and no third one pays";

  std::vector<std::string> renamed;
  // Both renames wait for the same message, and only the later one is answered.
  for (const char* name : {"Ann", "Bob"}) {
    facade.UpdateNickName(name, "", [&, name](bool ok, const std::string&) { renamed.push_back(name + ToText(ok)); });
  }
  Hear("Services", "IsNameOK", R"({"status":1})");
  EXPECT_THAT(renamed, ElementsAre("Bob1"));
  EXPECT_TRUE(QTessmar::IsNicknameMofifed());

  // Goes through the whole table, so a new row is checked as well. A fixed text that begins with
  // "On" is the method the publisher will answer to, and HearerOf has to give the same name for
  // that operation.
  for (const sdk::JavaOperation& row : QSDK::kTessRows) {
    for (const sdk::JavaArgument& argument : row.arguments) {
      auto* text = std::get_if<std::string>(&argument.always);
      if (!text || !text->starts_with("On")) continue;
      EXPECT_EQ(QSDK::HearerOf(row.operation), *text) << "nobody hears what this answers";
    }
  }
}

// Notes what the facade tells the game. The facade takes ownership of this object, so the notes go
// to a list that belongs to the test.
struct ToldGame : QSDKInf {
  std::vector<std::string>& told;
  explicit ToldGame(std::vector<std::string>& told) : told(told) {}
  void Note(std::string what, int a, int b) { told.push_back(what + " " + ToText(a) + " " + ToText(b)); }
  void ShowAlertTip(std::string_view tip) override { told.emplace_back(tip); }
  std::string getPackageData() override { return "data"; }
  // Notes the change and then returns true through the comma operator, so the change counts as
  // accepted.
  bool ChangeItemCount(int id, int count, bool) override { return Note("item", id, count), true; }
  void UpgradeItem(int id, int count, bool) override { Note("better", id, count); }
  int GetGameLevel(bool) override { return 3; }
  // The type is noted as its number, which separates the three ways of opening levels in the table
  // below.
  void OpenLevel(int count, QOpenLevelType type) override { Note("levels", count, int(type)); }
  // Comes after the tip and marks the end of one delivery.
  void OnGotServerItemReward(std::string_view) override { told.emplace_back("all"); }
};

struct GiftFromAfar {
  const char* entry;
  std::vector<std::string> told;
};

TEST_F(TessmarTest, WhatThePublisherGivesByItselfIsTold) {
  // Each gift lists the game's calls and then the tip. Kind 3 depends on the current level 3:
  // "3_1_5" opens up to level 5 and so reports 5 - 3 = 2 new levels, "3_1_3" opens nothing,
  // "3_0_4" opens 4 more and "3_-1_0" opens them all. Item 99 is passed on but leaves the tip
  // empty, and the unknown kind 4 does nothing.
  const GiftFromAfar kGiven[] = {
      {"1_2_5", {"item 2 5", "恭喜你获得Goldx5\n"}},
      {"1_99_5", {"item 99 5", ""}},
      {"2_2_1", {"better 2 1", "恭喜你升级Gold x 1级\n"}},
      {"3_1_5", {"levels 5 0", "恭喜你解锁了2关卡\n"}},
      {"3_1_3", {""}},
      {"3_0_4", {"levels 4 1", "恭喜你解锁了4关卡\n"}},
      {"3_-1_0", {"levels -1 2", "恭喜你解锁所有关卡\n"}},
      {"4_7_2", {""}},
  };
  std::vector<std::string> told;
  QTessmar& facade = Start();
  facade.RegisterSDKInf(std::make_unique<ToldGame>(told));
  for (const GiftFromAfar& gift : kGiven) {
    told.clear();
    Hear(ZYQSDK::SDKCallbackInf::kName, "giveUserReward",
         (R"({"status":1,"data":[")" + std::string(gift.entry) + "\"]}").c_str());
    std::vector<std::string> expected = gift.told;
    expected.push_back("all");
    EXPECT_EQ(told, expected) << gift.entry;
  }
  // The first gift also raised the publisher's own count of item 2, and the upgrade in "2_2_1" did
  // not change it.
  EXPECT_EQ(QItemManager::Instance().GetItem(2)->Count(), 5);
  told.clear();
  // Takes 3 of the 5, which leaves 2. The same request is then refused because 2 are too few, and
  // the other texts name no known item or cannot be read.
  facade.reduceUserItems("2_3");
  for (const char* refused : {"2_3", "-2_3", "99_1", "", "x"}) facade.reduceUserItems(refused);
  EXPECT_THAT(told, ElementsAre("消耗Gold x 3"));
  told.clear();
  for (const char* refused : {"", R"({"status":0})", "{}", "[", R"({"status":1,"data":5})"})
    facade.giveUserReward(refused);
  // Five bad answers bring three tips, so some of them are passed over without a word.
  EXPECT_EQ(told, std::vector<std::string>(3, "无效的操作！"));
}

// Unlike GetCDKeyDataAndDealByGame, which hands the rewards to the caller, this call gives them to
// the game itself. The refused code therefore leaves no trace in told.
TEST_F(TessmarTest, ThePublishersOwnGiftCodesFillItsItems) {
  OutsideClass account(LocalPublisher::kClass, Listen({"getCDKeyWithCallback"}));
  QTessmar& facade = Start();
  std::vector<std::string> told;
  facade.RegisterSDKInf(std::make_unique<ToldGame>(told));
  for (const GiftCase& gift : {GiftCase{R"({"status":1,"data":["1_2_5"]})", true}, kGifts[2]}) {
    facade.GetCDKeyData("CODE", [&](bool ok, const std::string&) { answers.push_back(ok); });
    Hear(last, OnStringResult::kMethod, gift.answer);
  }
  EXPECT_THAT(answers, ElementsAre(true, false));
  EXPECT_THAT(told, ElementsAre("item 2 5", "恭喜你获得Goldx5\n", "all"));
}

TEST_F(TessmarTest, WhatThePublisherTellsByItselfReachesWhoeverListens) {
  QTessmar& facade = Start();
  std::vector<std::string> told;
  facade.OnAccountChangedListener.Add([&](const QTessmar::Account& old, const QTessmar::Account& now) {
    told.push_back((old ? old->uid : "none") + " " + (now ? now->uid : "none"));
  });
  facade.OnChannelLoginListener.Add([&](bool signedIn) { told.push_back(signedIn ? "in" : "out"); });
  facade.OnSDKDialogShowEvent2.Add([&](bool, int open) { told.push_back(ToText(open)); });
  // The 5 is no account, so the new side is empty while the old one keeps its uid.
  Hear("Services", "OnUIDChanged", R"({"old":{"uid":"1"},"new":5})");
  // A status that cannot be read counts as signed out.
  Hear("Services", "LeShiLoginStatus", "broken");
  Hear("Services", "LoginQHSuccess", "");
  // The repeated "0" is passed on again; equal states are not merged.
  for (const char* shown : {"1", "0", "0"}) Hear("Services", "SDKDialogShow", shown);
  // Comes before anybody listens. The value is kept, and the hearer in the next line gets it as it
  // subscribes.
  Hear("Services", "OnGuestPlayTimeLimit", "30");
  facade.OnGuestPlayTimeLimitEvent([&](const std::string& left) { told.push_back(left); });
  EXPECT_THAT(told, ElementsAre("1 none", "out", "in", "1", "0", "0", "30"));
}

// Uploads the settings, builds an archive from what was uploaded and downloads it again. Three bad
// answers must leave the settings as they were before the good one replaces them.
TEST_F(TessmarTest, AnArchiveTakesThePlaceOfTheSettingsOrChangesNothing) {
  std::string folder = Files::Get().Path("there/"), archive = folder + "archive", pack = folder + "pack", answer;
  auto methods = Listen({"initAPIT", "uploadGameArchiveFileT", "downloadGameArchiveFileT", "notifyGameArchiveFileT"});
  methods["getGameArchivePath"] = [](BridgeArguments) { return "somewhere"; };
  OutsideClass own(std::string(QSDK::kSdkApi), methods);
  // The file functions return something that is true on failure, hence the negations here and
  // below.
  ASSERT_FALSE(MakeFolders(folder));
  Start(kOwnPlatform);
  std::vector<std::string> heard;

  Settings::Get().SetInt("kept", 1);
  Settings::Get().SetText("server_salt", "before");
  // Runs frames until the Java side was asked the given question or an answer arrived, since a
  // failed download ends without that question. It gives up after 2000 rounds.
  auto waitFor = [&](const char* question) {
    for (int i = 0; i < 2000 && answer.empty() && (asked.empty() || !asked.back().starts_with(question)); ++i) {
      engine.Frame();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  };
  CloudArchive::Upload(3, [&](const std::string& text) { heard.push_back(text); });
  waitFor("uploadGameArchiveFileT");
  Hear("Services", "OnUploadGameArchiveFileResult", "stored");
  EXPECT_THAT(heard, ElementsAre("stored"));

  // What is stored there is a pack of the settings and one more file.
  std::string settings = folder + "settings.xml", more = folder + "hero.bin", taken = folder + "taken";
  // The upload leaves its compressed settings in this file, and the test unpacks them to see what
  // was sent.
  ASSERT_TRUE(CompressFileUtil::DecompressFileLZMA(Files::Get().Path("cloud_archive/playerprefs_back"), settings));
  std::string stored;
  EXPECT_FALSE(ReadFile(settings, stored));
  EXPECT_EQ(stored.find("server_"), std::string::npos) << "who knows it can speak for the game";
  // Adds a server setting to the archive by hand, to show that restoring does not take it over. It
  // goes before the closing tag so that the document stays whole.
  stored.insert(stored.rfind("</settings>"), R"(<entry name="server_host" type="string" value="theirs"/>)");
  ASSERT_FALSE(WriteFile(settings, stored));
  ASSERT_FALSE(WriteFile(more, "hero"));
  // The settings and the extra file are zipped first and then compressed with LZMA, the form the
  // download expects.
  ASSERT_TRUE(QUtil::zipFile(settings, {more}, pack) && CompressFileUtil::CompressFileLZMA(pack, archive));
  // From here on the local settings differ from the archive: "kept" must go back to 1, "new" must
  // vanish, and the salt must stay "now".
  Settings::Get().SetInt("kept", 2);
  Settings::Get().SetInt("new", 1);
  Settings::Get().SetText("server_salt", "now");

  auto download = [&](const std::string& text) {
    // An old answer would end waitFor at once.
    answer.clear();
    CloudArchive::Download("k", taken, [&](bool ok, const std::string& said) { answer = (ok ? "ok " : "no ") + said; });
    Hear("Services", "OnDownloadGameArchiveFileResult", text.c_str());
    waitFor("notifyGameArchiveFileT");
  };
  download("broken");
  EXPECT_EQ(answer, R"(no {"sdk_code":-105})");
  // An answer that is JSON but has no path is handed on with the code added to its own fields. A
  // broken one carries the code alone.
  download(R"({"key":"k"})");
  EXPECT_EQ(answer, R"(no {"key":"k","sdk_code":-100})");
  // The path leads to a plain file and not to an archive, so unpacking fails.
  download(R"({"key":"k","path":")" + more + "\"}");
  EXPECT_TRUE(answer.ends_with(R"("sdk_code":-102})")) << answer;
  EXPECT_EQ(Settings::Get().GetInt("kept"), 2);
  // The unpacked archive is first reported to the publisher, and the game gets its answer only
  // after the reply "1".
  download(R"({"key":"k","path":")" + archive + "\"}");
  EXPECT_EQ(answer, "") << "the publisher is told first";
  Hear("Services", "OnNotifyArchiveToServerResult", "1");
  EXPECT_TRUE(answer.starts_with("ok ")) << answer;
  EXPECT_EQ(Settings::Get().GetInt("kept"), 1);
  EXPECT_FALSE(Settings::Get().Has("new"));
  EXPECT_EQ(Settings::Get().GetText("server_salt"), "now");
  EXPECT_FALSE(Settings::Get().Has("server_host"));
  std::string bytes;
  EXPECT_FALSE(ReadFile(taken, bytes));
  // The second file of the pack ends up at the path given to Download.
  EXPECT_EQ(bytes, "hero");

  // This upload is still waiting when the engine is destroyed, and its hearer must not be called
  // on the way out.
  CloudArchive::Upload(3, [](const std::string&) { FAIL() << "the game has ended meanwhile"; });
  engine.Frame();
}

TEST_F(TessmarTest, PagesAreToldHowWellTheGameGoes) {
  auto methods = Listen({"initAPIT", "setPlayerScore", "setPlayerLevel", "setPlayerDropCount", "setPlayerData",
                         "showWebPage", "getMailPage", "delMailT"});
  // Replaces the noting method, so this call returns true and leaves no line in the list.
  methods["getActivityPage"] = [](BridgeArguments) { return true; };
  OutsideClass own(std::string(QSDK::kSdkApi), methods);
  QTessmar& facade = Start(kOwnPlatform);
  std::vector<std::string> told;
  facade.RegisterSDKInf(std::make_unique<ToldGame>(told));
  asked.clear();
  EXPECT_TRUE(facade.ShowActivityPage(true));
  facade.ShowMailDialog();
  facade.OpenWebPage("rank");
  // Score, level and drop count are sent again before each page. OpenWebPage also sends them as
  // one JSON text that names the link.
  EXPECT_THAT(asked,
              ElementsAre("setPlayerScore 0", "setPlayerLevel 3", "setPlayerDropCount data",                 //
                          "setPlayerScore 0", "setPlayerLevel 3", "setPlayerDropCount data", "getMailPage",  //
                          "setPlayerScore 0", "setPlayerLevel 3", "setPlayerDropCount data",
                          R"(setPlayerData {"distance":0,"score":0,"dropCount":"data","level":3,"linkType":"rank"})",
                          "showWebPage rank"));
  facade.delMail({"3", "4"}, [&](const std::string& text) { told.push_back(text); });
  // The ids are joined with a bar into one text, followed by the method that hears the result.
  EXPECT_EQ(asked.back(), "delMailT 3|4 OnDelMailResultCallback");
  Hear("Services", "OnDelMailResultCallback", "gone");
  EXPECT_THAT(told, ElementsAre("gone"));
}

TEST_F(TessmarTest, SigningInAnswersEverywhere) {
  std::vector<int> status;
  auto keep = [&](int answer, const std::string&) { status.push_back(answer); };
  // Answered with 1 inside the call, as no frame follows.
  Start().doPlatLogin(0, keep);
  EXPECT_THAT(status, ElementsAre(1)) << "nothing to sign in to";
}

struct AccountCase {
  const char* answer;
  int status;  // -100: no account
};
// Only the exact text "1" brings a signed-in player. "01" becomes -1 although its number is 1,
// "-3" keeps its number, and texts without a number give 0.
constexpr AccountCase kAccounts[] = {{"1", 1}, {"0", 0}, {"01", -1}, {"-3", -3}, {"abc", 0}, {"", 0}};

TEST_F(TessmarTest, TheStartTellsWhoThePlayerIs) {
  auto methods = Listen({"initAPIT", "doInit"});
  // Supplies the account's details, which are filled in only for status 1. The uid 7 becomes a
  // text, the changed "1" a flag, and the archive is kept as JSON text.
  methods["getAccount"] = [](BridgeArguments) {
    return R"({"uid":7,"nickname":"Ann","changed":"1","archive":{"time":"x"}})";
  };
  OutsideClass own(std::string(QSDK::kSdkApi), methods);
  Start(kOwnPlatform);
  for (const AccountCase& one : kAccounts) {
    // Stays -100 if the hearer is not called or if its ASSERT fails, since that leaves only the
    // lambda. The check after the message catches both.
    int status = -100;
    QSDKControl::getTess().doInit(0, [&](const std::optional<SDKAccount>& account) {
      ASSERT_TRUE(account);
      status = account->loginStatus;
      EXPECT_EQ(account->uid, status == 1 ? "7" : "");
      EXPECT_EQ(account->isUIDChanged, status == 1);
      EXPECT_EQ(account->archiveJson, status == 1 ? R"({"time":"x"})" : "");
    });
    Hear(last, OnStringResult::kMethod, one.answer);
    EXPECT_EQ(status, one.status) << one.answer;
  }
}

TEST_F(TessmarTest, SettingsFromAfarReachWhoeverAsksLater) {
  QTessmar& facade = Start();
  int told = 0;
  auto hear = [&] { ++told; };
  // The start is already over, so the hearer is called at once.
  facade.OnInit(hear);
  EXPECT_EQ(told, 1);
  // No list has come yet, so this hearer waits. It is called for each list that follows, even a
  // failed one, which takes told from 1 to 3 and then to 4.
  facade.OnGotPackageListData(hear);
  EXPECT_EQ(told, 1);
  for (const char* data : {"broken", R"({"status":0,"param":{"a":"1"}})"}) facade.onGotPackageListData(data);
  EXPECT_EQ(told, 3) << "also when there are none";
  EXPECT_TRUE(QSDKControl::Instance().serverDynamicData.empty());
  // The settings are also heard under this second object name. The text "5" is read as a number,
  // and channelIcon switches the flag on.
  Hear("JavaCallback11", "onGotPackListData", R"({"status":1,"param":{"a":"5","channelIcon":1}})");
  EXPECT_EQ(told, 4);
  EXPECT_EQ(QBaseData::GetServerParamI("a", 1), 5);
  // A name that the publisher did not send gives the caller's default.
  EXPECT_EQ(QBaseData::GetServerParamI("b", 1), 1);
  EXPECT_TRUE(QSDKControl::Instance().isOpenChannelIcon);
}

TEST_F(TessmarTest, TheMakersEditorHasAnswersOfItsOwn) {
  using namespace QSDK::Account;
  std::vector<int> status;
  std::optional<GamePlatLoginResult> result;
  auto keep = [&](int answer, const std::string&, const std::optional<GamePlatLoginResult>& read) {
    status.push_back(answer);
    result = read;
  };
  AccountAPI::doGameLogin(keep);
  // Outside the editor the answer 0 comes inside the call.
  EXPECT_THAT(status, ElementsAre(0)) << "nobody to ask on a phone";

  // Set before Start, so that the facade already starts as in the editor.
  sdk::inEditor = true;
  QTessmar& facade = Start(kOwnPlatform);
  EXPECT_EQ(QSDKControl::Platform(), QSDK::Platform::Editor);
  EXPECT_EQ(QSDKControl::getTess().Ask<std::string>("getUID"), "***");
  EXPECT_EQ(QSDKControl::getTess().Ask<int>("GetUnReadMailNum"), 1);
  // The editor refuses gift codes at once, without a message.
  facade.GetCDKeyDataAndDealByGame("CODE", Codes());
  EXPECT_THAT(answers, ElementsAre(false));

  status.clear();
  OutsideClass editor("QSDK_Account", Listen({"doGameLogin"}));
  // An empty answer gives -1, one that is no object gives -2, and otherwise its own status is
  // passed on.
  for (const char* answer : {"", "[1]", R"({"status":1001,"msg":"blocked: 42 ","data":{"map":{"a":1},
       "servers":[{"id":"3","name":"x"},5],"last_login_server":{"id":0}}})"}) {
    AccountAPI::doGameLogin(keep);
    Hear(last, OnStringResult::kMethod, answer);
  }
  EXPECT_THAT(status, ElementsAre(-1, -2, 1001));
  ASSERT_TRUE(result);
  // The uid is taken from the message text behind the colon, without the spaces around it.
  EXPECT_EQ(result->black_uid, "42");
  EXPECT_EQ(result->userAccountMap["a"], "1");
  // The 5 is no server and is left out, and the text id "3" is read as a number.
  ASSERT_EQ(result->servers.size(), 1u);
  EXPECT_EQ(result->servers[0].id, 3);
  // A last server with id 0 counts as none.
  EXPECT_FALSE(result->lastLoginServer);
}

}  // namespace
