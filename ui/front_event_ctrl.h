// The frame of a pop-up window, or the panel of one without a frame: it springs open and shuts, also while the game is
// paused.
#pragma once

#include "engine/object.h"

class FrontEventCtrl : public engine::Component {
 public:
  int sound = 0;  // as the window opens

  void Play(bool show);
  void Fields(engine::Fields& f) { f(FIELDS(sound)); }
};
