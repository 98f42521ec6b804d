// A match against somebody, over a small server of our own. Who uses it is built with engine/local_server.cpp.
//
//   OpenMatch match;
//   ASSERT_TRUE(match.Meet());  // the window of the battle has opened
//   match.other.Send(MatchMessageType::eScoreUpdate, 10);
//   match.Part();               // before the game ends
#pragma once

#include "engine/numbers.h"
#include "engine/settings.h"
#include "engine/threads.h"
#include "modes/match/match_client.h"
#include "tests/engine/local_server.h"

// Brings two players together, and passes on what one says to the other.
struct MatchServer {
  static constexpr int kSeed = 4711;
  MatchServer() {
    server.onMessage = [this](int from, const std::string& text) {
      std::this_thread::sleep_for(std::chrono::milliseconds(delay));
      if (text.find("\"msgtype\":12") != text.npos) {
        players.emplace_back(from, text);
        if (players.size() != 2) return;
        for (int i : {0, 1}) server.Tell(players[size_t(i)].first, Start(players[size_t(1 - i)].second));
      } else if (players.size() == 2 && text != "goodbye") {
        server.Tell(players[players[0].first == from ? 1 : 0].first, text);
      }
    };
  }
  static std::string Start(std::string comeIn) {
    comeIn.replace(comeIn.find("\"msgtype\":12,\"argint\":0"), 23,
                   "\"msgtype\":10,\"argint\":" + std::to_string(kSeed));
    return comeIn;
  }
  std::atomic<int> delay = 0;  // of each message, in milliseconds
  std::vector<std::pair<int, std::string>> players;
  test::LocalServer server{[](const test::LocalServer::Request&) { return test::LocalServer::Reply(404, "", ""); }};
};

struct OpenMatch {
  OpenMatch() {
    engine::Settings::Get().SetText(MatchDefenceTimeSocketCtrl::kHost, matches.server.Address());
    other.me = [] { return MatchConnection::Player{"", 99}; };
    other.onMessage = {&other, [this](const MatchMessage& message) {
                         heard += engine::ToText(message.msgtype) + " " + engine::ToText(message.argint) + ";";
                       }};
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
