// The speed of time in a fight, set here and nowhere else: a pause stops it, great moments slow it down.
//
//   BattleHub::Get().time.Slow(0.1f, [](float) { return 0.2f; });
//   BattleHub::Get().time.Slow(0.8f, [](float passed) { return passed; }, 0.25f);  the music 12 dB softer
//
// Moments are measured in real time and wait while the game is paused. In a match time never changes: that of the
// other phone would go on.
#pragma once

#include <functional>

#include "engine/live.h"

class TimeFlow : public engine::Live {
 public:
  using Speed = std::function<float(float passed)>;  // of time, so many real seconds after the moment began

  void SetPause(bool paused);  // the last call decides
  bool Paused() const { return paused_; }
  void Slow(float seconds, Speed speed, float music = 1);  // one that lasts longer goes on instead
  bool Slowed() const { return length_ > 0; }
  void End();  // the battle is over

 private:
  void Step(float delta);
  void Set();

  bool paused_ = false;
  float length_ = 0, passed_ = 0;  // of the moment; no length: none
  Speed speed_;
  float music_ = 1, heard_ = 1;  // what the moment leaves of the music, and what is left now
};
