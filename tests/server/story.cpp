// Two phones, two players on each, and a server on which there is no relying. The phones are processes of their own, so
// that they can be killed at any moment, in the middle of a send too. Their disks are full at times, and what a killed
// one has left may be damaged.
//
// MINUTES=60 plays an hour of the players' time instead of some minutes; RUNS=1 lets them really play their runs;
// SEED=7 is another hour.
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>

#include "engine/clock.h"
#include "player/player.h"
#include "save/local_save.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "tests/server/phone.h"

using test::GameServer, test::Phone;

namespace {

constexpr const char* kPhone = "PHONE";  // folder, seconds, seed, both players

std::string Variable(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

// What a phone has written down: from there on nobody may lose it.
struct Book {
  struct Win {
    uint32_t number = 0, gold = 0;
    uint64_t account = 0;  // 0: whoever has logged in first
  };
  std::vector<Win> wins;
  size_t runs = 0;
  size_t full = 0;    // wins that no disk would take: they may be told all the same
  double played = 0;  // seconds

  explicit Book(const std::string& folder) {
    std::ifstream file(folder + ".book");
    for (std::string word; file >> word;) {
      double seconds = 0;
      if (word == "played") file >> seconds;
      if (word == "run") ++runs;
      if (word == "full") ++full;
      if (word == "win") wins.emplace_back(), file >> wins.back().number >> wins.back().gold >> wins.back().account;
      played += seconds;
    }
  }
};

// Nothing more fits on it.
void FillDisk(bool full) {
  rlimit limit;
  getrlimit(RLIMIT_FSIZE, &limit);
  limit.rlim_cur = full ? 0 : limit.rlim_max;
  setrlimit(RLIMIT_FSIZE, &limit);
}

// What one phone does until it is killed or its time is over.
TEST(Story, OnePhone) {
  if (Variable(kPhone).empty()) GTEST_SKIP() << "the other test starts it";
  std::istringstream given(Variable(kPhone));
  std::string folder, users[2];
  unsigned seed = 0;
  double seconds = 0;
  given >> folder >> seconds >> seed >> users[0] >> users[1];
  std::minstd_rand chance(seed);
  std::ofstream book(folder + ".book", std::ios::app);
  signal(SIGXFSZ, SIG_IGN);

  Phone phone(folder, {});
  phone.Start();
  phone.Wait(0.1);
  auto now = [] { return engine::Clock::Get().RealTime(); };
  for (double begun = 0, end = now() + seconds; begun < end; book << "played " << now() - begun << std::endl) {
    begun = now();
    // Somebody else takes the phone, whatever is on its way.
    if (LocalSave::GetUserID().empty() || chance() % 10 == 0) phone.SignIn(users[chance() % 2]);
    if (chance() % 3) phone.Wait(double(chance() % 20) / 10);
    if (!Variable("RUNS").empty() && chance() % 2) {
      TestPlayer player(*phone.game, TestPlayer::Clumsy, chance());
      bool over = player.PlayRun([&](const TestPlayer::Room& room) {
        if (!room.end.empty()) std::printf("%s\n", room.end.c_str());
      });
      if (!over) return;  // it is stuck: the phone is switched off
      if (LocalSave::Player::Get().thread.Flush()) book << "run" << std::endl;
    }
    bool full = chance() % 8 == 0;
    if (full) FillDisk(true);
    uint64_t account = LocalSave::GetServerUserID();
    auto packet = test::Win(int(chance() % 50) * 10 + int(users[0].size()), chance() % 3 ? 0 : 1010101);
    Vyx::Net::NetManager::SendInternal(packet, Vyx::Net::SendType::eCache);
    if (chance() % 4 == 0) {
      GameProtocol::CDiamondToCoin purchase;
      purchase.m_nTransID = LocalSave::SaveExtra().GetTransID();
      purchase.m_nCoins = 100, purchase.m_nDiamonds = 1;
      Vyx::Net::NetManager::SendInternal(purchase, Vyx::Net::SendType::eForceOnce);
    }
    if (LocalSave::Player::Get().thread.Flush()) {
      EXPECT_FALSE(full);
      book << "win " << packet.m_nTransID << " " << packet.m_nCoinAmount << " " << account << std::endl;
    }
    phone.Wait(double(chance() % 300) / 10);
    FillDisk(false);
    if (full) book << "full" << std::endl;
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

// Spoils the file of what the phone has not sent yet. What it held may be lost: nobody else knows of it.
void Damage(const std::string& folder, std::minstd_rand& chance) {
  std::error_code none;
  for (auto& file : std::filesystem::directory_iterator(folder + "/Save", none)) {
    if (!file.path().string().ends_with("-netcache.txt")) continue;
    std::fstream bytes(file.path(), std::ios::in | std::ios::out);
    bytes.seekp(long(chance() % file.file_size()));
    bytes << "!";
  }
}

TEST(Story, PlayersLoseAndDoubleNothingWhateverHappens) {
  double minutes = std::atof(Variable("MINUTES").c_str());
  if (minutes == 0) minutes = 4;
  bool runs = !Variable("RUNS").empty();
  engine::Files files{""};
  GameServer server;
  struct Owner {
    std::string users[2];
    std::string folder;
    pid_t process = 0;
    int killed = 0;
    size_t lostRuns = 0;
    std::set<uint32_t> lost = {};  // with a damaged file

    std::string Names() const { return users[0] + " " + users[1]; }
    // Whoever plays before he has signed in: the server knows him by his phone.
    std::string Guest() const {
      std::string id;
      (void)engine::ReadFile(folder + "/device_id", id, 1000);
      return id;
    }
  } owners[] = {{{"ann", "eve"}, files.Path("one")}, {{"robert", "ursula"}, files.Path("two")}};
  for (Owner& owner : owners) Phone(owner.folder, server.Settings());
  auto told = [&](const Owner& owner) {  // all that the server has heard of that phone
    std::map<uint32_t, std::pair<uint64_t, GameProtocol::CReqItemPacket>> all;
    for (const std::string& user : {owner.Guest(), owner.users[0], owner.users[1]}) {
      auto account = server.Player(user);
      for (auto& [number, packet] : account.won) {
        auto [first, isNew] = all.emplace(number, std::pair(account.id, packet));
        EXPECT_TRUE(isNew) << "told for two players: " << number << " " << engine::WriteJson(packet.ToJson()) << "\n"
                           << engine::WriteJson(first->second.second.ToJson());
      }
    }
    return all;
  };
  auto runsIn = [](const auto& all) {
    return size_t(std::count_if(all.begin(), all.end(), [](auto& one) { return one.second.second.m_nExtraInfo != 0; }));
  };

  std::string seed = Variable("SEED");
  std::minstd_rand chance(seed.empty() ? unsigned(minutes) + 5 : unsigned(std::stoul(seed)));
  auto nextMood = std::chrono::steady_clock::now();
  for (bool playing = true; playing;) {
    playing = false;
    for (Owner& owner : owners) {
      int status = 0;
      if (owner.process && waitpid(owner.process, &status, WNOHANG) == owner.process) {
        EXPECT_TRUE(WIFSIGNALED(status) ? WTERMSIG(status) == SIGKILL : WEXITSTATUS(status) == 0) << owner.Names();
        owner.process = 0;
        if (WIFSIGNALED(status) && chance() % 8 == 0) {
          Damage(owner.folder, chance);
          Book book(owner.folder);
          auto all = told(owner);
          for (auto& win : book.wins) {
            if (!all.contains(win.number)) owner.lost.insert(win.number);
          }
          owner.lostRuns = std::max(owner.lostRuns, book.runs - std::min(book.runs, runsIn(all)));
        }
      }
      double left = owner.process ? 0 : minutes * 60 - Book(owner.folder).played;
      if (left > 0) {
        owner.process = StartPhone(owner.folder + " " + std::to_string(left) + " " + std::to_string(chance()) + " " +
                                   owner.Names());
      }
      playing = playing || owner.process;
      if (owner.process && chance() % (runs ? 300 : 150) == 0) {
        kill(owner.process, SIGKILL);
        ++owner.killed;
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
      server.Change(owners[chance() % 2].users[0], [&](GameServer::Account& account) {
        GameProtocol::CMailInfo mail;
        mail.m_nMailID = uint32_t(account.mails.size()) + 1;
        account.mails.push_back(mail);
      });
      server.mood = GameServer::Mood(mood <= GameServer::Breaks ? mood : GameServer::Well);
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }

  server.mood = GameServer::Well;
  for (Owner& owner : owners) {
    // All come once more and tell what they have won. On a phone where they have never been they find all of that; only
    // who comes there first finds nothing new: what is on a phone before its first answer counts.
    const std::string other = owner.folder + "-other", guest = owner.Guest();
    Phone(other, server.Settings());
    Book book(owner.folder);
    std::optional<Phone> phone;
    auto signIn = [&](const std::string& user) {
      phone->SignIn(user);
      EXPECT_TRUE(phone->Until(60, [&] { return LocalSave::GetServerUserID() == server.Player(user).id; })) << user;
      EXPECT_TRUE(phone->Until(900, [] { return Vyx::Net::NetManager::Get().mNetCache.IsEmpty(); }));
      phone->Wait(10);
    };
    phone.emplace(owner.folder, std::map<std::string, std::string>()).Start();
    for (const std::string& user : {guest, owner.users[0], owner.users[1]}) signIn(user);
    phone.reset();
    phone.emplace(other, std::map<std::string, std::string>()).Start();
    signIn("nobody");
    for (const std::string& user : {guest, owner.users[1], owner.users[0]}) {
      signIn(user);
      GameServer::Account account = server.Player(user);
      EXPECT_EQ(LocalSave::GetGold(), account.gold) << user;
      EXPECT_EQ(LocalSave::GetDiamond(), account.diamonds) << user;
      EXPECT_EQ(account.diamonds, 1000 - account.bought.size()) << "paid once for each";
      size_t things = 0;
      for (auto& one : LocalSave::Player::Get().equips.list) things += one->RowID != 0 && one->Count > 0;
      EXPECT_EQ(things, account.things.size()) << user;
    }

    auto all = told(owner);
    for (auto& win : book.wins) {
      auto known = all.find(win.number);
      if (known == all.end()) {
        EXPECT_TRUE(owner.lost.contains(win.number)) << owner.Names() << " have lost " << win.number;
      } else {
        EXPECT_EQ(known->second.second.m_nCoinAmount, win.gold);
        EXPECT_TRUE(!win.account || known->second.first == win.account) << win.number << " was told for somebody else";
      }
    }
    EXPECT_EQ(LocalSave::Mail().list.size(), server.Player(owner.users[0]).mails.size());
    EXPECT_GE(runsIn(all) + owner.lostRuns, book.runs);
    EXPECT_LE(all.size(), book.wins.size() + book.runs + book.full + size_t(2 * owner.killed))
        << "won more than there was";
    std::printf("%s: %.0f minutes, %zu wins, %zu lost with a damaged file, %zu runs, killed %d times\n",
                owner.Names().c_str(), book.played / 60, book.wins.size(), owner.lost.size(), book.runs, owner.killed);
  }
  for (const std::string& fault : server.Faults()) ADD_FAILURE() << fault;
}

}  // namespace
