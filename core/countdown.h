// Does something so many seconds after its object was shown. Each showing starts anew: that serves pooled objects.
#pragma once

#include "engine/clock.h"
#include "engine/object.h"

class Countdown : public engine::Component {
 public:
  enum Time { Game, Real };  // real time runs on in a paused game

  void SetSeconds(float value) { seconds = left_ = value; }  // does not start it
  void Start() { SetSeconds(seconds), runs_ = true; }

  void Activated() override { Start(); }
  void FrameStep() override {
    if (!runs_) return;
    left_ -= time_ == Game ? engine::Clock::Get().Delta() : engine::Clock::Get().UnscaledDelta();
    if (left_ > 0) return;
    runs_ = false;
    Over();
  }

 protected:
  explicit Countdown(float usual, Time time = Game) : seconds(usual), time_(time) {}
  virtual void Over() = 0;
  float seconds;

 private:
  Time time_;
  float left_ = 0;
  bool runs_ = false;
};
