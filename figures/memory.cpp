// What the process holds after a whole chapter, with a picture every ten seconds.
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "engine/random.h"
#include "engine/resources.h"
#include "figures/figures.h"
#include "player/player.h"

namespace {

// Without pages of program files, which the system can drop and read again.
double PrivateMb() {
  std::ifstream file("/proc/self/smaps_rollup");
  double sum = 0, kb = 0;
  for (std::string word; file >> word;) {
    if (word == "Private_Dirty:" && file >> kb) sum += kb;
  }
  return sum / 1024;
}

}  // namespace

// In a process of its own, which has seen nothing else.
int MemoryFigures() {
  int missed = 0;
  pid_t child = fork();
  if (child > 0) waitpid(child, &missed, 0);
  if (child != 0) return missed != 0;
  {
    engine::EngineOptions options;
    options.content = engine::Resources::UsualFolder();
    Driver play(options);
    engine::Random::Get().Seed(1);
    play.Frames(5);
    TestPlayer player(play, TestPlayer::Good);
    player.onFrame = [&](const TestPlayer::Room&, int frame) {
      if (EntityBase* hero = GameLogic::Self()) hero->m_EntityData->CurrentHP = hero->m_EntityData->MaxHP;
      if (frame % 600 == 0) play.TakePicture();
    };
    int rooms = 0;
    bool ended = player.PlayRun([&](const TestPlayer::Room& room) { rooms = room.id; });
    Print("memory_mb", PrivateMb(), "MB");
    if (!ended) std::printf("# the chapter ended in room %d\n", rooms);
    std::fflush(stdout);
  }
  _exit(MissedBudgets() > 0);
}
