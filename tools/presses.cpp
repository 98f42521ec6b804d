// Somebody presses at random for hours of the game's time:
//
//   presses PACKED [HOURS] [SEED] [PLAYERS]
//   NEW=1 presses PACKED ...      each life of the app is that of a new player, who is led through the menu
//   SAVES=FOLDER presses ...      players own what one of the folders there holds, as tools/runs keeps them
//
// 4 players side by side unless told otherwise, each for so many hours: a line for what went wrong, and
// locked_SEED_SESSION.png if somebody could not get out.
//
// Every quarter of an hour or so the app is closed, by the back key or not, or killed at any moment, and goes on with
// what it has saved, which at times is damaged. At times the disk is full, and then a sanitizer's report reaches a pipe
// but no file: presses … 2>&1 | cat > said.txt. Heroes are strong in half of the sessions, so that they come to rooms
// where nobody presses at random otherwise; in two of three, all that can happen to a phone happens to this one.
#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "core/player_prefs.h"
#include "engine/files.h"
#include "player/content_check.h"
#include "player/random_player.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "screens/guide/guide_manager.h"

namespace {

constexpr int kHour = 60 * 60 * 60;  // frames

// What all players have seen; they are processes.
struct Seen {
  int frames = 0, runs = 0, deepest = 0, films = 0, boxes = 0, faults = 0;
  bool ended = false;  // the session, as it should
  bool windows[200] = {}, modes[20000] = {};

