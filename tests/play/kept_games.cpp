// Games that were played once and kept: with the same luck and the same touches they go the same way to their end. So
// whoever changes no rule sees them pass, and whoever does reads here what it changed first.
//
// A file in tests/play/kept/ has a line for every tap on a button (frame, name, which of that name), for every other
// touch (frame, finger, what it did, where) and for every second (what was to be seen then). So buttons may move, and
// windows look different. KEEP_GAMES=1 plays them all anew.
#include <cstdlib>
#include <sstream>

#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/play_battle.h"
#include "battle/release_manager.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/input.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "player/player.h"
#include "player/spender.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/wanted.h"
#include "tests/harness/game.h"
#include "tests/harness/open_match.h"
#include "ui/window_ui.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

namespace {

using engine::TouchEvent;

// What can be seen under that name, in tree order.
void Named(const engine::Object& below, std::string_view name, std::vector<engine::Object*>& all) {
  for (auto& child : below.Children()) {
    if (!child->Active()) continue;
    if (child->name == name) all.push_back(child.get());
    Named(*child, name, all);
  }
}
std::vector<engine::Object*> Named(std::string_view name) {
  std::vector<engine::Object*> all;
  for (auto& root : engine::Scene::Get().Roots()) {
    if (root->Active()) Named(*root, name, all);
  }
  return all;
}

// Sits in the game and writes down what is done and what comes of it.
class Witness : public engine::Component {
 public:
  std::string text;  // as it is kept
  std::vector<std::string> seconds;
  int frame = 0;

  void Tapped(engine::Object& object) {
    auto all = Named(object.name);
    auto which = std::find(all.begin(), all.end(), &object) - all.begin();
    tap_ = std::to_string(frame) + " tap " + std::to_string(which) + " " + object.name + "\n";
  }
  void FrameStep() override {
    for (const TouchEvent& touch : engine::Input::Get().Events()) {
      if (!tap_.empty() && touch.kind == TouchEvent::Down) text += std::exchange(tap_, ""), tapping_ = true;
      if (tapping_) {
        tapping_ = touch.kind != TouchEvent::Up;
        continue;
      }
      char line[80];
      std::snprintf(line, sizeof line, "%d %d %d %.9g %.9g\n", frame, touch.id, int(touch.kind),
                    double(touch.position.x), double(touch.position.y));
      text += line;
    }
    if (frame++ % 60 != 0) return;
    seconds.push_back(Seen());
    text += "= " + seconds.back() + "\n";
  }

 private:
  static std::string Seen() {
    EntityBase* hero = GameLogic::Self();
    if (!hero) return "nobody";
    int64_t health = 0;
    int foes = 0, bullets = 0;
    for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
      if (one && !one->GetIsDead()) ++foes, health += one->m_EntityData->CurrentHP;
    }
    for (auto& bullet : GameLogic::Release()->Bullet().All()) bullets += bullet && !bullet->Ended();
    engine::Vec3 at = hero->position();
    char line[200];
    std::snprintf(line, sizeof line,
                  "room %d level %d health %ld attack %ld x %.2f z %.2f gold %.0f foes %d their-health %ld bullets %d",
                  BattleModuleData::Get().GetCurrentRoomID(), hero->m_EntityData->Level,
                  long(hero->m_EntityData->CurrentHP), long(hero->m_EntityData->attribute.AttackValue.Value()),
                  double(at.x), double(at.z), double(BattleModuleData::Get().GetGold()), foes, long(health), bullets);
    return line;
  }

  std::string tap_;  // begins with the next finger that comes down
  bool tapping_ = false;
};

struct Kept {
  const char* name;
  int mode;         // a chapter or an activity
  const char* end;  // as it has to end to be kept, a chapter in the room of a boss; none: anyhow
  bool strong;      // somebody who has played for long
};

constexpr int kMatch = 13101;
constexpr Kept kGames[] = {
    {"chapter_won", 1, "won", true},  {"boss_lost", 1, "died", false}, {"waves", 3, nullptr, true},
    {"gold", 1001, nullptr, true},    {"chests", 1101, nullptr, true}, {"clear", 2101, nullptr, true},
    {"survive", 2102, nullptr, true}, {"kills", 2103, nullptr, true},  {"no_healing", 2104, nullptr, true},
    {"bombs", 3001, nullptr, true},   {"dodge", 3002, nullptr, false}, {"flying", 3003, nullptr, false},
    {"match", kMatch, "won", true},
};

