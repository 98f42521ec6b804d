// The frame of a pop-up window: it springs open and shuts, also while the game is paused.
#pragma once

#include "engine/object.h"

class FrontEventCtrl : public engine::Component {
 public:
  void Play(bool show);
};
