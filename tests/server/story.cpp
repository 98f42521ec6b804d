// Two players with a phone each, and a server on which there is no relying. The phones are processes of their own, so
// that they can be killed at any moment, in the middle of a send too.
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

// What a phone has written down: from there on nobody may lose it.
struct Book {
  std::vector<std::pair<uint32_t, uint32_t>> wins;  // transaction, gold
  size_t runs = 0;
  double played = 0;  // seconds

  explicit Book(const std::string& folder) {
    std::ifstream file(folder + ".book");
    double value = 0;
    for (std::string word; file >> word >> value;) {
      if (word == "played") played += value;
      if (word == "run") ++runs;
      if (word == "win") wins.emplace_back(uint32_t(value), 0), file >> wins.back().second;
    }
  }
};

// What one phone does until it is killed or its time is over.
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
  for (double end = engine::Clock::Get().RealTime() + seconds; engine::Clock::Get().RealTime() < end;) {
    double begun = engine::Clock::Get().RealTime();
    if (!Variable("RUNS").empty() && chance() % 2) {
      TestPlayer player(*phone.game, TestPlayer::Clumsy, chance());
      bool over = player.PlayRun([&](const TestPlayer::Room& room) {
        if (!room.end.empty()) std::printf("%s\n", room.end.c_str());
      });
      book << "played " << engine::Clock::Get().RealTime() - begun << std::endl;
      begun = engine::Clock::Get().RealTime();
      if (!over) return;  // it is stuck: the phone is switched off
      if (LocalSave::Player::Get().thread.Flush()) book << "run 1" << std::endl;
    }
    auto packet = test::Win(int(chance() % 50) * 10 + int(user.size()), chance() % 3 ? 0 : 1010101);
    Vyx::Net::NetManager::SendInternal(packet, Vyx::Net::SendType::eCache);
    if (chance() % 4 == 0) {
      GameProtocol::CDiamondToCoin purchase;
      purchase.m_nTransID = LocalSave::SaveExtra().GetTransID();
      purchase.m_nCoins = 100, purchase.m_nDiamonds = 1;
      Vyx::Net::NetManager::SendInternal(purchase, Vyx::Net::SendType::eForceOnce);
    }
    if (LocalSave::Player::Get().thread.Flush())
      book << "win " << packet.m_nTransID << " " << packet.m_nCoinAmount << std::endl;
    phone.Wait(double(chance() % 300) / 10);
    book << "played " << engine::Clock::Get().RealTime() - begun << std::endl;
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
  bool runs = !Variable("RUNS").empty();
  engine::Files files{""};
  GameServer server;
  struct Player {
    std::string name;
    std::string folder;
    pid_t process = 0;
    int killed = 0;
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
      double left = player.process ? 0 : minutes * 60 - Book(player.folder).played;
      if (left > 0) {
        player.process =
            StartPhone(player.folder + " " + player.name + " " + std::to_string(chance()) + " " + std::to_string(left));
      }
      playing = playing || player.process;
      if (player.process && chance() % (runs ? 300 : 150) == 0) {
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
      Player& player = players[chance() % 2];
      server.Change(player.name, [&](GameServer::Account& account) {
        GameProtocol::CMailInfo mail;
        mail.m_nMailID = uint32_t(account.mails.size()) + 1;
        mail.m_strTitle = player.name;
        account.mails.push_back(mail);
      });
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
    Book book(player.folder);
    for (auto& [number, gold] : book.wins) {
      auto known = account.won.find(number);
      if (known == account.won.end()) {
        ADD_FAILURE() << player.name << " has lost " << number;
      } else {
        EXPECT_EQ(known->second.m_nCoinAmount, gold);
      }
    }
    size_t runsTold = 0;
    for (auto& [number, packet] : account.won) runsTold += packet.m_nExtraInfo != 0;
    EXPECT_GE(runsTold, book.runs);
    EXPECT_LE(account.won.size(), book.wins.size() + book.runs + size_t(2 * player.killed))
        << "won more than there was";
    EXPECT_EQ(LocalSave::GetGold(), account.gold);
    EXPECT_EQ(LocalSave::GetDiamond(), account.diamonds);
    EXPECT_EQ(account.diamonds, 1000 - account.bought.size()) << "paid once for each";
    EXPECT_EQ(LocalSave::Mail().list.size(), account.mails.size());
    for (auto& mail : LocalSave::Mail().list) EXPECT_EQ(mail.m_strTitle, player.name);
    size_t things = 0;
    for (auto& one : LocalSave::Player::Get().equips.list) things += one->RowID != 0;
    EXPECT_EQ(things, account.things.size());
    std::printf("%s: %.0f minutes, %zu wins, %zu runs, %zu purchases, killed %d times, %d repeated, %d logins\n",
                player.name.c_str(), book.played / 60, book.wins.size(), book.runs, account.bought.size(),
                player.killed, account.repeated, account.logins);
  }
  for (const std::string& fault : server.Faults()) ADD_FAILURE() << fault;
}

}  // namespace
