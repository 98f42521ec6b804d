// All clocks of the game. They move once a frame and stand still in between; only real time runs on.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/service.h"

namespace engine {

class Clock : public Service<Clock> {
 public:
  static constexpr double kFixedStep = 1.0 / 60;

  // Seconds since start as the rules see them. Inside a fixed step Delta is the length of that step.
  float Time() const { return float(time_); }
  float Delta() const { return float(inFixedStep_ ? kFixedStep : delta_); }
  float UnscaledTime() const { return float(unscaledTime_); }
  float UnscaledDelta() const { return float(unscaledDelta_); }
  int64_t Frame() const { return frame_; }

  float TimeScale() const { return timeScale_; }
  void SetTimeScale(float scale) { timeScale_ = scale < 0 ? 0 : scale; }  // from the next frame's delta on

  // Independent of frames and scale.
  double RealTime() const { return realTime(); }
  // Ticks of 100 ns since the first day of year 1.
  int64_t UtcTicks() const { return utcTicks(); }
  int64_t LocalTicks() const { return utcTicks() + localOffsetTicks(utcTicks()); }

  // Replaceable sources, for tests and replays.
  std::function<double()> realTime;
  std::function<int64_t()> utcTicks;
  std::function<int64_t(int64_t utcTicks)> localOffsetTicks;

  Clock();

  // --- moved by the frame loop only ---
  void Advance(double unscaledDelta);
  bool TakeFixedStep();  // true while another fixed step of this frame is due; Delta is its length until false

 private:
  double time_ = 0, delta_ = 0, unscaledTime_ = 0, unscaledDelta_ = 0, fixedDebt_ = 0;
  float timeScale_ = 1;
  int64_t frame_ = 0;
  bool inFixedStep_ = false;
};

}  // namespace engine
