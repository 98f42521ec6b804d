// The speed of time in a fight, set here and nowhere else: it stands still as long as anybody holds it, and great
// moments slow it down.
//
//   whileOpen.Keep(GameLogic::HoldTime());                          it goes on when the last one has let it go
//   BattleHub::Get().time.Slow(0.1f, [](float) { return 0.2f; });
//   BattleHub::Get().time.Slow(0.8f, [](float passed) { return passed; }, 0.25f);  the music 12 dB softer
//
// Moments are measured in real time and wait while the game is paused. In a match time never changes: that of the
// other phone would go on.
#pragma once

#include <functional>
#include <memory>

#include "engine/live.h"

class TimeFlow : public engine::Live {
 public:
  using Speed = std::function<float(float passed)>;  // of time, so many real seconds after the moment began

  [[nodiscard]] std::shared_ptr<void> Hold();  // lets go when it ends, which may be after the game's end
  bool Paused() const { return holds_ > 0; }
  void Slow(float seconds, Speed speed, float music = 1);  // one that lasts longer goes on instead
  bool Slowed() const { return length_ > 0; }
  void End();  // the battle is over

 private:
  void Step(float delta);
  void Set();

  int holds_ = 0;
  float length_ = 0, passed_ = 0;  // of the moment; no length: none
  Speed speed_;
  float music_ = 1, heard_ = 1;  // what the moment leaves of the music, and what is left now
};
