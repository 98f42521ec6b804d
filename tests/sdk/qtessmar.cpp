// The first publisher's services on each of their platforms.
#include "sdk/qtessmar.h"

#include <gmock/gmock.h>

#include "engine/device.h"
#include "engine/engine.h"
#include "engine/numbers.h"
#include "engine/scene.h"
#include "sdk/local_publisher.h"
#include "sdk/qsdk_android.h"

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr int kOwnPlatform = 100100;

class TessmarTest : public ::testing::Test {
 protected:
  ~TessmarTest() override { sdk::inEditor = false; }
  // A class of the publisher's that writes down what it is asked.
  BridgeObject::Methods Listen(std::initializer_list<const char*> methods) {
    BridgeObject::Methods all;
    for (std::string method : methods) {
      all[method] = [this, method](BridgeArguments given) {
        asked.push_back(method);
        for (auto& one : given) {
          if (auto* text = std::get_if<std::string>(&one)) last = *text;
        }
        return BridgeValue();
      };
    }
    return all;
  }
  QTessmar& Start(int appId = 0) {
    Device::Get().reachability = [] { return Reachability::Local; };
    auto& facade = Object::Make("Services").Add<QTessmar>();
    facade.appId = appId;
    engine.Frame();
    return facade;
  }
  void Hear(std::string object, const char* method, const char* text) {
    Bridge::Send(std::move(object), method, text);
    engine.Frame();
  }
  QTessmar::CDKeyResult Codes() {
    return [this](bool ok, const std::vector<QRewardItem>& items) {
      answers.push_back(ok);
      rewards = items;
    };
  }

  Engine engine{{}};
  std::vector<std::string> asked;
  std::string last;  // the last text that was passed
  std::vector<bool> answers;
  std::vector<QRewardItem> rewards;
};

struct GiftCase {
  const char* answer;
  bool ok;
};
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
    Hear(last, OnStringResult::kMethod, gift.answer);
    expected.push_back(gift.ok);
    if (&gift == kGifts) {
      EXPECT_THAT(
          rewards,
          ElementsAre(QRewardItem{50001, 100, QRewardType::添加物品}, QRewardItem{50004, 3, QRewardType::升级物品},
                      QRewardItem{-1, 0, QRewardType::解锁关卡}, QRewardItem{7, 2}, QRewardItem{0, 0}));
    }
  }
  EXPECT_EQ(answers, expected);

  Device::Get().reachability = [] { return Reachability::None; };
  facade.GetCDKeyDataAndDealByGame("CODE", Codes());
  EXPECT_EQ(answers.size(), std::size(kGifts) + 1) << "at once without a network";
  EXPECT_FALSE(answers.back());
}

TEST_F(TessmarTest, OnItsOwnPlatformThePublisherAnswersTheGamesObject) {
  OutsideClass own(std::string(QSDK::kSdkApi), Listen({"initAPIT", "getPacksListT", "getCDKeyT", "updateUserT"}));
  QTessmar& facade = Start(kOwnPlatform);
  EXPECT_THAT(asked, ElementsAre("initAPIT", "getPacksListT"));

  for (int i = 0; i < 2; ++i) facade.GetCDKeyDataAndDealByGame("CODE", Codes());
  Hear("Services", "OnGotCDKeyData", kGifts[0].answer);
  Hear("Services", "OnGotCDKeyData", "broken");
  Hear("Services", "OnGotCDKeyData", kGifts[0].answer);
  EXPECT_THAT(answers, ElementsAre(true, false)) << "each code has its answer, and no third one pays";

  std::vector<std::string> renamed;
  for (const char* name : {"Ann", "Bob"}) {
    facade.UpdateNickName(name, "", [&, name](bool ok, const std::string&) { renamed.push_back(name + ToText(ok)); });
  }
  Hear("Services", "IsNameOK", R"({"status":1})");
  EXPECT_THAT(renamed, ElementsAre("Bob1"));
  EXPECT_TRUE(QTessmar::IsNicknameMofifed());

  for (const sdk::JavaOperation& row : QSDK::kTessRows) {
    for (const sdk::JavaArgument& argument : row.arguments) {
      auto* text = std::get_if<std::string>(&argument.always);
      if (!text || !text->starts_with("On")) continue;
      EXPECT_EQ(QSDK::HearerOf(row.operation), *text) << "nobody hears what this answers";
    }
  }
}

