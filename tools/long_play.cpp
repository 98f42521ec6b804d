// Plays for a long time, through all chapters and activities in turn, and tells what a player would have to put up
// with: anything that was reported, a room that cannot be left, memory or objects that grow from round to round.
//
//   long_play PACKED 1000      so many runs
//   long_play PACKED 250 7     beginning with other luck: start several at once
//
// Ends with 0 when there was nothing to tell.
#include <malloc.h>

#include <cstdio>

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/error_reports.h"
#include "engine/numbers.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "player/content_check.h"
#include "player/player.h"
#include "player/spender.h"
#include "save/purse.h"
#include "save/stage.h"
#include "tools/sheet.h"

namespace {

struct Size {
  int objects = 0;
  double megabytes = 0;

  static int Count(const engine::Object& object) {
    int count = 1;
    for (auto& child : object.Children()) count += Count(*child);
    return count;
  }
  static Size Now() {
    Size now;
    for (auto& root : engine::Scene::Get().Roots()) now.objects += Count(*root);
    now.megabytes = double(mallinfo2().uordblks) / 1e6;
    return now;
  }
};

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) return std::fprintf(stderr, "usage: long_play PACKED RUNS [LUCK]\n"), 2;
  if (!ContentFits(arguments[1])) return 1;
  int runs = engine::ParseNumber(std::string_view(arguments[2]), 0);
  int luck = count > 3 ? engine::ParseNumber(std::string_view(arguments[3]), 1) : 1;
  Driver play({arguments[1], {}, false, 720, 1280});
  engine::Random::Get().Seed(uint64_t(luck));
  core::CaughtReports reports;
  play.Frames(5);
  LocalSave::Give({LocalSave::Thing(1010101, 1)});
  LocalSave::mStage().CurrentStage = 6;
  TestPlayer player(play, TestPlayer::Good, unsigned(luck));
  std::vector<int> modes = TestPlayer::Modes();
  int told = 0, rooms = 0, chapter = 1;
  // Most runs end early. Every second one of a chapter goes all the way: its hero is strong, and always healed.
  bool allTheWay = false, grown = false;
  constexpr int kAttack[] = {2'500, 35'000, 85'000, 400'000, 1'750'000, 7'500'000};  // ten blows for most, by chapter
  player.onFrame = [&](const TestPlayer::Room&, int) {
    EntityBase* hero = GameLogic::Self();
    if (!allTheWay || !hero || hero->GetIsDead()) return;
    if (!std::exchange(grown, true)) hero->m_EntityData->ExcuteAttributes("Attack", kAttack[chapter - 1]);
    hero->m_EntityData->CurrentHP = hero->m_EntityData->MaxHP;
  };
  Size early{}, last{};  // after whole rounds through all modes: in between others are open
  for (int run = 0; run < runs; ++run) {
    int mode = modes[size_t(run + luck * 5) % modes.size()];
    std::string text;
    allTheWay = mode <= 6 && (run / int(modes.size()) + run) % 2;
    if (allTheWay) chapter = mode;
    grown = false;
    auto tell = [&](const TestPlayer::Room& room) {
      ++rooms;
      if (!room.end.empty() && room.end != "won" && room.end != "died") text += " " + room.map + " " + room.end;
    };
    player.PlayRun(mode, tell);
    for (const std::string& fault : play.TakeFaults()) text += " | " + fault;
    for (auto& report : reports.Take()) text += " | " + report.title + ": " + report.message;
    if (!text.empty())
      std::printf("run %d, %d:%s\n", run, mode, text.substr(0, 1000).c_str()), std::fflush(stdout), ++told;
    if (text.find("never") != text.npos || text.find("cannot") != text.npos) {  // it plays no more
      std::string path = "stuck_" + std::to_string(luck) + ".png";
      Save(path, play.TakePicture());
      return 1;
    }
    Spender::Spend();
    if ((run + 1) % int(modes.size()) != 0) continue;
    Size now = last = Size::Now();
    std::printf("%d runs, %d rooms: %d objects, %.1f MB\n", run + 1, rooms, now.objects, now.megabytes);
    std::fflush(stdout);
    if (run + 1 == 2 * int(modes.size())) early = now;  // by then everything has been loaded once
  }
  if (early.objects > 0 && (last.objects > early.objects + 500 || last.megabytes > early.megabytes * 1.1 + 5)) {
    std::printf("grown from %d objects, %.1f MB\n", early.objects, early.megabytes), ++told;
  }
  return told > 0;
}
