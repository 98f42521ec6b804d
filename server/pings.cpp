/*
 * Two components that measure the network delay by polling an engine::Ping from a routine, so no
 * frame waits for it. PingTest starts over after each result, while EnginePing reports one result
 * and destroys its object.
 */
#include "server/pings.h"

#include "core/debugger.h"
#include "engine/device.h"
#include "engine/settings.h"

using namespace engine;

void PingTest::Created() {
  if (IP.empty()) IP = Settings::Get().GetText(kAddress);
}
void PingTest::FirstRun() {
  Routine::Start(*this, "ping").Repeat([this] { return Look(); });
}
Pause PingTest::Look() {
  constexpr int kLooks = 10;
  if (!ping_) ping_.emplace(IP), looks_ = 0;
  // Ten looks 0.3 s apart allow about 3 s. The look after those counts as no answer, whatever the
  // ping says by then.
  if (looks_ < kLooks && !ping_->Done()) return ++looks_, Pause::Seconds(0.3f);
  if (looks_ < kLooks) {
    delayTime_ = float(ping_->Milliseconds());
    Debugger::LogFormat("Network delay : {0}ms", delayTime_);
  } else {
    delayTime_ = 999;
    Debugger::Log("No network!");
  }
  ping_.reset();
  return Pause::Seconds(1);
}

void EnginePing::CreatePing(std::string_view ip, Answer callback) {
  if (!callback || ip.empty() || s_enginePing) return;
  s_enginePing = &Object::Make("EnginePing").Add<EnginePing>();
  s_enginePing->callback_ = std::move(callback);
}

void EnginePing::FirstRun() {
  if (!Device::Get().Online()) return End(-1);
  ping_.emplace(Settings::Get().GetText(kAddress));
  Routine::Start(*this).Repeat([this] {
    // With s_timeout at 2 this allows 22 pauses of 0.1 s, about 2.2 s.
    if (!ping_->Done() && polls_++ < s_timeout * 10 + 2) return Pause::Seconds(0.1f);
    End(ping_->Milliseconds());
    return Pause::End();
  });
}
void EnginePing::End(int milliseconds) {
  // The callback may destroy this object, which is still needed for the line after it.
  Keep<EnginePing> self(this);
  std::exchange(callback_, {})(milliseconds);
  Destroy(&GetObject());
}