  template <size_t kCount>
  static void List(const char* what, const bool (&flags)[kCount]) {
    std::printf("%s", what);
    for (size_t i = 0; i < kCount; ++i) {
      if (flags[i]) std::printf(" %zu", i);
    }
    std::printf("\n");
  }
};

bool newPlayers = std::getenv("NEW");

bool DamagedBefore(int session) { return session % 7 == 6; }  // its save

// What a player begins with.
void CopySave(const std::string& folder, unsigned chance) {
  const char* saves = std::getenv("SAVES");
  if (!saves || std::filesystem::exists(folder)) return;
  std::vector<std::filesystem::path> all;
  for (auto& entry : std::filesystem::directory_iterator(saves)) all.push_back(entry.path());
  std::ranges::sort(all);
  if (all.empty()) return void(std::printf("%s is empty\n", saves));
  std::filesystem::copy(all[chance % all.size()], folder, std::filesystem::copy_options::recursive);
}

// One life of the app.
void Live(const std::string& content, const std::string& folder, int length, unsigned seed, int session, Seen& seen) {
  std::minstd_rand chance(seed * 1000 + unsigned(session));
  bool killed = chance() % 3 == 0;
  Driver play({content, folder, false, 720, 1280}, session % 3 ? Game::Opening::Skipped : Game::Opening::Shown);
  PlayerPrefsEncrypt::SetInt("mainui_battle_state", session % 5 == 4);  // activities
  play.Frames(int(chance() % 150));
  GuideManager::Get().leads = true;
  if (newPlayers) LocalSave::Give({LocalSave::Thing(1020101, 1), LocalSave::Coins(int(chance() % 2) * 60'000)});
  LocalSave::UserInfo_SetKey(20);
  LocalSave::mStage().MaxLevel = std::max(LocalSave::mStage().MaxLevel, 5 * session);  // boxes wait on the way
  if (session % 4 == 3) LocalSave::SetLevel(std::max(LocalSave::GetLevel(), 30));
  RandomPlayer player(play, seed * 1000 + unsigned(session));
  player.strong = session % 2;
  player.rich = session % 4 == 0 || session % 4 == 3;
  player.unlucky = session % 3;
  player.damaged = DamagedBefore(session);
  // Half of the sessions belong to somebody who knows how to play, and is disturbed.
  bool skilled = session % 4 > 1, home = true;
  if (skilled) LocalSave::mStage().CurrentStage = 6;
  if (newPlayers) length = std::min(length, kHour / 20), skilled = false;
  if (killed) length = int(chance() % unsigned(length));
  auto modes = TestPlayer::Modes();
  while (home && player.frames < length) {
    if (skilled) player.Disturb(modes[chance() % modes.size()]);
    home = player.Press(std::min(length - player.frames, skilled ? 60 * 30 : length));
  }
  std::vector<std::string> faults = player.TakeFaults();
  for (const std::string& fault : faults) {
    std::printf("seed %u session %d: %s\n", seed, session, fault.substr(0, 1000).c_str());
  }
  if (!player.locked.pixels.empty()) {
    std::string file = "locked_" + std::to_string(seed) + "_" + std::to_string(session) + ".png";
    if (engine::WriteFile(file, engine::ToPng(player.locked))) std::printf("%s cannot be written\n", file.c_str());
  }
  std::fflush(stdout);
  seen.frames += player.frames + 1, seen.runs += player.runs, seen.films += player.films, seen.boxes += player.boxes;
  seen.deepest = std::max(seen.deepest, player.deepest), seen.faults += int(faults.size());
  for (int window : player.windows) seen.windows[window] = true;
  for (int mode : player.modes) seen.modes[mode] = true;
  seen.ended = true;
  if (killed) kill(getpid(), SIGKILL);
}

// Half a file, other bytes, or none.
void Damage(const std::string& folder, unsigned seed) {
  std::minstd_rand chance(seed);
  std::vector<std::string> names;
  if (engine::ListFiles(folder + "/Save", names) || names.empty()) return;
  std::string path = folder + "/Save/" + names[chance() % names.size()], bytes;
  if (engine::ReadFile(path, bytes) || bytes.empty()) return;
  if (chance() % 2) bytes.resize(chance() % bytes.size());
  for (unsigned i = chance() % 4; i > 0 && !bytes.empty(); --i) bytes[chance() % bytes.size()] = char(chance());
  if (auto error = engine::WriteFile(path, bytes)) std::printf("%s: %s\n", path.c_str(), error.message().c_str());
}

int Play(const std::string& content, float hours, unsigned seed, Seen& all) {
  std::string folder = "/tmp/presses." + std::to_string(getpid());
  void* shared = mmap(nullptr, sizeof(Seen), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (shared == MAP_FAILED) return std::perror("mmap"), 1;
  Seen& seen = *new (shared) Seen;
  int session = 0, faults = 0;
  for (; seen.frames < int(hours * float(kHour)); ++session) {
    seen.ended = false;
    CopySave(folder, seed * 31 + unsigned(session));
    pid_t life = fork();
    if (life == 0) {
      Live(content, folder, std::min(int(hours * float(kHour)) - seen.frames, kHour / 4), seed, session, seen);
      _exit(0);
    }
    int state = 0;
    waitpid(life, &state, 0);
    bool killed = WIFSIGNALED(state) && WTERMSIG(state) == SIGKILL && seen.ended;
    if (state != 0 && !killed) {
      std::printf("seed %u session %d: CRASHED, %s %d\n", seed, session, WIFSIGNALED(state) ? "signal" : "with",
                  WIFSIGNALED(state) ? WTERMSIG(state) : WEXITSTATUS(state));
      std::fflush(stdout);  // or the next life says it again
      ++faults, seen.frames += kHour / 60;
    }
    if (DamagedBefore(session + 1)) Damage(folder, seed * 1000 + unsigned(session));
    if (session % 20 == 19 || newPlayers) std::filesystem::remove_all(folder);  // a new player
  }
  faults += seen.faults;
  std::printf("seed %u: %.1f h in %d sessions, %d runs (room %d at most), %d videos, %d boxes, %d faults\n", seed,
              double(hours), session, seen.runs, seen.deepest, seen.films, seen.boxes, faults);
  std::fflush(stdout);
  std::filesystem::remove_all(folder);
  for (size_t i = 0; i < std::size(seen.windows); ++i) all.windows[i] |= seen.windows[i];
  for (size_t i = 0; i < std::size(seen.modes); ++i) all.modes[i] |= seen.modes[i];
  return faults ? 1 : 0;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) return std::fprintf(stderr, "usage: presses PACKED [HOURS] [SEED] [PLAYERS]\n"), 2;
  if (!ContentFits(arguments[1])) return 1;
  float hours = count > 2 ? float(std::atof(arguments[2])) : 1;
  unsigned seed = count > 3 ? unsigned(std::atoi(arguments[3])) : 1;
  int playing = count > 4 ? std::atoi(arguments[4]) : 4;
  void* shared = mmap(nullptr, sizeof(Seen), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (shared == MAP_FAILED) return std::perror("mmap"), 1;
  Seen& all = *new (shared) Seen;
  bool good = true;
  std::vector<pid_t> players;
  for (int i = 0; i < playing; ++i) {
    pid_t player = fork();
    if (player == 0) _exit(Play(arguments[1], hours, seed + unsigned(i), all));
    players.push_back(player);
  }
  for (pid_t player : players) {
    int state = 0;
    waitpid(player, &state, 0);
    good = good && state == 0;
  }
  Seen::List("windows:", all.windows);
  Seen::List("modes:", all.modes);
  return good ? 0 : 1;
}
