// The smaller things of the first publisher's services.
#include <gmock/gmock.h>

#include "core/text.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "sdk/alliance.h"
#include "sdk/channel.h"
#include "sdk/game_data.h"
#include "sdk/play_game_user.h"
#include "sdk/qtessmar.h"
#include "sdk/res_model.h"
#include "sdk/server_test.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Checks the small services around the first publisher: the numbers kept during a run, the parsing
// of resource lists and player records, calls that have no implementation here, and requests that
// the editor sends itself. They share little but the engine and the global editor flag. The flag
// is put back in the destructor, which also runs when an ASSERT ends a test early.
class PublisherRecords : public ::testing::Test {
 protected:
  ~PublisherRecords() override { sdk::inEditor = false; }
  Engine engine{{}};
};

TEST_F(PublisherRecords, NumbersOfARunEndWithIt) {
  auto& data = QGameDataManager::Instance();
  std::vector<int> changed;
  OnEvent listener = [&](Live*, const QGameEvent& event) {
    // The cast relies on listeners of this data being called with no other kind of event.
    changed.push_back(static_cast<const QGameDataChanedEvent&>(event).dataId);
  };
  data.addListener(5, listener);
  // 7 and then -10 leave -3, and each of the two steps is told to the listener.
  data.setVal(5, 7), data.addVal(5, -10);
  // The int, the float and the text of one id lie side by side, so all three can still be read
  // below.
  data.setVal(5, 0.1f);
  data.setVal(5, "sword");
  // With three arguments the value goes into entry 2 of the list under id 5. This counts as a
  // change of 5 too.
  data.setVal(5, 2, 30);
  // Another id, so the listener of 5 does not hear it and the count stays at five.
  data.setVal(1000, 8);
  EXPECT_THAT(changed, ElementsAre(5, 5, 5, 5, 5));
  EXPECT_EQ(data.getVali(5), -3);
  EXPECT_EQ(data.getValf(5), 0.1f);
  EXPECT_EQ(data.getValstr(5), "sword");
  EXPECT_EQ(data.GetData(5, false)->list.at(2).iVal(), 30);
  data.removeListener(5, listener);
  // A new run drops id 5 but keeps id 1000.
  data.OnStartGame();
  EXPECT_EQ(data.getVali(5), 0);
  // Reading the value just before gave 0 without creating an entry.
  EXPECT_EQ(data.GetData(5, false), nullptr);
  EXPECT_EQ(data.getVali(1000), 8);
}

TEST_F(PublisherRecords, AnswersWithoutWhatTheyShouldHave) {
  // The 7 is no object but keeps its place as a model with empty fields. The status may be a text
  // and the version a number.
  auto read = QResModel::parse(R"({"status":"1","data":[{"name":"maps","version":3},7]})");
  ASSERT_TRUE(read);
  EXPECT_EQ(read->status, 1);
  EXPECT_EQ(read->models.at(0).version, "3");
  EXPECT_EQ(read->models.at(1).name, "");
  // An empty object is a valid list of nothing, unlike the broken texts below, which give no
  // result.
  EXPECT_TRUE(QResModel::parse("{}")->models.empty());
  auto player = PlayGameUserInfo::Parse(R"({"playerId":7,"name":"Ann"})");
  ASSERT_TRUE(player);
  // There is no display name in the record, so it adds nothing to "7Ann".
  EXPECT_EQ(player->displayName + player->playerId + player->name, "7Ann");
  for (const char* none : {"", "[]", "{"}) {
    EXPECT_FALSE(QResModel::parse(none)) << none;
    EXPECT_FALSE(PlayGameUserInfo::Parse(none)) << none;
  }
}

TEST_F(PublisherRecords, WhoAsksForAnAllianceHearsNothingOfIt) {
  std::vector<std::string> lines;
  int listener =
      AddLogListener([&](std::string_view text, std::string_view, LogKind, bool) { lines.emplace_back(text); });
  int answers = 0;
  // Counts only empty answers. No frame is run, so the answer has come before Call returns.
  QAllianceAPI::Call("createAlliance", [&](const std::string& answer) { answers += answer.empty(); });
  QAllianceBlessModule::Call("blessPublish");
  // The listener writes into a local list and has to go before that list does.
  RemoveLogListener(listener);
  EXPECT_EQ(answers, 1);
  EXPECT_THAT(lines, ElementsAre("createAlliance >>> Not imple on this platform", "blessPublish 未实现"));
}

TEST_F(PublisherRecords, TheEditorAsksTheServerItself) {
  auto& server = Object::Make("Test").Add<QServerTest>();
  server.address = "http://127.0.0.1:1/";
  std::vector<std::string> replies;
  auto ask = [&] { server.getFromServer("user/x", {}, [&](const std::string& reply) { replies.push_back(reply); }); };
  // Not in the editor yet, so this request brings no reply, and the list at the end holds one
  // entry for two requests.
  ask();  // on a phone
  sdk::inEditor = true;
  Object::Make("Services").Add<QTessmar>().chanelId = "0001142";
  EXPECT_TRUE(QChannelID::IsOppo() && !QChannelID::IsOperators());
  ask();
  // The reply arrives while frames run. The loop stops at the first reply or after 2000 rounds of
  // at least a millisecond.
  for (int i = 0; i < 2000 && replies.empty(); ++i)
    engine.Frame(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_THAT(replies, ElementsAre("")) << "there is no such server";
}

}  // namespace
