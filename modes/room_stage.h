// Where a boss waits: a ring in the floor with its mark, banners beside the gate, and torches. They light up when the
// hero comes in, burn higher when half the boss is beaten, and bow when it falls. All of it is seen only: nobody bumps
// into it.
#pragma once

#include "engine/object.h"
#include "engine/state_machine.h"

class RoomStage : public engine::Component {
 public:
  engine::Colour colour{0, 0, 0, 1}, cloth{1, 1, 1, 1};  // of what is inlaid, and of the banners

  void Begin();  // somebody comes in
  void Created() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(colour, cloth)); }

 private:
  void ShowMark(int boss);

  engine::Ref<engine::StateMachine> motion_;
  bool met_ = false;  // the boss has been there
};
