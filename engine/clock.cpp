/*
 * Advance moves the frame clocks and books the scaled delta as debt, which TakeFixedStep then pays
 * off one step per call until it returns false. The constructor fills in the replaceable sources
 * for real time, UTC and the local offset.
 */
#include "engine/clock.h"

#include <chrono>
#include <ctime>

namespace engine {
namespace {

constexpr int64_t kTicksPerSecond = 10'000'000;
constexpr int64_t kUnixEpochTicks = 621355968000000000;

}  // namespace

Clock::Clock() {
  auto sinceBoot = [] {  // the steady clock stands still while a phone sleeps in a pocket
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
  };
  realTime = [sinceBoot, start = sinceBoot()] { return sinceBoot() - start; };
  utcTicks = [] {
    auto now = std::chrono::system_clock::now().time_since_epoch();
    return kUnixEpochTicks +
           std::chrono::duration_cast<std::chrono::duration<int64_t, std::ratio<1, kTicksPerSecond>>>(now).count();
  };
  localOffsetTicks = [](int64_t utc) {
    std::time_t seconds = (utc - kUnixEpochTicks) / kTicksPerSecond;
    std::tm local{};
    localtime_r(&seconds, &local);
    return int64_t(local.tm_gmtoff) * kTicksPerSecond;
  };
}

void Clock::Advance(double unscaledDelta) {
  ++frame_;
  unscaledDelta_ = unscaledDelta;
  unscaledTime_ += unscaledDelta;
  delta_ = unscaledDelta * timeScale_;
  time_ += delta_;
  fixedDebt_ += delta_;
}

// What is left below one step stays in the debt for the next frame: a delta of 0.04 s with no
// earlier debt gives two steps and leaves about 0.0067 s.
bool Clock::TakeFixedStep() {
  // The tolerance keeps sixty frames of 1/60 s at sixty steps.
  inFixedStep_ = fixedDebt_ > kFixedStep - 1e-7;
  if (inFixedStep_) fixedDebt_ -= kFixedStep;
  return inFixedStep_;
}

}  // namespace engine
