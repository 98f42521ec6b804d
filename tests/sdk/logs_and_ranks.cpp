// What the first publisher is told of runs, purchases and results, on each of its platforms.
#include <gmock/gmock.h>

#include "core/text.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/engine.h"
#include "engine/scene.h"
#include "sdk/game_log.h"
#include "sdk/item_store.h"
#include "sdk/qsdk_android.h"
#include "sdk/qtessmar.h"
#include "sdk/rank.h"
#include "tests/sdk/listener.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Follows play logs, spent diamonds and ranks from the game's calls down to the Java methods they
// end in. The Java side is a Listener that notes each call as a line of text, so a test compares
// the lines and their order. Start sets up a reachable network and a registered game and then
// empties the list, which leaves only what the test itself causes. The rank test also goes the
// other way and feeds the publisher's answers in as messages.
constexpr int kOwnPlatform = 100100;

// The two levels differ so that a line shows which one was asked for: 12 is the highest level, 7
// the current one.
struct Game : QSDKInf {
  int GetGameLevel(bool isMaxLevel) override { return isMaxLevel ? 12 : 7; }
};

class LogsAndRanks : public ::testing::Test, protected Listener {
 protected:
  // Listens to the methods of a whole table, so a new row is heard without a change here. A row
  // without a method name is called by the name of its operation.
  BridgeObject::Methods ListenTo(std::span<const sdk::JavaOperation> rows) {
    std::vector<std::string> methods;
    for (auto& row : rows) methods.emplace_back(row.method.empty() ? row.operation : row.method);
    return Listen(methods);
  }
  // The network and the game have to be in place before the frame in which the publisher starts.
  // The list is emptied last, since the start makes calls of its own.
  QTessmar& Start(int appId) {
    Device::Get().reachability = [] { return Reachability::Local; };
    auto& publisher = Object::Make("Services").Add<QTessmar>();
    publisher.appId = appId;
    publisher.RegisterSDKInf(std::make_unique<Game>());
    engine.Frame();
    asked.clear();
    return publisher;
  }

  Engine engine{{PACKED_CONTENT, {}}};
};

TEST_F(LogsAndRanks, OnItsOwnPlatformALogIsCollectedFieldByField) {
  OutsideClass log(std::string(QSDK::kLogApi), ListenTo(sdk::kLogRows));
  QTessmar& publisher = Start(kOwnPlatform);
  // Distance 10.9 and score 99.9 are cut to 10 and 99, not rounded. The log opens with initLogT
  // and closes with sendLogT, both with the same kind 1, and the fields go in between.
  publisher.logSender.sendPlayLog(true, 2, 10.9f, 99.9f, 60, 5);
  EXPECT_THAT(asked, ElementsAre("initLogT 1", "setDeathScore 99", "setDeathDistance 10", "setDeathRoadName 7",
                                 "setDeathRevieveCount 2", "setDeathCoinCollection 5", "setDeathGameTime 60",
                                 "setDeathResult 1", "sendLogT 1 OnSendLogResult"));
  asked.clear();
  // Without a network the log is dropped before its first field.
  Device::Get().reachability = [] { return Reachability::None; };
  publisher.logSender.SendStartGameLog();
  EXPECT_TRUE(asked.empty()) << "nothing is kept for later";
}

TEST_F(LogsAndRanks, SpentCurrenciesAreLoggedAndNothingElse) {
  OutsideClass log(std::string(QSDK::kLogApi), ListenTo(sdk::kLogRows));
  Start(kOwnPlatform);
  auto& items = QItemManager::Instance();
  items.LoadConfig();
  // Gaining diamonds writes no log; spending them does.
  items.AddItem(Constants::DIAMOND, 50);
  EXPECT_TRUE(asked.empty());
  // The first two numbers come back joined as the hero id "1_7".
  LogData sword = LogData::Get(1, 7, 1, 0);
  // Leaves 20 of the 50 diamonds, enough for the second purchase below.
  items.UseItem(Constants::DIAMOND, 30, &sword);
  EXPECT_THAT(asked, ElementsAre("initLogT 2", "setConsumeHeroId 1_7", "setConsumeCardNum 1", "setConsumeItemId 7",
                                 "setConsumeDistance 7", "setConsumeDiamondNum 30", "setConsumePath -1",
                                 "setConsumeMaxLevel 12", "sendLogT 2 OnSendLogResult"));
  asked.clear();
  // Without LogData the ids are filled with -1, and the log still goes out.
  items.UseItem(Constants::DIAMOND, 5);
  EXPECT_THAT(asked, testing::Contains("setConsumeHeroId -1_-1")) << "for no known reason, but it is sent";
}

