// A component whose frame steps stop while the battle is paused.
#pragma once

#include "core/run_doors.h"
#include "engine/clock.h"
#include "engine/object.h"

class PauseObject : public engine::Component {
 public:
  void FrameStep() final {
    if (!GameLogic::Paused() && engine::Clock::Get().TimeScale() > 0) UpdateProcess();
  }

 protected:
  virtual void UpdateProcess() {}
};
