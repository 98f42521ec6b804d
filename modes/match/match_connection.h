// The line to the match server, and what goes over it: small JSON messages, both ways.
//
//   connection.me = [] { return MatchConnection::Player{"Ada", 17}; };
//   connection.onMessage = {this, &Match::Receive};
//   connection.Connect("wss://match.example.org:4443/matching");
//
// After a game start only the opponent is heard. All calls arrive in a later frame, on the main thread; of each kind of
// message only the last one of a frame counts, so that nobody who floods the line holds up the game.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>

#include "engine/callback.h"
#include "engine/websocket.h"

enum class MatchMessageType : int16_t {
  eInvalid = 0,
  eGameStart = 10,
  eGameEnd = 11,
  eUserComeIn = 12,
  eUserLeave = 13,
  eLearnSkill = 21,
  eDead = 22,
  eReborn = 23,
  eScoreUpdate = 24,
};

struct MatchMessage {
  std::string nickname, userid;
  int16_t msgtype = 0;  // MatchMessageType
  int32_t argint = 0;
  uint32_t time = 0;
  MatchMessageType Type() const { return MatchMessageType(msgtype); }
  template <class C>
  void Columns(C& c) {
    c("nickname", nickname)("userid", userid)("msgtype", msgtype)("argint", argint)("time", time);
  }
};

// None for what is no such message. Who calls himself a novel is known by its beginning.
std::optional<MatchMessage> ReadMatchMessage(const std::string& text);

enum class ConnectState { eConnecting, eConnected, eClose };

class MatchConnection : public engine::Live {
 public:
  struct Player {
    std::string name;  // empty: known by the id
    uint64_t id = 0;
  };
  std::function<Player()> me;
  engine::Callback<void(const MatchMessage&)> onMessage;
  engine::Callback<void()> onEnd;  // by an error or the other side

  void Connect(const std::string& address);       // nothing while there is a connection
  void Close();                                   // says goodbye first
  void Send(MatchMessageType type, int arg = 0);  // nothing while it is not open
  ConnectState State() const { return mState_; }
  bool IsSilent() const;                                 // for longer than anybody who is there needs to answer
  const std::string& MyName() const { return myname_; }  // as the other one was told

 private:
  void Opened();
  void Received(const std::string& text);
  void Deliver();
  void Ended(const std::string& why);

  std::unique_ptr<engine::WebSocket> webSocket_;
  std::deque<std::string> heard_;  // in this frame
  ConnectState mState_ = ConnectState::eClose;
  std::string otheruserid_, myname_;
};
