// The client of the game server, in the whole game, against a server that is well or not.
#include <filesystem>

#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "core/game_mode.h"
#include "core/text.h"
#include "engine/log.h"
#include "modes/run_prize.h"
#include "player/player.h"
#include "save/equips.h"
#include "save/local_save.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "tests/server/phone.h"
#include "ui/window_ui.h"

namespace Vyx::Net {
namespace {

using namespace GameProtocol;
using LocalSave::GetServerUserID;
using test::GameServer, test::Phone, test::Win;

constexpr int kSword = 1010101;  // a thing that is never stacked

// The order of the members matters: the phone is built from the folder's path and the server's
// settings, so both have to exist before it and outlive it.
struct ClientTest : testing::Test {
  engine::Files folder{""};
  GameServer server;
  Phone phone{folder.Path("phone"), server.Settings()};
  // A copy, so that a test can take a value out while it deliberately uses another one. The
  // listener below fails the test as soon as a logged line contains one of these values.
  std::map<std::string, std::string> secrets = server.Settings();
  int log = engine::AddLogListener([this](std::string_view line, auto, auto, bool) {
    for (auto& [name, value] : secrets) EXPECT_EQ(line.find(value), line.npos) << name << " is logged: " << line;
  });

  // The phone quits first, while the listener and the server are still there for whatever it does
  // on its way out. What the server found wrong with the requests is reported here, so each test
  // checks that without asking.
  ~ClientTest() override {
    phone.Quit();
    engine::RemoveLogListener(log);
    for (const std::string& fault : server.Faults()) ADD_FAILURE() << fault;
  }
  void StartAs(const std::string& user) {
    phone.Start();
    phone.SignIn(user);
    // Having an id isn't enough. The requests of the start must be over as well, or they would
    // disturb tests that count logins and requests afterwards.
    ASSERT_TRUE(phone.Until(20, [&] { return GetServerUserID() != 0 && !phone.Sends(); }));
  }
  static bool Empty() { return NetManager::Get().mNetCache.IsEmpty(); }
  // Sends it and keeps the answer.
  std::shared_ptr<std::optional<NetResponse>> Send(auto packet, SendType type) {
    // The callback shares the answer, since it may be called long after a test has dropped its own
    // pointer, as the tests that ignore the result do.
    auto answer = std::make_shared<std::optional<NetResponse>>();
    NetManager::SendInternal(packet, type, [answer](const NetResponse& response) {
      EXPECT_FALSE(*answer) << "answered twice";
      *answer = response;
    });
    // Callers may rely on the callback coming after SendInternal has returned, even when the send
    // fails.
    EXPECT_FALSE(*answer) << "never at once";
    return answer;
  }
};

TEST_F(ClientTest, WhatWasWonReachesTheServerOnce) {
  StartAs("ann");
  EXPECT_EQ(GetServerUserID(), server.Player("ann").id);
  auto answer = Send(Win(120, kSword), SendType::eCache);
  ASSERT_TRUE(phone.Until(20, [&] { return answer->has_value(); }));
  EXPECT_TRUE((*answer)->Get<CRespItemPacket>());
  auto player = server.Player("ann");
  EXPECT_EQ(player.gold, 120u);
  ASSERT_EQ(player.things.size(), 2u) << "the first weapon, and this one";
  for (auto& [name, thing] : player.things) {
    if (thing.m_nEquipID != kSword) continue;
    // The unique ID is made on the phone and stays the same, so it is what finds the sword again.
    // The row ID is the server's and is filled in from the answer.
    LocalSave::EquipRef sword = LocalSave::GetEquipByUniqueID(name);
    ASSERT_TRUE(sword);
    EXPECT_EQ(sword->RowID, thing.m_nRowID) << "it bears the server's name now";
  }
  // The queue in memory is empty before its file is. The wait gives the file time to follow.
  phone.Wait(3);
  EXPECT_TRUE(Empty());
  EXPECT_NE(phone.Queue(GetServerUserID()).find("\"mList\":[]"), std::string::npos);
}

TEST_F(ClientTest, NobodyIsThereWithoutAServerNameAndNothingIsKept) {
  phone.Start();
  engine::Settings::Get().SetText(NetConfig::kHost, "");
  // Even a win sent with eCache is answered as timed out within a second and isn't queued, as long
  // as no host is set.
  auto answer = Send(Win(5), SendType::eCache);
  phone.Wait(1);
  ASSERT_TRUE(answer->has_value());
  EXPECT_TRUE((*answer)->IsTimeOut());
  EXPECT_TRUE(Empty());
}

TEST_F(ClientTest, ASilentServerIsToldLater) {
  StartAs("ann");
  server.mood = GameServer::Deaf;
  auto answer = Send(Win(7), SendType::eCache);
  // The two waits lie on either side of the limit of 20 seconds: after 19 there is no answer yet,
  // after 20.2 there must be one.
  phone.Wait(19);
  EXPECT_FALSE(answer->has_value());
  EXPECT_FALSE(Empty()) << "what is on its way isn't forgotten";
  EXPECT_NE(phone.Queue(GetServerUserID()).find("\"m_nCoinAmount\":7"), std::string::npos);
  phone.Wait(1.2);
  ASSERT_TRUE(answer->has_value());
  EXPECT_TRUE((*answer)->IsTimeOut());
  // Counted before the server recovers, so that the login which follows the late delivery can be
  // told from the earlier ones.
  int logins = server.Player("ann").logins;
  server.mood = GameServer::Well;
  ASSERT_TRUE(phone.Until(60, [&] { return server.Player("ann").gold == 7; }));
  ASSERT_TRUE(phone.Until(5, [&] { return server.Player("ann").logins > logins; })) << "then the account is compared";
  EXPECT_TRUE(Empty());
}

TEST_F(ClientTest, ARefusalIsTriedAgainMoreAndMoreSeldom) {
  StartAs("ann");
  server.mood = GameServer::Refuses;
  // Two wins end up in the queue, yet the limits below are for both together. After the pauses of
  // 10, 20, 40, 80 and 160 s, 310 s are over, so about five tries fit into 600 s. If each win were
  // tried on its own schedule, there would be about ten.
  for (int form : {1, 2}) {
    auto answer = Send(Win(7), SendType::eCache);
    ASSERT_TRUE(phone.Until(20, [&] { return answer->has_value(); }));
    ASSERT_TRUE((*answer)->error) << form;
    EXPECT_EQ((*answer)->error->m_nStatusCode, 2);
    EXPECT_FALSE((*answer)->Get<CRespItemPacket>());
  }
  int before = server.Types()[MSG_REQ_ITEM_PACKET];
  phone.Wait(600);
  int tries = server.Types()[MSG_REQ_ITEM_PACKET] - before;
  EXPECT_GE(tries, 5);
  EXPECT_LE(tries, 8) << "10, 20, 40, 80, 160, 300 s apart";
  server.mood = GameServer::Well;
  // The longest pause is 300 s, so within 310 s the next try must have come. Both wins arrive, 7
  // and 7.
  ASSERT_TRUE(phone.Until(310, [&] { return Empty(); }));
  EXPECT_EQ(server.Player("ann").gold, 14u);
}

// After 21 times, which an outage of an hour was enough for, the server never heard of the run.
TEST_F(ClientTest, WhatIsRefusedTooOftenRestsUntilTheNextStartAndAnOutageIsNoRefusal) {
  StartAs("ann");
  server.mood = GameServer::Breaks;
  auto answer = Send(Win(7), SendType::eCache);
  ASSERT_TRUE(phone.Until(60, [&] { return answer->has_value(); }));
  // A broken answer doesn't raise the count. Only a refusal by the server does, so an outage can't
  // use up a win's tries.
  EXPECT_NE(phone.Queue(GetServerUserID()).find("\"trycount\":0"), std::string::npos);
  server.mood = GameServer::Well;
  ASSERT_TRUE(phone.Until(60, [&] { return Empty() && !phone.Sends(); }));
  EXPECT_EQ(server.Player("ann").gold, 7u);

  auto refused = std::make_shared<NetCacheOne>();
  refused->sendcode = MSG_REQ_ITEM_PACKET;
  // Setting the count by hand reaches the limit without sitting through all the pauses.
  refused->trycount = 20;
  refused->data = std::make_shared<CReqItemPacket>(Win(5));
  refused->serveruserid = GetServerUserID();
  NetManager::Get().mNetCache.Add(refused, true);
  // An entry that has used up its tries no longer counts as waiting, but it is still kept: after
  // the restart its 5 arrive and make 12 of the 7.
  EXPECT_TRUE(Empty()) << "nobody waits for it";
  phone.Wait(15);
  EXPECT_EQ(server.Player("ann").gold, 7u);
  phone.Quit();
  phone.Start();
  EXPECT_TRUE(phone.Until(60, [&] { return server.Player("ann").gold == 12; }));
}

// Each new try began the 20 seconds anew: the player stood behind the mask for minutes.
TEST_F(ClientTest, NobodyIsHeldUpForMoreThanTwentySeconds) {
  StartAs("ann");
  server.mood = GameServer::Deaf;
  auto forced = Send(CDiamondToCoin(), SendType::eForceOnce);
  phone.Wait(15);
  int before = server.requests;
  // Breaking the connection provokes a new try in the middle of the wait. By then 15 seconds are
  // gone, and 18 to 19 after the next wait, so an answer within another 2.5 s shows that the limit
  // runs from the first try. Counted anew, it would come at about 35 s.
  server.mood = GameServer::Breaks;
  ASSERT_TRUE(phone.Until(1, [&] { return server.requests > before; }));
  server.mood = GameServer::Deaf;
  phone.Wait(3);
  EXPECT_FALSE(forced->has_value());
  EXPECT_TRUE(phone.Until(2.5, [&] { return forced->has_value(); }));
  phone.Wait(0.5);
  EXPECT_FALSE(Open(WindowID_Mask));
}

TEST_F(ClientTest, NonsenseEndsInTheDefinedWay) {
  StartAs("ann");
  for (auto mood : {GameServer::Babbles, GameServer::Breaks, GameServer::Forgets}) {
    // The server counts requests of every sort, so the client must be idle before the count
    // starts, or the 11 below would be off.
    ASSERT_TRUE(phone.Until(60, [&] { return !phone.Sends(); }));
    server.mood = mood;
    int before = server.requests;
    auto forced = Send(CDiamondToCoin(), SendType::eForceOnce);
    // The mask is opened a moment after the send, not within it.
    phone.Wait(0.05);
    EXPECT_TRUE(Open(WindowID_Mask));
    ASSERT_TRUE(phone.Until(30, [&] { return forced->has_value(); })) << mood;
    EXPECT_TRUE((*forced)->IsTimeOut());
    EXPECT_EQ(server.requests - before, 11) << "once, and ten times again";
    phone.Wait(1);
    EXPECT_FALSE(Open(WindowID_Mask));
  }
}

TEST_F(ClientTest, AnotherCertificateIsNobody) {
  StartAs("ann");
  for (const char* pin : {NetConfig::kPublicKey, NetConfig::kFingerprint}) {
    int before = server.requests;
    std::string right = engine::Settings::Get().GetText(pin);
    secrets.erase(pin);  // what was shown instead is told
    // An empty pin must not mean that no pin is checked, and a single wrong letter at the end must
    // be enough to refuse.
    for (std::string wrong : {std::string(), right.substr(0, right.size() - 1) + "x"}) {
      engine::Settings::Get().SetText(pin, wrong);
      auto answer = Send(CUserLoginPacket(), SendType::eUDP);
      ASSERT_TRUE(phone.Until(30, [&] { return answer->has_value(); }));
    }
    engine::Settings::Get().SetText(pin, right);
    secrets[pin] = right;
    // The connection is given up before a request goes out, so the server has not even counted
    // one.
    EXPECT_EQ(server.requests, before);
  }
}

TEST_F(ClientTest, QuittingInMidSendLosesAndDoublesNothing) {
  StartAs("ann");
  // A deaf server never took the win in, while a forgetful one did and lost the answer. The first
  // needs it sent again after the restart, the second must recognise it, and the gold has to rise
  // by exactly 10 in both cases.
  for (auto mood : {GameServer::Deaf, GameServer::Forgets}) {
    uint32_t gold = server.Player("ann").gold;
    server.mood = mood;
    Send(Win(10, kSword), SendType::eCache);
    // Long enough for the request to be on its way, too short for it to time out.
    phone.Wait(0.5);
    phone.Quit();
    server.mood = GameServer::Well;
    phone.Start();
    ASSERT_TRUE(phone.Until(60, [&] { return Empty(); }));
    EXPECT_EQ(server.Player("ann").gold, gold + 10);
    phone.Wait(5);
    EXPECT_EQ(LocalSave::GetGold(), gold + 10) << "the server has answered a login since";
  }
  // The first weapon and one sword for each mood.
  EXPECT_EQ(server.Player("ann").things.size(), 3u);
  size_t swords = 0;
  for (auto& one : LocalSave::Player::Get().equips.list) swords += one->EquipID == kSword;
  EXPECT_EQ(swords, 2u);
}

TEST_F(ClientTest, ALoginMeanwhileLeavesNewThingsWhereTheyAre) {
  StartAs("ann");
  for (auto mood : {GameServer::Refuses, GameServer::Forgets}) {  // the server doesn't know the sword, or does already
    server.mood = mood;
    auto packet = Win(1, kSword);
    // Win has already put the sword into the phone's save, so it is found here before anything is
    // sent.
    LocalSave::EquipRef sword = LocalSave::GetEquipByUniqueID(packet.arrayEquipItems[0].m_nUniqueID);
    ASSERT_TRUE(sword);
    // Wearing it is known only to the phone so far. If the login replaced the list by the
    // server's, this would be lost even where the sword itself came back.
    LocalSave::EquipWear(*sword, 0);
    auto answer = Send(packet, SendType::eCache);
    ASSERT_TRUE(phone.Until(30, [&] { return answer->has_value(); }));
    server.mood = GameServer::Well;
    int logins = server.Player("ann").logins;
    phone.SignIn("ann");
    ASSERT_TRUE(phone.Until(30, [&] { return server.Player("ann").logins > logins && !phone.Sends(); }));
    ASSERT_TRUE(phone.Until(60, [&] { return Empty() && !phone.Sends(); }));
    phone.Wait(5);
    // Looked up again by its unique ID, because the login may have put another object in its
    // place.
    sword = LocalSave::GetEquipByUniqueID(packet.arrayEquipItems[0].m_nUniqueID);
    ASSERT_TRUE(sword) << mood;
    EXPECT_TRUE(sword->IsWear()) << mood;
    EXPECT_NE(sword->RowID, 0u);
  }
  EXPECT_EQ(LocalSave::Player::Get().equips.list.size(), 3u);
}

// An answer that was older than the sword took it away.
TEST_F(ClientTest, AnOldAnswerDoesNotCount) {
  StartAs("ann");
  int logins = server.Player("ann").logins;
  server.mood = GameServer::Late;
  phone.SignIn("ann");
  // The server has taken the login in, but its answer is still to come. The sword is won in
  // between, so the answer describes an account without it.
  ASSERT_TRUE(phone.Until(30, [&] { return server.Player("ann").logins > logins; }));
  server.mood = GameServer::Well;
  auto packet = Win(1, kSword);
  auto answer = Send(packet, SendType::eCache);
  ASSERT_TRUE(phone.Until(30, [&] { return answer->has_value(); }));
  ASSERT_TRUE(phone.Until(60, [&] { return !phone.Sends(); }));
  EXPECT_TRUE(LocalSave::GetEquipByUniqueID(packet.arrayEquipItems[0].m_nUniqueID));
  EXPECT_EQ(LocalSave::GetGold(), 1);
}

TEST_F(ClientTest, EachAccountHasItsOwnQueue) {
  phone.Start();
  // Without a network no login can give the player an id, so the win below has to go into the
  // queue of id 0.
  engine::Device::Get().reachability = [] { return engine::Reachability::None; };
  phone.Wait(2);  // what the start had to say is over
  LocalSave::SetUserID(LocalSave::LoginType::eGP, "ann", "Ann");
  LocalSave::SetServerUserID(0);
  phone.Wait(1);
  Send(Win(3), SendType::eCache);
  phone.Wait(3);
  EXPECT_NE(phone.Queue(0).find("\"m_nCoinAmount\":3"), std::string::npos) << "before the first login";
  uint64_t ann = 0;
  // Change makes the account if there is none, so her id, and with it the name of her file, is
  // known before she logs in.
  server.Change("ann", [&](auto& account) { ann = account.id; });
  std::string full = FileUtils::Get().GetFullPath(NetCaches::GetFileName(ann)) + ".new";
  // A directory under the name that the new file is first written to makes each write fail until
  // it is removed.
  ASSERT_TRUE(std::filesystem::create_directory(full)) << "her file cannot be written for a while";
  engine::Device::Get().reachability = [] { return engine::Reachability::Local; };
  ASSERT_TRUE(phone.Until(60, [&] { return GetServerUserID() == ann; }));
  phone.Wait(20);
  // The win may be sent only after it is in her own file. Until then it stands in the file of id
  // 0, which whoever logs in next would inherit.
  EXPECT_EQ(server.Player("ann").gold, 0u) << "after a sudden end the next to log in would get it too";
  std::filesystem::remove(full);
  ASSERT_TRUE(phone.Until(60, [&] { return server.Player("ann").gold == 3; }));
  phone.Wait(5);
  // Once the win has moved to her queue, the file of id 0 has to go, or it would be counted again
  // for somebody else.
  EXPECT_FALSE(engine::FileExists(FileUtils::Get().GetFullPath(NetCaches::GetFileName(0))));

  // One of Ann's wins waits, another one is on its way, when Bob takes the phone.
  server.mood = GameServer::Refuses;
  // The 4 is refused and waits for its next try, the 5 is still unanswered when the account
  // changes. Neither can be written to her file at that moment, since the directory is in the way
  // again.
  Send(Win(4), SendType::eCache);
  phone.Wait(2);
  server.mood = GameServer::Deaf;
  ASSERT_TRUE(LocalSave::Player::Get().thread.Flush()) << "it is not just being written";
  ASSERT_TRUE(std::filesystem::create_directory(full));
  Send(Win(5), SendType::eCache);
  phone.Wait(1);
  ASSERT_FALSE(Empty());
  // Changing the id changes the queue at once. Bob's is empty and stays so, even when the answer
  // to Ann's last request runs into its limit.
  server.Change("bob", [](auto& bob) { LocalSave::SetServerUserID(bob.id); });
  EXPECT_TRUE(Empty());
  phone.Wait(25);
  EXPECT_TRUE(Empty());
  std::filesystem::remove(full);
  server.mood = GameServer::Well;
  phone.SignIn("bob");
  ASSERT_TRUE(phone.Until(20, [&] { return LocalSave::GetServerUserName() == "bob"; }));
  Send(Win(50), SendType::eCache);
  phone.Wait(60);
  EXPECT_EQ(server.Player("bob").gold, 50u);
  EXPECT_EQ(server.Player("ann").gold, 3u);
  for (const char* gold : {"\"m_nCoinAmount\":4", "\"m_nCoinAmount\":5"}) {
    EXPECT_NE(phone.Queue(ann).find(gold), std::string::npos);
  }

  phone.Quit();
  phone.Start();
  phone.SignIn("ann");
  // 3 from before, and the 4 and 5 that waited in her file while Bob played.
  ASSERT_TRUE(phone.Until(60, [&] { return server.Player("ann").gold == 12; }));
  EXPECT_EQ(server.Player("bob").gold, 50u);
  EXPECT_TRUE(phone.Until(10, [] { return LocalSave::GetGold() == 12; })) << "what she had won here comes along";
}

// The server counted it for who had just signed in, and again for who was the first to be logged in.
TEST_F(ClientTest, BeforeTheFirstLoginNothingIsTold) {
  // Only logins go unheard, so a win that was sent too early would be counted, and would show up
  // in Ann's account.
  server.deafTo = MSG_REQ_USER_LOGIN;
  phone.Start();
  phone.SignIn("ann");
  Send(Win(3), SendType::eCache);
  phone.Wait(5);
  server.deafTo = 0;
  phone.SignIn("bob");
  ASSERT_TRUE(phone.Until(60, [&] { return server.Player("bob").gold == 3; }));
  EXPECT_TRUE(server.Player("ann").won.empty());
}

// The phone went off when the account was on disk, and the settings were not: they had its name.
TEST_F(ClientTest, ASuddenEndDoesNotPartAnAccountFromItsName) {
  std::string settings = folder.Path("phone") + "/settings.xml", before;
  // These are the settings from before the first start. Written back after the quit, they leave an
  // account on disk whose name the settings don't know.
  ASSERT_FALSE(engine::ReadFile(settings, before, 1 << 20));
  phone.Start();
  ASSERT_TRUE(phone.Until(20, [&] { return GetServerUserID() != 0; }));
  std::string guest = engine::Device::Get().Id();
  phone.Quit();
  ASSERT_FALSE(engine::WriteFile(settings, before));
  server.deafTo = MSG_REQ_USER_LOGIN;
  phone.Start();
  phone.SignIn("ann");
  Send(Win(5), SendType::eCache);
  // The win belongs to the account that is on disk, the guest's, although Ann has signed in
  // meanwhile and can't be logged in.
  EXPECT_TRUE(phone.Until(30, [&] { return server.Player(guest).gold == 5; }));
  EXPECT_TRUE(server.Player("ann").won.empty());
}

// It went out under the new player's name with the old one's token.
TEST_F(ClientTest, UntilTheServerKnowsTheNewPlayerEverythingIsTheOldOnes) {
  StartAs("ann");
  server.deafTo = MSG_REQ_USER_LOGIN;
  phone.SignIn("bob");
  phone.Wait(1);
  Send(Win(5), SendType::eCache);
  ASSERT_TRUE(phone.Until(30, [&] { return !server.Player("ann").won.empty(); }));
  phone.Quit();  // before the server has said who he is
  phone.Start();
  // The restart must not turn the pending sign-in into a change of player: this win still goes to
  // Ann, 5 and 6 making 11.
  Send(Win(6), SendType::eCache);
  ASSERT_TRUE(phone.Until(30, [&] { return server.Player("ann").gold == 11; }));
  server.deafTo = 0;
  phone.SignIn("bob");
  ASSERT_TRUE(phone.Until(30, [&] { return GetServerUserID() == server.Player("bob").id; }));
  Send(Win(7), SendType::eCache);
  ASSERT_TRUE(phone.Until(30, [&] { return server.Player("bob").gold == 7; }));
  EXPECT_EQ(server.Player("ann").gold, 11u);
}

// The server had answered a login before it heard of the win: the gold was gone until the next one.
TEST_F(ClientTest, ALoginThatOvertakesAWinTakesNothing) {
  StartAs("ann");
  // The win stays on its way while logins are answered, so the answer says 0 gold. The 7 still has
  // to be added to it, and must not be added a second time once the server has counted it.
  server.deafTo = MSG_REQ_ITEM_PACKET;
  Send(Win(7), SendType::eCache);
  int logins = server.Player("ann").logins;
  phone.SignIn("ann");
  ASSERT_TRUE(phone.Until(20, [&] { return server.Player("ann").logins > logins; }));
  phone.Wait(2);
  EXPECT_EQ(LocalSave::GetGold(), 7);
  server.deafTo = 0;
  ASSERT_TRUE(phone.Until(60, [&] { return server.Player("ann").gold == 7 && Empty(); }));
  phone.Wait(2);
  EXPECT_EQ(LocalSave::GetGold(), 7);
}

// A login between the result and the way out counted the run's gold twice.
TEST_F(ClientTest, ARunIsToldWhenItIsOverAndALoginChangesNothingOfIt) {
  StartAs("ann");
  TestPlayer player(*phone.game, TestPlayer::Clumsy);
  // The function is called after each room. Its end is empty until the run is over, so the checks
  // happen once, between the result and the way out.
  ASSERT_TRUE(player.PlayRun([&](const TestPlayer::Room& room) {
    if (room.end.empty()) return;
    EXPECT_TRUE(phone.Until(30, [&] { return !server.Player("ann").won.empty(); }));
    // This gold exists on the server alone. If it turned up on the phone, the login's answer would
    // have been applied in the middle of the run.
    server.Change("ann", [](auto& ann) { ann.gold += 100'000; });
    phone.Wait(5);
    int64_t gold = LocalSave::GetGold();
    phone.SignIn("ann");
    phone.Wait(5);
    EXPECT_EQ(LocalSave::GetGold(), gold);
  }));
  auto ann = server.Player("ann");
  ASSERT_EQ(ann.won.size(), 1u);
  EXPECT_EQ(ann.won.begin()->second.m_nPacketType, CReqItemPacket::EBattleType);
  EXPECT_GT(ann.won.begin()->second.m_nExtraInfo, 0u);
  phone.Wait(20);
  EXPECT_GE(LocalSave::GetGold(), ann.won.begin()->second.m_nCoinAmount);
  EXPECT_LT(LocalSave::GetGold(), 100'000);
}

TEST_F(ClientTest, AReturningPlayersGameComesWhenTheRunIsOver) {
  server.deafTo = MSG_REQ_USER_LOGIN;
  phone.Start();
  // The account is filled in under the device's id while logins go unheard, so the phone starts
  // its run without knowing of it.
  server.Change(engine::Device::Get().Id(), [](auto& old) { old.gold = 100'000, old.rooms = 30, old.level = 9; });
  phone.Wait(1);
  TestPlayer player(*phone.game, TestPlayer::Clumsy);
  ASSERT_TRUE(player.PlayRun([&](const TestPlayer::Room& room) {
    // From the first room on logins are answered, so the account arrives while the run is still
    // going and has to wait for its end.
    server.deafTo = 0;
    if (room.end.empty()) return;
    phone.Wait(25);
    EXPECT_LT(LocalSave::GetGold(), 100'000);
  }));
  ASSERT_TRUE(phone.Until(60, [] { return LocalSave::GetGold() >= 100'000; }));
  EXPECT_GE(LocalSave::GetLevel(), 9);
  ASSERT_TRUE(phone.Until(60, [] { return Empty() && !Phone::Sends(); }));
  phone.Wait(5);
  EXPECT_EQ(LocalSave::GetGold(), server.Player(engine::Device::Get().Id()).gold) << "with what that run has brought";
}

// Their rooms were told as if they were the chapter's. The server took the player for further than anybody was, and
// whoever signed in again after somebody else lost what the menu had sold and raised.
TEST_F(ClientTest, EventsAndWantedBossesBringNobodyFurther) {
  StartAs("ann");
  BattleModuleData& run = BattleModuleData::Get();
  // Pays out a run without playing it. PayRun reads mode, source and rooms from the shared run
  // data, so these are set first, and PutBack clears up for the next one.
  auto play = [&](int mode, BattleSource source, bool wanted, int rooms) {
    run.Reset();
    run.SetMode(mode, source);
    BattleHub::Get().challenge = wanted;
    run.SetLayer(rooms);
    PayRun();
    run.PutBack();
  };
  play(GameMode::eLevel, BattleSource::eWorld, false, 20);
  EXPECT_EQ(LocalSave::Stage_GetStage(), 2);
  LocalSave::mHeroData().UnlockHero(1002);
  play(GameMode::eGold1, BattleSource::eActivity, false, 9);
  play(GameMode::eLevel, BattleSource::eWorld, true, 1);
  ASSERT_TRUE(phone.Until(60, [&] { return server.Player("ann").won.size() == 3 && Empty() && !phone.Sends(); }));
  // Three wins arrived, but only the 20 rooms of the chapter count. The 9 of the event and the 1
  // of the wanted boss add nothing.
  EXPECT_EQ(server.Player("ann").rooms, 20);
  for (const char* user : {"bob", "ann"}) {
    phone.SignIn(user);
    ASSERT_TRUE(phone.Until(20, [&] { return GetServerUserID() == server.Player(user).id; }));
    // One side has to be a std::string, since two char pointers would be compared by address.
    EXPECT_EQ(LocalSave::mHeroData().IsUnlock(1002), user == std::string("ann"));
  }
}

// It counted as another account: the whole game was gone, and the next answer brought a new one.
TEST_F(ClientTest, AnAnswerWithoutAnAccountTakesNothing) {
  StartAs("ann");
  const uint64_t ann = GetServerUserID();
  LocalSave::UserInfo_SetGold(4321);
  LocalSave::mStage().UpdateMaxLevel(12);
  // The id and the gold show that the account is still there, the closed loading window that the
  // game wasn't begun anew.
  auto here = [&] { return GetServerUserID() == ann && LocalSave::GetGold() == 4321 && !Open(WindowID_BattleLoad); };
  server.mood = GameServer::Unnamed;
  // Three ways to a login: signing in again, a restart, and an answer that does name the account.
  // The last one must not bring back older values either.
  for (auto& again :
       std::vector<std::function<void()>>{[&] { phone.SignIn("ann"); }, [&] { phone.Quit(), phone.Start(); },
                                          [&] { server.mood = GameServer::Well, phone.SignIn("ann"); }}) {
    const int logins = server.Player("ann").logins;
    again();
    ASSERT_TRUE(phone.Until(20, [&] { return server.Player("ann").logins > logins && !phone.Sends(); }));
    EXPECT_TRUE(here());
    EXPECT_EQ(LocalSave::mStage().MaxLevel, 12);
  }
}

// Whatever the menu had sold, paid and raised was undone by the next login, in the middle of a run too.
TEST_F(ClientTest, ALoginTakesNothingBack) {
  using namespace LocalSave;
  using TableTool::DropData, TableTool::PropType;
  constexpr int kSpear = 1010401, kStones = 30101;
  StartAs("ann");
  for (int i = 0; i < 3; ++i) Send(Win(1000, kSword), SendType::eCache);
  ASSERT_TRUE(phone.Until(60, [&] { return Empty() && !phone.Sends(); }));
  std::vector<EquipRef> swords;
  std::ranges::copy_if(Player::Get().equips.list, std::back_inserter(swords),
                       [](auto& one) { return one->EquipID == kSword; });
  ASSERT_EQ(swords.size(), 3u);

  swords[0]->QualityUp();  // three are fused, and the new one is raised
  Equip_Remove(swords[1]->UniqueID), Equip_Remove(swords[2]->UniqueID);
  for (int i = 0; i < 6; ++i) EquipLevelUp(*swords[0]);
  Give({DropData(PropType::eEquip, kStones, 5)});
  UpdatePropByIDNumber(kStones, -5);
  Modify_Gold(-700), Modify_Diamond(500), Modify_Diamond(-300), Modify_RebornCount(1);
  Card_GetRandom();
  GiveLevels(2);
  mStage().UpdateMaxLevel(12);
  Stage_GetNextEnd();
  mGuideData().check_diamondbox_first_open();
  for (auto type : {BoxChoose_DiamondNormal, BoxChoose_DiamondLarge}) SetTimeBoxTime(type, 1'615'000'000);
  Modify_TimeBoxCount(BoxChoose_DiamondNormal, 1, false);
  Modify_DiamondExtraCount(BoxChoose_DiamondLarge, 2);
  mHarvest().Unlock();
  ASSERT_TRUE(phone.game->BeginRun()) << "for some keys";
  ASSERT_TRUE(phone.Until(20, [] { return GameLogic::Self() && !Open(WindowID_BattleLoad); }));
  Give({DropData(PropType::eEquip, kSpear, 1)});  // the merchant's
  EquipWear(*GetPropByID(kSpear), 0);

  auto save = [] {
    SaveData data = Data();
    // Set to zero on both sides of the comparison, so that a change in it can't fail the test.
    data.userInfo.AdKeyCount = 0;  // the rest of the day's videos is the server's business
    // One line for each store and each piece of equipment, so that a failure names the one that
    // changed.
    std::vector<std::string> all;
    engine::Json stores = engine::JsonFrom(data);
    for (auto& [store, json] : stores.Members()) all.push_back(store + " " + engine::WriteJson(json));
    for (auto& one : Player::Get().equips.list) {
      all.push_back(Vyx::Util::Utils::FormatString("{0}: {1} level {2}, {3} times, in slot {4}", one->UniqueID,
                                                   one->EquipID, one->Level, one->Count, one->WearIndex));
    }
    return all;
  };
  ASSERT_TRUE(phone.Until(60, [&] { return Empty() && !phone.Sends(); }));
  std::vector<std::string> before = save(), after;
  // The second login starts from what the first one left, which shows errors that only add up.
  for (int login : {1, 2}) {
    int logins = server.Player("ann").logins;
    phone.SignIn("ann");
    ASSERT_TRUE(phone.Until(20, [&] { return server.Player("ann").logins > logins && !phone.Sends(); }));
    after = save();
    // This has to be an assertion: the loop below reads both lists by the same index and would run
    // past the end of the shorter one.
    ASSERT_EQ(after.size(), before.size()) << login;
    for (size_t i = 0; i < after.size(); ++i) EXPECT_EQ(after[i], before[i]) << login;
  }
  EXPECT_EQ(GetPropByID(kSpear)->WearIndex, 0);
}

TEST_F(ClientTest, MailsAndSystemsAreToldToo) {
  CMailInfo mail;
  mail.m_nMailID = 9;
  mail.m_strTitle = "你好";
  // The mail is there before the first login, so it must come to the phone without a further step
  // by the player.
  server.Change("ann", [&](auto& player) { player.mails.push_back(mail); });
  StartAs("ann");
  ASSERT_TRUE(phone.Until(20, [] { return LocalSave::Mail().Find(9); }));
  EXPECT_EQ(LocalSave::Mail().Find(9)->m_strTitle, "你好");
  // Opening the box for the first time changes the guide's state, which has to reach the server by
  // itself and shows there as a mask that isn't 0.
  LocalSave::mGuideData().check_diamondbox_first_open();
  EXPECT_TRUE(phone.Until(20, [&] { return server.Player("ann").mask != 0; }));
}

}  // namespace
}  // namespace Vyx::Net
