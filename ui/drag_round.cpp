/*
 * Turns obj about the vertical axis by the finger's sideways movement.
 */
#include "ui/drag_round.h"

#include "engine/input.h"
#include "engine/ui/event_system.h"
#include "engine/ui/graphic.h"

void DragRound::FrameStep() {
  const engine::Input& input = engine::Input::Get();
  if (!input.Touches().empty() && input.Touches().front().began) {
    engine::Graphic* top = engine::EventSystem::Get().Topmost(input.Touches().front().position);
    // Decided when the first touch begins, and kept until another one does.
    mouseDown_ = top && top->GetObject().tag == "DragRound";
  }
  if (mouseDown_ && obj) obj->RotateAbout({0, 1, 0}, -input.SidewaysMovement() * speed);
}
