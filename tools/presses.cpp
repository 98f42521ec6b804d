// Somebody presses at random for hours of the game's time:
//
//   presses PACKED [HOURS] [SEED]      4 players side by side, each for so many hours; a line for what went wrong, and
//                                      locked_SEED_SESSION.png if somebody could not get out
//
// Every quarter of an hour or so the app is ended or closed by the back key, and goes on with what it has saved. Heroes
// are strong in half of the sessions, so that they come to rooms where nobody presses at random otherwise.
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "engine/files.h"
#include "tests/harness/random_player.h"

namespace {

constexpr int kPlayers = 4, kHour = 60 * 60 * 60;  // frames

int Play(const std::string& content, float hours, unsigned seed) {
  std::string folder = "/tmp/presses." + std::to_string(getpid());
  int faults = 0, runs = 0, deepest = 0, films = 0, boxes = 0, left = int(hours * float(kHour)), session = 0;
  for (; left > 0; ++session) {
    Driver play({content, folder, false, 720, 1280}, session % 3 ? Game::Opening::Skipped : Game::Opening::Shown);
    play.Frames(150);
    LocalSave::GetUserInfo().Key = 20;
    LocalSave::mStage().MaxLevel = std::max(LocalSave::mStage().MaxLevel, 5 * session);  // boxes wait on the way
    RandomPlayer player(play, seed * 1000 + unsigned(session));
    player.strong = session % 2;
    bool home = player.Press(std::min(left, kHour / 4));
    if (!home && !player.faults.empty()) {  // how it looks to be locked in
      std::string file = "locked_" + std::to_string(seed) + "_" + std::to_string(session) + ".png";
      if (engine::WriteFile(file, engine::ToPng(play.TakePicture()))) std::printf("%s cannot be written\n", file.c_str());
    }
    left -= player.frames + 1;
    runs += player.runs, films += player.films, boxes += player.boxes, deepest = std::max(deepest, player.deepest);
    for (const std::string& fault : play.TakeFaults()) player.faults.push_back(fault);
    for (const std::string& fault : player.faults) {
      std::printf("seed %u session %d: %s\n", seed, session, fault.c_str());
      std::fflush(stdout);
    }
    faults += int(player.faults.size());
  }
  std::printf("seed %u: %.1f h in %d sessions, %d runs (room %d at most), %d videos, %d boxes, %d faults\n", seed,
              double(hours), session, runs, deepest, films, boxes, faults);
  std::fflush(stdout);
  std::filesystem::remove_all(folder);
  return faults ? 1 : 0;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) return std::fprintf(stderr, "usage: presses PACKED [HOURS] [SEED]\n"), 2;
  float hours = count > 2 ? float(std::atof(arguments[2])) : 1;
  unsigned seed = count > 3 ? unsigned(std::atoi(arguments[3])) : 1;
  bool good = true;
  std::vector<pid_t> players;
  for (int i = 0; i < kPlayers; ++i) {
    pid_t player = fork();
    if (player == 0) _exit(Play(arguments[1], hours, seed + unsigned(i)));
    players.push_back(player);
  }
  for (pid_t player : players) {
    int state = 0;
    waitpid(player, &state, 0);
    if (WIFSIGNALED(state)) std::printf("CRASHED, signal %d\n", WTERMSIG(state));
    good = good && state == 0;
  }
  return good ? 0 : 1;
}