TEST_F(LogsAndRanks, ElsewhereTheOtherPublisherSendsThem) {
  OutsideClass own(std::string(QSDK::kLogApi), ListenTo(sdk::kLogRows));
  // Both classes write into the same list. They are told apart by sendLogT, which carries
  // OnSendLogResult only on the publisher's own platform.
  OutsideClass other("com.solvane.gp.sdks.account.log.LogAPI", ListenTo(sdk::kLogRows));
  QTessmar& publisher = Start(0);
  publisher.logSender.SendStartGameLog();
  EXPECT_THAT(asked, testing::AllOf(testing::Contains("setDeathResult -100"),
                                    testing::Not(testing::Contains(testing::HasSubstr("OnSendLogResult")))));
}

TEST_F(LogsAndRanks, ANewDayBeginsWithoutABest) {
  int64_t now = Clock::Get().UtcTicks();
  // The clock reads the local variable, so the test can move time by changing it.
  Clock::Get().utcTicks = [&] { return now; };
  QRank::Initialize();
  EXPECT_TRUE(QRank::SaveScore(50));
  // An equal score is not a new best; it has to be higher.
  EXPECT_FALSE(QRank::SaveScore(50));
  EXPECT_TRUE(QRank::SaveScore(51));
  // Starting again on the same day keeps the best score.
  QRank::Initialize();
  EXPECT_EQ(QRank::highestScore(), 51);
  // One day further: 86,400 seconds of 10,000,000 ticks.
  now += 864'000'000'000;
  QRank::Initialize();
  EXPECT_EQ(QRank::highestScore(), 0);
  EXPECT_EQ(QRank::MaxScore(), 51);
  // 3 is the best of the new day although it stays below 51, so the overall maximum does not move.
  EXPECT_TRUE(QRank::SaveScore(3));
  EXPECT_EQ(QRank::MaxScore(), 51);
}

TEST_F(LogsAndRanks, WhoIsNotOnTheListIsPutThere) {
  OutsideClass sdk(std::string(QSDK::kSdkApi), ListenTo(QSDK::kTessRows));
  Start(kOwnPlatform);
  // This score is what the publisher is sent once its list turns out not to hold the player.
  QRank::SaveScore(40);
  std::vector<QRankData> heard;
  // Asks for the ranks first and empties the list afterwards, so that asked holds only what the
  // answer itself sets off.
  auto answer = [&](const char* text) {
    QRank::GetGameRank([&](const QRankData& data) { heard.push_back(data); });
    asked.clear();
    Bridge::Send("Services", "OnGotRankInfo", text);
    engine.Frame();
  };
  // 90061 seconds are 1 day, 1 hour, 1 minute and 1 second, and the last second is not shown.
  // There is no count, so "100000+" stands in for it. Numbers and texts are read alike: rank "3"
  // becomes 3 and uid 8 becomes "8".
  answer(R"({"status":1,"data":{"time":"90061","images":"i","myrank":{"score":5,"rank":"3"},)"
         R"("rank":[{"uid":8,"nickname":"Ann","score":"9","rank":1},{}]}})");
  ASSERT_EQ(heard.size(), 1u);
  EXPECT_EQ(heard[0].overTime, "1天1时1分");
  EXPECT_EQ(heard[0].userCount, "100000+");
  EXPECT_EQ(heard[0].mSelf.rank, 3);
  EXPECT_EQ(heard[0].rankUsers.at(0).userId, "8");
  EXPECT_TRUE(asked.empty());

  // 3660 seconds are 1 hour and 1 minute, and a day count of zero is left out. With myrank null
  // the player shows as "--", and the saved 40 is sent with addRankDataT.
  answer(R"({"status":"1","data":{"count":7,"time":3660,"myrank":null}})");
  EXPECT_EQ(heard.at(1).overTime, "1时1分");
  EXPECT_EQ(heard[1].mSelf.nickName, "--");
  EXPECT_THAT(asked, testing::Contains(testing::HasSubstr(R"(addRankDataT {"score":40,"startTime":"0",)")));

  // A broken or refused answer still reaches the hearer, but it says nothing about the player's
  // place, so no score is sent. Two answers before and four here make six.
  for (const char* broken : {"[]", "{", R"({"status":1,"data":[]})", R"({"status":0,"data":{}})"}) {
    answer(broken);
    EXPECT_TRUE(asked.empty()) << broken;
  }
  EXPECT_EQ(heard.size(), 6u);
  // An empty answer does not reach the hearer at all.
  answer("");
  EXPECT_EQ(heard.size(), 6u);
}

}  // namespace
