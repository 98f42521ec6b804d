// A match against somebody, over a small server of our own. Who uses it is linked to props.
//
//   OpenMatch match;
//   ASSERT_TRUE(match.Meet());  // the window of the battle has opened
//   match.other.Send(MatchMessageType::eScoreUpdate, 10);
//   match.Part();               // before the game ends
#pragma once

#include <sys/socket.h>

#include "engine/numbers.h"
#include "engine/settings.h"
#include "engine/threads.h"
#include "modes/match/match_client.h"
#include "props/local_server.h"

// Brings two players together, and passes on what one says to the other.
class MatchServer {
 public:
  static constexpr int kSeed = 4711;
  explicit MatchServer(test::LocalServer::Talk onHeard = {}) : onHeard_(std::move(onHeard)) {}
  std::atomic<int> delay = 0;  // of each message, in milliseconds

  void Forget() {  // who has met; the next two will
    std::lock_guard lock(mutex_);
    players_.clear();
  }
  int Connection(const std::string& name) {  // of that player
    std::lock_guard lock(mutex_);
    return players_[players_[0].second.find(name) != std::string::npos ? 0 : 1].first;
  }
  void Cut(int connection) {  // the other one is told
    PassOn(connection, "{\"msgtype\":13}");
    shutdown(connection, SHUT_RDWR);
  }

 private:
  void PassOn(int from, const std::string& text) {
    std::lock_guard lock(mutex_);
    if (text.find("\"msgtype\":12") != text.npos) {
      players_.emplace_back(from, text);
      if (players_.size() != 2) return;
      for (size_t i : {0, 1}) server.Tell(players_[i].first, Start(players_[1 - i].second));
    } else if (players_.size() == 2 && text != "goodbye") {
      server.Tell(players_[players_[0].first == from ? 1 : 0].first, text);
    } else if (players_.size() == 1) {
      players_.clear();  // no longer looks for anybody
    }
  }
  static std::string Start(std::string comeIn) {
    comeIn.replace(comeIn.find("\"msgtype\":12,\"argint\":0"), 23,
                   "\"msgtype\":10,\"argint\":" + std::to_string(kSeed));
    return comeIn;
  }
  const test::LocalServer::Talk onHeard_;
  std::mutex mutex_;
  std::vector<std::pair<int, std::string>> players_;

 public:
  // Ends first: its threads use all the rest.
  test::LocalServer server{[](const test::LocalServer::Request&) { return test::LocalServer::Reply(404, "", ""); }, 0,
                           [this](int from, const std::string& text) {
                             std::this_thread::sleep_for(std::chrono::milliseconds(delay));
                             PassOn(from, text);
                             if (onHeard_) onHeard_(from, text);
                           }};
};

struct OpenMatch {
  OpenMatch() {
    engine::Settings::Get().SetText(MatchDefenceTimeSocketCtrl::kHost, matches.server.Address());
    other.me = [] { return MatchConnection::Player{"", 99}; };
    other.onMessage = engine::Bound(&other, [this](const MatchMessage& message) {
      heard += engine::ToText(message.msgtype) + " " + engine::ToText(message.argint) + ";";
    });
  }
  MatchDefenceTimeSocketCtrl& Client() { return MatchDefenceTimeSocketCtrl::Get(); }
  // The others live in real time.
  template <class Done>
  bool Wait(Done&& done) {
    for (int i = 0; i < 5000 && !done(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      engine::MainQueue::Get().Run();
    }
    return done();
  }
  bool Meet() {
    matches.Forget();
    heard.clear();
    Client().Connect();
    other.Connect("wss://" + matches.server.Address() + "/matching");
    return Wait([&] { return Client().Started() && !heard.empty(); });
  }
  void Part() {
    Client().Close();
    other.Close();
  }

  MatchServer matches;
  engine::WebSockets trusting{test::LocalServer::Authority()};
  MatchConnection other;
  std::string heard;
};
