// Starts the game in its fixed order, and ends it when the back key is pressed twice.
#pragma once

#include "engine/object.h"

class GameLauncher : public engine::Component {
 public:
  bool firstGotoGame = false;  // the first start of this installation

  void Created() override;
  void FirstRun() override;
  void FrameStep() override;

 private:
  double touchtime_ = 0;  // when the back key was last answered with a hint; real time, for a paused game's too
};
