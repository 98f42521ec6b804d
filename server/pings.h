// How far away the network is, in milliseconds. The addresses are stored settings.
#pragma once

#include <optional>

#include "engine/callback.h"
#include "engine/ping.h"
#include "engine/routine.h"

// Asks over and over, for as long as its object lives, and says it in the log.
class PingTest : public engine::Component {
 public:
  static constexpr const char* kAddress = "ping_address";
  std::string IP;  // empty: the one of the settings

  float DelayTime() const { return delayTime_; }  // 999: nobody answers
  void Created() override;
  void FirstRun() override;
  void Fields(engine::Fields& f) { f(FIELDS(IP)); }

 private:
  engine::Pause Look();
  std::optional<engine::Ping> ping_;
  int looks_ = 0;
  float delayTime_ = 0;
};

// Asks once.
class EnginePing : public engine::Component {
 public:
  static constexpr const char* kAddress = "ping_address_once";
  using Answer = engine::Callback<void(int milliseconds)>;

  // Nothing happens while another one is on its way. `ip` only has to be there: the address is that of the settings.
  // The answer is -1 without a network, and when nobody has answered in time.
  static void CreatePing(std::string_view ip, Answer callback);
  static int Timeout() { return s_timeout; }
  static void SetTimeout(int seconds) {
    if (seconds > 0) s_timeout = seconds;
  }

  void FirstRun() override;
  void Destroyed() override { s_timeout = 20; }

 private:
  void End(int milliseconds);
  static inline int s_timeout = 2;  // seconds
  static inline engine::Ref<EnginePing> s_enginePing;

  Answer callback_;
  std::optional<engine::Ping> ping_;
  int polls_ = 0;
};
