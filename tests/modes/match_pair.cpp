// Matches of two whole games over a server on this machine, in real time: each game is a process of its own. All pairs
// play side by side.
#include <cstdio>
#include <filesystem>
#include <sstream>

#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/game_node.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "screens/match/match_result.h"
#include "tests/harness/game.h"
#include "tests/harness/open_match.h"
#include "ui/window_ui.h"

namespace {

constexpr const char *kPhone = "MATCH_PHONE", *kAuthority = "MATCH_AUTHORITY";
constexpr const char* kResult = "The match ended: ";

// What one of them does in a match, word by word:
//   gold 30    has collected so much; the first time, waits until the other one has, too
//   left 3     skips to where the clock shows so many seconds
//   pocket 70  puts the phone away for so long
//   leave 0    gives up
TEST(TwoGames, OneOfThem) {
  const char* given = std::getenv(kPhone);
  if (!given) GTEST_SKIP() << "the other test starts it";
  std::istringstream words(given);
  std::string name, host;
  words >> name >> host;

  Driver play(engine::EngineOptions{PACKED_CONTENT, {}, false, 720, 1280});
  engine::WebSockets trusting(std::getenv(kAuthority));
  using Time = std::chrono::steady_clock;
  double skipped = 0;
  engine::Clock::Get().realTime = [&skipped, start = Time::now()] {
    return skipped + std::chrono::duration<double>(Time::now() - start).count();
  };
  play.onFrame = [next = Time::now()]() mutable {
    next = std::max(next + std::chrono::microseconds(16'667), Time::now());
    std::this_thread::sleep_until(next);
  };
  engine::Settings::Get().SetText(MatchDefenceTimeSocketCtrl::kHost, host);
  LocalSave::SetUserName(name);
  LocalSave::SetLevel(10);
  play.Frames(3);
  WindowUI::ShowWindow(WindowID_Challenge);
  play.Frames(20);
  ASSERT_TRUE(play.Tap("Button_Match"));
  ASSERT_TRUE(play.Until(1200, [] { return Open(WindowID_Battle); })) << "nobody was found";
  ASSERT_TRUE(play.Until(200, [] { return GameLogic::Release()->Game().roomState == RoomState::Runing; }));

  BattleModuleData::Get().GetChallenge()->rules.AttackEnable = false;  // it gains only what it is told to
  GameLogic::Self()->m_EntityData->Modify_Invincible(true);
  auto& bar = *GameNode::m_Root->GetBelow<BattleMatchDefenceTime_ConditionCtrl>();
  auto left = [&] {
    std::string text = bar.Text_Time->GetText();
    return std::stoi(text.substr(0, 2)) * 60 + std::stoi(text.substr(3));
  };
  auto ended = [] { return Open(WindowID_GameOver); };
  int number = 0;
  for (std::string what; words >> what >> number;) {
    if (what == "gold") {
      BattleModuleData::Get().AddGold(float(number) - BattleModuleData::Get().GetGold());
      ASSERT_TRUE(play.Until(1200, [&] { return bar.Text_Other_Score->GetText() != "0"; })) << "the other one is late";
    }
    if (what == "left") {
      skipped += left() - number;
      play.Until(60, [&] { return left() <= number; });
    }
    if (what == "pocket") {
      engine::Device::Get().SetPaused(true);
      constexpr int kReally = 4;  // the other one plays on
      std::this_thread::sleep_for(std::chrono::seconds(kReally));
      skipped += number - kReally;
      engine::Device::Get().SetPaused(false);
    }
    if (what == "leave") {
      ASSERT_TRUE(play.Tap("Button_Pause"));
      play.Frames(30);
      ASSERT_TRUE(play.Tap("Button_Home"));
      play.Frames(30);
      ASSERT_TRUE(play.Tap("Button_Sure"));
      play.Until(300, [] { return Open(WindowID_Main); });
      std::printf("%sleft\n", kResult);
      return;
    }
  }
  ASSERT_TRUE(play.Until(20 * 60, ended));
  auto& panel = *GameNode::m_Root->GetBelow<GameOverMatchDefenceTimeCtrl>();
  std::printf("%s%s %s:%s\n", kResult, panel.Text_Result->GetText().c_str(), panel.Text_Me_Score->GetText().c_str(),
              panel.Text_Other_Score->GetText().c_str());
  for (const std::string& fault : play.TakeFaults()) ADD_FAILURE() << fault;
}

struct Pair {
  const char *what, *ada, *bob;  // what happens, and what each of them does
  const char *adaReads, *bobReads;
  int delay = 0;                                            // of each message, in milliseconds
  std::function<void(MatchServer&, int ada)> atGold7 = {};  // when Ada has collected so much

  MatchServer server{[this](int from, const std::string& text) {
    if (atGold7 && text.find("\"msgtype\":24,\"argint\":7,") != text.npos) atGold7(server, from);
  }};
  std::FILE* games[2] = {};

  void Start() {
    server.delay = delay;
    std::string program = std::filesystem::read_symlink("/proc/self/exe");
    for (int i : {0, 1}) {
      std::string phone = (i ? "Bob " : "Ada ") + server.server.Address() + " " + (i ? bob : ada);
      std::string line = kPhone + ("='" + phone) + "' '" + program + "' --gtest_filter=TwoGames.OneOfThem";
      games[i] = popen(line.c_str(), "r");
    }
  }
  static std::string Read(std::FILE* game) {
    std::string all;
    char part[4096];
    while (size_t count = fread(part, 1, sizeof(part), game)) all.append(part, count);
    int status = pclose(game);
    size_t at = all.find(kResult);
    if (status != 0 || at == all.npos) return all;
    at += std::strlen(kResult);
    return all.substr(at, all.find('\n', at) - at);
  }
};

TEST(TwoGames, AgreeOnWhoHasWon) {
  setenv(kAuthority, test::LocalServer::Authority().c_str(), 1);
  Pair pairs[] = {
      {"They play to the end.", "gold 30 left 2", "gold 10 left 2", "You won! 30:10", "You lost 10:30"},
      // Each had won by what it had heard.
      {"The last gold comes late.", "gold 30 left 2", "gold 20 left 2 gold 40", "You lost 30:40", "You won! 40:30",
       400},
      {"One gives up.", "gold 30 leave 0", "gold 20", "left", "You won! 20:30"},
      // The clock stood still, and there was time to beat a final score.
      {"One phone is put away.", "gold 30 left 60 pocket 70 gold 90", "gold 20 left 59 gold 40 left 2",
       "You lost 30:40", "You won! 40:30"},
      {"One line breaks.", "gold 30 left 9 gold 7", "gold 20 left 8", "Connection lost 7:20", "You won! 20:7", 0,
       [](MatchServer& server, int ada) { server.Cut(ada); }},
      {"One line falls silent.", "gold 30 left 2 gold 7", "gold 20 left 2", "Connection lost 7:20", "You won! 20:7", 0,
       [](MatchServer& server, int ada) { server.server.silent = ada; }},
  };
  for (Pair& pair : pairs) pair.Start();
  for (Pair& pair : pairs) {
    SCOPED_TRACE(pair.what);
    EXPECT_EQ(Pair::Read(pair.games[0]), pair.adaReads);
    EXPECT_EQ(Pair::Read(pair.games[1]), pair.bobReads);
  }
}

}  // namespace