// Whole seconds since the start of the program. All that was slow motion leaves fractions, and rules that compare times
// round them.
void SetClock(double seconds) {
  constexpr double kLarge = 0x1p53;  // no fraction is left beside it
  engine::Clock& clock = engine::Clock::Get();
  for (double by : {kLarge, -kLarge}) clock.Advance(by);
  clock.Advance(seconds - double(clock.Time()));
  clock.SetTimeScale(0);
  clock.Advance(seconds - double(clock.UnscaledTime()));
  clock.SetTimeScale(1);
}

// The run stands before its first frame.
struct PlayedGame {
  Driver play{{PACKED_CONTENT, {}, false, 720, 1280}};
  std::optional<OpenMatch> match;  // against somebody who only stands there
  Witness* witness = nullptr;

  // `before`: what is played first, by the same hero; then the luck begins anew.
  PlayedGame(const Kept& kept, int luck, const std::function<void(Driver&)>& before = {}) {
    engine::Random::Get().Seed(uint64_t(luck));
    play.Frames(30);
    LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1010101, 1));
    LocalSave::mStage().CurrentStage = 6;
    if (kept.strong) {
      for (int piece : {1010205, 1020105}) LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(piece, 1));
      for (int scroll : {30101, 30102}) LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(scroll, 500));
      LocalSave::Modify_Gold(200'000);
      Spender::Spend();
    }
    if (before) {
      before(play);
      SetClock(1000);
      engine::Random::Get().Seed(uint64_t(luck));
    }
    engine::Classes::Get().Add<Witness>("Witness");
    witness = &engine::Object::Make("Witness").Add<Witness>();
    if (kept.mode <= 6) {
      BattleModuleData::Get().SetLevel_CurrentStage(kept.mode);
      GameLogic::PlayBattle_Main();
    } else if (kept.mode == kMatch) {
      EXPECT_TRUE(match.emplace().Meet());
    } else {
      BattleModuleData::Get().Challenge_UpdateMode(kept.mode);
      WindowUI::ShowWindow(WindowID_Battle);
    }
  }
  ~PlayedGame() {
    if (match) match->Part();
  }
};

class KeptGames : public testing::TestWithParam<Kept> {
 protected:
  static std::string File(const Kept& kept) { return std::string("tests/play/kept/") + kept.name + ".txt"; }

  static void Keep(const Kept& kept) {
    for (int luck = 1; luck <= 30; ++luck) {
      PlayedGame game(kept, luck);
      TestPlayer player(game.play, TestPlayer::Good, unsigned(luck));
      game.play.onTap = [&](engine::Object& object) { game.witness->Tapped(object); };
      std::string end;
      int room = 0;
      bool whole = player.PlayOn([&](const TestPlayer::Room& now) { end = now.end, room = now.id; });
      game.play.TakeFaults();
      if (!whole || (kept.end && end != kept.end) || (kept.mode <= 6 && kept.end && room % 5 != 0)) continue;
      ASSERT_FALSE(engine::MakeFolders("tests/play/kept"));
      ASSERT_FALSE(engine::WriteFile(File(kept), "luck " + std::to_string(luck) + "\n" + game.witness->text));
      return;
    }
    FAIL() << "nobody ends like this any more";
  }

  static std::string Difference(const std::string& before, const std::string& now) {
    std::istringstream a(before), b(now);
    std::string name, was, is, ignored;
    while (a >> name >> was) {
      if (!(b >> ignored >> is) || is != was) return name + " was " + was + ", is " + is;
    }
    return before == now ? "" : "it was: " + before + "; it is: " + now;
  }
};

