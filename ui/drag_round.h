// Turns a body when a finger is drawn across an interface element with the tag "DragRound".
#pragma once

#include "engine/object.h"

class DragRound : public engine::Component {
 public:
  engine::Ref<engine::Object> obj;
  float speed = 10;  // degrees for each 20 units of the way

  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(obj, speed)); }

 private:
  bool mouseDown_ = false;
};