TEST_F(TessmarTest, SigningInAnswersEverywhere) {
  std::vector<int> status;
  auto keep = [&](int answer, const std::string&) { status.push_back(answer); };
  Start().doPlatLogin(0, keep);
  EXPECT_THAT(status, ElementsAre(1)) << "nothing to sign in to";
}

struct AccountCase {
  const char* answer;
  int status;  // -100: no account
};
constexpr AccountCase kAccounts[] = {{"1", 1}, {"0", 0}, {"01", -1}, {"-3", -3}, {"abc", 0}, {"", 0}};

TEST_F(TessmarTest, TheStartTellsWhoThePlayerIs) {
  auto methods = Listen({"initAPIT", "doInit"});
  methods["getAccount"] = [](BridgeArguments) {
    return R"({"uid":7,"nickname":"Ann","changed":"1","archive":{"time":"x"}})";
  };
  OutsideClass own(std::string(QSDK::kSdkApi), methods);
  Start(kOwnPlatform);
  for (const AccountCase& one : kAccounts) {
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
  facade.OnInit(hear);
  EXPECT_EQ(told, 1);
  facade.OnGotPackageListData(hear);
  EXPECT_EQ(told, 1);
  for (const char* data : {"broken", R"({"status":0,"param":{"a":"1"}})"}) facade.onGotPackageListData(data);
  EXPECT_EQ(told, 3) << "also when there are none";
  EXPECT_TRUE(QSDKControl::Get().serverDynamicData.empty());
  Hear("JavaCallback11", "onGotPackListData", R"({"status":1,"param":{"a":"5","channelIcon":1}})");
  EXPECT_EQ(told, 4);
  EXPECT_EQ(QBaseData::GetServerParamI("a", 1), 5);
  EXPECT_EQ(QBaseData::GetServerParamI("b", 1), 1);
  EXPECT_TRUE(QSDKControl::Get().isOpenChannelIcon);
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
  EXPECT_THAT(status, ElementsAre(0)) << "nobody to ask on a phone";

  sdk::inEditor = true;
  QTessmar& facade = Start(kOwnPlatform);
  EXPECT_EQ(QSDKControl::Platform(), QSDK::Platform::Editor);
  EXPECT_EQ(QSDKControl::getTess().Ask<std::string>("getUID"), "***");
  EXPECT_EQ(QSDKControl::getTess().Ask<int>("GetUnReadMailNum"), 1);
  facade.GetCDKeyDataAndDealByGame("CODE", Codes());
  EXPECT_THAT(answers, ElementsAre(false));

  status.clear();
  OutsideClass editor("QSDK_Account", Listen({"doGameLogin"}));
  for (const char* answer : {"", "[1]", R"({"status":1001,"msg":"blocked: 42 ","data":{"map":{"a":1},
       "servers":[{"id":"3","name":"x"},5],"last_login_server":{"id":0}}})"}) {
    AccountAPI::doGameLogin(keep);
    Hear(last, OnStringResult::kMethod, answer);
  }
  EXPECT_THAT(status, ElementsAre(-1, -2, 1001));
  ASSERT_TRUE(result);
  EXPECT_EQ(result->black_uid, "42");
  EXPECT_EQ(result->userAccountMap["a"], "1");
  ASSERT_EQ(result->servers.size(), 1u);
  EXPECT_EQ(result->servers[0].id, 3);
  EXPECT_FALSE(result->lastLoginServer);
}

}  // namespace
