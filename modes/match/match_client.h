// The match against another player: both defend the same room for the same time, and see each other's score.
#pragma once

#include <optional>

#include "battle/doors.h"
#include "core/ask.h"
#include "engine/service.h"
#include "modes/match/match_connection.h"

class MatchDefenceTimeSocketCtrl : public engine::Service<MatchDefenceTimeSocketCtrl>, core::Answers<battle::Match> {
 public:
  MatchDefenceTimeSocketCtrl();
  static constexpr int kActivity = 13101;  // whose rules a match has
  static constexpr const char* kHost =
      "match_host";  // the setting with the server's name, and a port if it has its own

  void Connect();
  void Close();
  void Send(MatchMessageType type, int arg = 0) { connection_.Send(type, arg); }
  ConnectState State() const { return connection_.State(); }
  bool IsConnected() const { return State() == ConnectState::eConnected; }
  bool IsSilent() const { return connection_.IsSilent(); }
  engine::CallbackList<void()> OnEnd;  // nobody is there any more

  // What this match began with: both players have the same seed.
  const std::optional<MatchMessage>& Started() const { return start_; }
  const std::string& MyName() const { return connection_.MyName(); }

 private:
  void Send(Message message, int skill) override { Send(MatchMessageType(message), skill); }
  void Receive(const MatchMessage& message);
  void Start(const MatchMessage& message);

  MatchConnection connection_;
  std::optional<MatchMessage> start_;
};
