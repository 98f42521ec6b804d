// A week of players' lives, from the film on (player/week.h):
//
//   week PACKED FOLDER [PLAYERS] [DAYS] [SEED]
//   JOBS=3 week ...       so many side by side
//   MOMENTS=300 week ...  a picture after so many seconds of their lives, each time
//
// Each is a process with a phone of its own. Prints a line a day, and in the end what they found odd, once for each
// cause with how often and to how many it happened. The first ones of each leave a picture in FOLDER, with a frame
// around what it is about; all that a player did stands in its diary there.
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "engine/files.h"
#include "engine/picture.h"
#include "engine/screen.h"
#include "engine/settings.h"
#include "engine/ui/rect_transform.h"
#include "player/content_check.h"
#include "player/week.h"
#include "props/game_server.h"

namespace {

constexpr int kPictures = 2;  // of one cause

// How often each cause was met, by all players; they are processes.
struct Common {
  std::atomic<int> met[65536];
};

std::string WithoutNumbers(const std::string& what) {
  std::string text;
  for (char c : what) {
    if (c >= '0' && c <= '9') c = '#';
    if (c == '\n' || c == '\t') c = ' ';
    if (c != '#' || text.empty() || text.back() != '#') text += c;
  }
  return text.substr(0, 300);
}

void Mark(engine::Picture& picture, const engine::Object* where) {
  if (!where || !where->GetRect() || picture.pixels.empty()) return;
  constexpr uint32_t kInk = 0xffff00ff;
  const engine::Rect rect = where->GetRect()->WorldRect();
  const float scale = 1 / engine::Screen::Get().UnitsPerPixel();
  auto put = [&](float x, float y) {
    const int left = int(x * scale), top = picture.height - 1 - int(y * scale);
    for (int i = 0; i < 9; ++i) {
      const int u = left + i % 3, v = top + i / 3;
      if (u >= 0 && v >= 0 && u < picture.width && v < picture.height) picture.At(u, v) = kInk;
    }
  };
  for (float x = 0; x < rect.width; ++x) put(rect.x + x, rect.y), put(rect.x + x, rect.y + rect.height);
  for (float y = 0; y < rect.height; ++y) put(rect.x, rect.y + y), put(rect.x + rect.width, rect.y + y);
}

std::string FileName(int player, int day, const std::string& what) {
  std::string name = "p" + std::to_string(player) + "_day" + std::to_string(day) + "_";
  for (char c : what.substr(0, 60)) name += std::isalnum(uint8_t(c)) ? c : '_';
  return name + ".png";
}

void Live(const std::string& content, const std::string& folder, int player, int days, unsigned seed, Common& common) {
  const std::string phone = folder + "/phone" + std::to_string(player);
  const std::string other = phone + "other";
  std::filesystem::remove_all(phone), std::filesystem::remove_all(other);
  {
    // Every second one has an account on a game server, and on day 3 uses it from another phone.
    std::unique_ptr<test::GameServer> server;
    Life::Account account;
    if (player % 2 == 0) {
      server = std::make_unique<test::GameServer>();
      for (const std::string& one : {phone, other}) {
        engine::Files files(one);
        engine::Settings stored(files.Path("settings.xml"));
        for (auto& [name, value] : server->Settings()) stored.SetText(name, value);
      }
      account.user = "ann", account.otherPhone = other;
      account.time = [&](int64_t seconds) { server->time = seconds; };
      account.reached = [&](int rooms, int level) {
        server->Change("ann", [&](test::GameServer::Account& ann) {
          ann.rooms = std::max(ann.rooms, uint16_t(rooms)), ann.level = std::max(ann.level, uint16_t(level));
        });
      };
    }
    Life life(content, phone, seed, account);
    // Some look in twice a day for two runs, some three times; some play on as long as they have keys.
    life.sittings = player % 3 ? 3 : 2;
    life.runs = player % 3 == 2 ? 4 : 2;
    std::ofstream found(folder + "/odd.txt", std::ios::app);
    life.onOdd = [&](const Life::Odd& odd) {
      const std::string cause = WithoutNumbers(odd.what);
      std::string file;
      if (common.met[std::hash<std::string>()(cause) % 65536]++ < kPictures) {
        file = FileName(player, odd.day, odd.what);
        engine::Picture picture = odd.play.TakePicture();
        Mark(picture, odd.where);
        if (engine::WriteFile(folder + "/" + file, engine::ToPng(picture))) file += " could not be written";
      }
      found << (cause + "\t" + std::to_string(player) + "\t" + file + "\n") << std::flush;
    };
    std::ofstream diary(folder + "/p" + std::to_string(player) + ".txt");
    life.onDeed = [&](const std::string& deed) { diary << deed << std::endl; };
    const int moments = std::getenv("MOMENTS") ? std::atoi(std::getenv("MOMENTS")) : 0;
    int frame = 0;
    if (moments > 0) {
      life.onFrame = [&](Driver& play) {
        if (++frame % (moments * 60)) return;
        const std::string file = FileName(player, life.day, "at " + std::to_string(frame / 60));
        if (engine::WriteFile(folder + "/" + file, engine::ToPng(play.TakePicture()))) return;
        diary << "picture: " << file << std::endl;
      };
    }
    while (life.day <= days) {
      const std::string line = life.LiveDay();
      std::printf("player %d, %s\n", player, line.c_str());
      std::fflush(stdout);
    }
    if (server) {
      for (const std::string& fault : server->Faults()) found << "the server: " << fault << "\t" << player << "\t\n";
    }
  }
  std::filesystem::remove_all(phone), std::filesystem::remove_all(other);
}

void PrintCauses(const std::string& folder) {
  struct Cause {
    int count = 0;
    std::set<std::string> players;
    std::string pictures;
  };
  std::map<std::string, Cause> causes;
  std::ifstream file(folder + "/odd.txt");
  for (std::string line; std::getline(file, line);) {
    std::istringstream parts(line);
    std::string what, player, picture;
    std::getline(parts, what, '\t'), std::getline(parts, player, '\t'), std::getline(parts, picture);
    Cause& cause = causes[what];
    ++cause.count, cause.players.insert(player);
    if (!picture.empty()) cause.pictures += " " + picture;
  }
  std::vector<std::pair<std::string, Cause>> sorted(causes.begin(), causes.end());
  std::ranges::stable_sort(sorted, std::greater(), [](auto& one) { return one.second.players.size(); });
  std::printf("\n%zu things were odd:\n", sorted.size());
  for (auto& [what, cause] : sorted) {
    std::printf("%5d times, %zu players: %s%s%s\n", cause.count, cause.players.size(), what.c_str(),
                cause.pictures.empty() ? "" : "\n       ", cause.pictures.c_str());
  }
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) return std::fprintf(stderr, "usage: week PACKED FOLDER [PLAYERS] [DAYS] [SEED]\n"), 2;
  if (!ContentFits(arguments[1])) return 1;
  auto number = [&](int place, int usual) { return count > place ? std::atoi(arguments[place]) : usual; };
  const std::string content = arguments[1], folder = arguments[2];
  const int players = number(3, 3), days = number(4, 7), seed = number(5, 1);
  const int jobs = std::getenv("JOBS") ? std::atoi(std::getenv("JOBS")) : 3;
  if (auto fault = engine::MakeFolders(folder)) return std::fprintf(stderr, "%s\n", fault.message().c_str()), 1;
  std::filesystem::remove(folder + "/odd.txt");
  void* shared = mmap(nullptr, sizeof(Common), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (shared == MAP_FAILED) return std::perror("mmap"), 1;
  Common& common = *new (shared) Common;
  std::map<pid_t, int> playing;
  for (int next = 0; next < players || !playing.empty();) {
    if (next < players && int(playing.size()) < jobs) {
      const int player = seed + next++;
      std::fflush(stdout);
      pid_t process = fork();
      if (process == 0) {
        Live(content, folder, player, days, unsigned(player), common);
        std::fflush(stdout);
        _exit(0);
      }
      playing[process] = player;
      continue;
    }
    int state = 0;
    const pid_t ended = wait(&state);
    if (ended < 0) return std::perror("wait"), 1;
    const int player = playing[ended];
    playing.erase(ended);
    if (state == 0) continue;
    std::printf("player %d CRASHED, %s %d\n", player, WIFSIGNALED(state) ? "signal" : "with",
                WIFSIGNALED(state) ? WTERMSIG(state) : WEXITSTATUS(state));
    std::ofstream(folder + "/odd.txt", std::ios::app) << "crashed\t" << player << "\t\n";
  }
  PrintCauses(folder);
  return 0;
}
