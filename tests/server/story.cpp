// Two players with a phone each, and a server on which there is no relying. The phones are processes of their own, so that
// they can be killed at any moment, in the middle of a send too.
//
// MINUTES=60 plays an hour of the players' time instead of some minutes; RUNS=1 lets them really play their runs.
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <random>

#include "tests/harness/player.h"
#include "tests/server/phone.h"

using test::GameServer, test::Phone;

namespace {

constexpr const char* kPhone = "PHONE";  // folder, player, seed

std::string Variable(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

// What one phone does until it is killed or its time is over. What has been won and saved is written down: from there on
// nobody may lose it.
TEST(Story, OnePhone) {
  if (Variable(kPhone).empty()) GTEST_SKIP() << "the other test starts it";
  std::istringstream given(Variable(kPhone));
  std::string folder, user;
  unsigned seed = 0;
  double seconds = 0;
  given >> folder >> user >> seed >> seconds;
  std::minstd_rand chance(seed);
  std::ofstream book(folder + ".book", std::ios::app);

  Phone phone(folder, {});
  phone.Start();
  if (LocalSave::GetUserID() != user) phone.SignIn(user);
  for (double played = 0; played < seconds;) {
    if (!Variable("RUNS").empty() && chance() % 2) {
      TestPlayer player(*phone.game, TestPlayer::Clumsy, chance());
      int64_t frames = engine::Clock::Get().Frame();
      player.PlayRun([](const TestPlayer::Room&) {});
      played += double(engine::Clock::Get().Frame() - frames) / 60;
      LocalSave::Player::Get().thread.Flush();
      book << "run" << std::endl;
    }
    auto packet = test::Win(int(chance() % 50) * 10 + int(user.size()), chance() % 3 ? 0 : 1010101);
    Vyx::Net::NetManager::SendInternal(packet, Vyx::Net::SendType::eCache);
    if (LocalSave::Player::Get().thread.Flush()) book << packet.m_nTransID << " " << packet.m_nCoinAmount << std::endl;
    double pause = double(chance() % 300) / 10;
    phone.Wait(pause);
    played += pause;
  }
}

pid_t StartPhone(const std::string& phone) {
  pid_t child = fork();
  if (child == 0) {
    setenv(kPhone, phone.c_str(), 1);
    execl("/proc/self/exe", "test_server", "--gtest_filter=Story.OnePhone", "--gtest_brief=1", nullptr);
    _exit(127);
  }
  return child;
}

TEST(Story, TwoPlayersLoseAndDoubleNothingWhateverTheServerDoes) {
  double minutes = std::atof(Variable("MINUTES").c_str());
  if (minutes == 0) minutes = 4;
  constexpr int kLives = 4;
  engine::Files files{""};
  GameServer server;
  struct Player {
    std::string name;
    std::string folder;
    pid_t process = 0;
    int lives = 0, killed = 0;
  } players[] = {{"ann", files.Path("one")}, {"robert", files.Path("two")}};
  for (Player& player : players) Phone(player.folder, server.Settings());

  std::minstd_rand chance(unsigned(minutes) + 5);
  auto nextMood = std::chrono::steady_clock::now();
  for (bool playing = true; playing;) {
    playing = false;
    for (Player& player : players) {
      int status = 0;
      if (player.process && waitpid(player.process, &status, WNOHANG) == player.process) {
        EXPECT_TRUE(WIFSIGNALED(status) || WEXITSTATUS(status) == 0) << player.name;
        player.process = 0;
      }
      if (!player.process && player.lives < kLives) {
        ++player.lives;
        player.process = StartPhone(player.folder + " " + player.name + " " + std::to_string(chance()) + " " +
                             std::to_string(minutes * 60 / kLives));
      }
      playing = playing || player.process;
      if (player.process && player.lives < kLives && chance() % 150 == 0) {
        kill(player.process, SIGKILL);
        ++player.killed;
      }
    }
    if (std::chrono::steady_clock::now() > nextMood) {
      nextMood += std::chrono::milliseconds(100 + chance() % 400);
      int mood = int(chance() % 10);
      if (mood == 9) {  // killed, and started anew
        server.Stop();
        std::this_thread::sleep_for(std::chrono::milliseconds(chance() % 300));
        server.Start();
      }
      server.mood = GameServer::Mood(mood <= GameServer::Breaks ? mood : GameServer::Well);
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }

  server.mood = GameServer::Well;
  for (Player& player : players) {
    Phone phone(player.folder, {});
    phone.Start();
    if (LocalSave::GetUserID() != player.name) phone.SignIn(player.name);
    EXPECT_TRUE(phone.Until(900, [] { return Vyx::Net::NetManager::Get().mNetCache.IsEmpty(); }));
    LocalSave::DoLogin(LocalSave::GameServer::Mode::eUDP, {});
    phone.Wait(10);

    GameServer::Account account = server.Player(player.name);
    std::ifstream book(player.folder + ".book");
    size_t promised = 0, runs = 0, runsTold = 0;
    for (std::string word; book >> word; ++promised) {
      if (word == "run") {
        ++runs;
        continue;
      }
      uint32_t gold = 0;
      book >> gold;
      auto known = account.won.find(uint32_t(std::stoul(word)));
      if (known == account.won.end()) {
        ADD_FAILURE() << player.name << " has lost " << word;
      } else {
        EXPECT_EQ(known->second.m_nCoinAmount, gold);
      }
    }
    for (auto& [number, packet] : account.won) runsTold += packet.m_nExtraInfo != 0;
    EXPECT_GE(runsTold, runs);
    EXPECT_LE(account.won.size(), promised + size_t(player.killed)) << "won more than there was";
    EXPECT_EQ(LocalSave::GetGold(), account.gold);
    size_t things = 0;
    for (auto& one : LocalSave::Player::Get().equips.list) things += !one->Overlying() && one->RowID;
    EXPECT_EQ(things, account.things.size());
    std::printf("%s: %zu wins, %zu runs, killed %d times, %d repeated, %d logins\n", player.name.c_str(), promised, runs,
                player.killed, account.repeated, account.logins);
  }
  for (const std::string& fault : server.Faults()) ADD_FAILURE() << fault;
}

}  // namespace
