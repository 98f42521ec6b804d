// Lets the test player play: runs [--clumsy] [--runs N] [--seed N] [--rich] CONTENT
// A line a room, and one for each run. --rich: with equipment, as somebody who has played for a while.
#include <cstdio>
#include <cstring>

#include "engine/files.h"
#include "engine/random.h"
#include "save/equips.h"
#include "save/user_info.h"
#include "tests/harness/player.h"

int main(int count, char** arguments) {
  auto hand = TestPlayer::Good;
  int runs = 1, seed = 1;
  bool rich = false;
  const char* content = nullptr;
  for (int i = 1; i < count; ++i) {
    std::string word = arguments[i];
    if (word == "--clumsy")
      hand = TestPlayer::Clumsy;
    else if (word == "--rich")
      rich = true;
    else if (word == "--runs" && i + 1 < count)
      runs = std::atoi(arguments[++i]);
    else if (word == "--seed" && i + 1 < count)
      seed = std::atoi(arguments[++i]);
    else
      content = arguments[i];
  }
  if (!content) return std::fprintf(stderr, "usage: runs [--clumsy] [--runs N] [--seed N] [--rich] CONTENT\n"), 2;
  Driver play({content, {}, false, 720, 1280});
  engine::Random::Get().Seed(uint64_t(seed));
  play.Frames(5);
  if (rich) {
    for (int id : {1020101, 1050101, 1060101}) LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(id, 1));
  }
  TestPlayer player(play, hand);
  for (int run = 1; run <= runs; ++run) {
    if (LocalSave::GetKey() < 5) LocalSave::Modify_Key(20, false);
    float all = 0;
    int last = 0;
    for (const auto& room : player.PlayRun()) {
      std::printf("%3d  room %2d  %5.1f s  level %2d  %3d hits  %5lld of %5lld ", run, room.room, room.seconds,
                  room.level, room.hits, (long long)room.health, (long long)room.most);
      for (auto& [who, points] : room.hurtBy) std::printf(" %d:%lld", who, (long long)points);
      std::printf("\n");
      all += room.seconds;
      last = room.room;
    }
    std::printf("%3d  %s in room %d after %.0f s, %lld gold\n", run,
                player.won     ? "won"
                : player.stuck ? "STUCK"
                               : "lost",
                last, all, (long long)LocalSave::GetGold());
    for (const std::string& fault : play.TakeFaults()) std::printf("FAULT %s\n", fault.c_str());
    std::fflush(stdout);
    if (player.stuck) {
      for (int id = 1; id < 110; ++id) {
        if (WindowUI::IsWindowOpened(WindowID(id))) std::printf("window %d is open\n", id);
      }
      std::printf("paused %d, room state %d\n", GameLogic::Paused(), int(GameLogic::Release()->Game().roomState));
      (void)engine::WriteFile("stuck.png", engine::ToPng(play.TakePicture()));
      return 1;
    }
  }
}