TEST_P(KeptGames, GoTheSameWay) {
  const Kept& kept = GetParam();
  if (std::getenv("KEEP_GAMES")) return Keep(kept);
  std::string text, word;
  ASSERT_FALSE(engine::ReadFile(File(kept), text)) << "there is no " << File(kept) << ": KEEP_GAMES=1 makes it";
  std::istringstream lines(text);
  int luck = 0;
  lines >> word >> luck;
  PlayedGame game(kept, luck);
  engine::Input& input = engine::Input::Get();
  int second = 0;
  for (std::string line; std::getline(lines, line);) {
    if (line.starts_with("= ")) {
      while (int(game.witness->seconds.size()) <= second) game.play.Frames(1);
      std::string difference = Difference(line.substr(2), game.witness->seconds[size_t(second)]);
      ASSERT_EQ(difference, "") << "second " << second << " of " << File(kept)
                                << "\nIf a rule or a number has changed on purpose, play them anew and commit them:\n"
                                << "  KEEP_GAMES=1 ctest --test-dir build/check -R '^play$'";
      ++second;
      continue;
    }
    int frame = 0, finger = 0, kind = 0, which = 0, name = 0;
    if (std::sscanf(line.c_str(), "%d tap %d %n", &frame, &which, &name) == 2) {
      while (game.witness->frame < frame) game.play.Frames(1);
      auto all = Named(line.substr(size_t(name)));
      ASSERT_TRUE(size_t(which) < all.size() && game.play.Tap(*all[size_t(which)])) << "cannot be pressed: " << line;
      continue;
    }
    engine::Vec2 at;
    if (std::sscanf(line.c_str(), "%d %d %d %f %f", &frame, &finger, &kind, &at.x, &at.y) != 5) continue;
    while (game.witness->frame < frame) game.play.Frames(1);
    if (kind == TouchEvent::Down) input.TouchDown(finger, at);
    if (kind == TouchEvent::Move) input.TouchMove(finger, at);
    if (kind == TouchEvent::Up) input.TouchUp(finger, at);
  }
  EXPECT_GT(second, 5);
  for (const std::string& fault : game.play.TakeFaults()) ADD_FAILURE() << fault;
}

// After a trophy run doors no longer waited for the skill of a new level: the choice opened in the middle of the next
// fight. Everybody plays more than one thing in a sitting.
TEST(Sittings, AChapterIsTheSameWhateverWasPlayedBefore) {
  constexpr int kBombs = 3001, kTrophy = 4001, kLuck = 4;
  auto nothing = [](const TestPlayer::Room&) {};
  // Whoever plays before is soon beaten, and has nothing more than it had.
  auto lose = [&](Driver& play, const std::function<bool(TestPlayer&)>& begin) {
    TestPlayer player(play, TestPlayer::Clumsy);
    player.onFrame = [](const TestPlayer::Room&, int) {
      if (EntityBase* hero = GameLogic::Self()) hero->m_EntityData->CurrentHP = 1;
    };
    EXPECT_TRUE(begin(player));
  };
  auto run = [&](int mode) {
    return [&, mode](Driver& play) { lose(play, [&](TestPlayer& player) { return player.PlayRun(mode, nothing); }); };
  };
  const std::pair<const char*, std::function<void(Driver&)>> befores[] = {
      {"nothing", [](Driver&) {}},
      {"bombs", run(kBombs)},
      {"a trophy run", run(kTrophy)},
      {"a match",
       [&](Driver& play) {
         OpenMatch match;
         ASSERT_TRUE(match.Meet());
         lose(play, [&](TestPlayer& player) { return player.PlayOn(nothing); });
         match.Part();
       }},
      {"a hunt",
       [&](Driver& play) {
         ASSERT_TRUE(LocalSave::mWanted().Hunt(0));
         BattleHub::Get().challenge = GameLogic::PlayYarrik_Main();
         lose(play, [&](TestPlayer& player) { return player.PlayOn(nothing); });
       }},
  };
  std::vector<std::string> first;
  for (auto& [name, before] : befores) {
    SCOPED_TRACE(name);
    PlayedGame game({"", 1, nullptr, true}, kLuck, before);
    EXPECT_TRUE(TestPlayer(game.play, TestPlayer::Good, kLuck).PlayOn(nothing));
    for (const std::string& fault : game.play.TakeFaults()) ADD_FAILURE() << fault;
    std::vector<std::string> now = game.witness->seconds;
    std::erase(now, "nobody");  // before and after it
    if (first.empty()) first = now;
    EXPECT_EQ(now.size(), first.size());
    EXPECT_GT(now.size(), 200u) << "it goes through many doors";
    for (size_t i = 0; i < std::min(first.size(), now.size()); ++i) ASSERT_EQ(now[i], first[i]) << "second " << i;
  }
}

INSTANTIATE_TEST_SUITE_P(All, KeptGames, testing::ValuesIn(kGames),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
