// What hangs or burns in a room: it moves a little by itself, and bends when somebody runs past. Its children turn,
// each about its own place, in the plane that they are drawn in.
#pragma once

#include <vector>

#include "engine/object.h"

class Swaying : public engine::Component {
 public:
  float reach = 1.6f;              // units, to the middle of who runs past
  float push = 30;                 // degrees, when that is right there
  float idle = 3, period = 2;      // degrees and seconds, when nobody is
  float stiffness = 90, drag = 6;  // how fast it comes back, and how soon it is calm again

  void Created() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(reach, push, idle, period, stiffness, drag)); }

 private:
  float Wind() const;  // from -1 to 1

  std::vector<engine::Quat> rest_;  // of the children
  float angle_ = 0, speed_ = 0, time_ = 0;
};
