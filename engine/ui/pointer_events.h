// What fingers do to the interface. A component that wants to hear of it derives from the handlers that it needs:
//
//   class Door : public Component, public PointerClickHandler {
//     void OnPointerClick(const PointerEvent&) override { Open(); }
//   };
//
// An event goes to the topmost element that catches touches at its place, or, when no active component of it has the
// handler, to the nearest object above that has one: there to every component with the handler.
#pragma once

#include "engine/math.h"

namespace engine {

// Places and movements in pixels from the lower left corner of the screen.
struct PointerEvent {
  int pointer = 0;  // the finger
  Vec2 position;
  Vec2 delta;             // movement of this very event
  Vec2 pressPosition;     // where the finger came down
  bool dragging = false;  // something is being dragged: this touch will not click

  Vec2 World() const;  // position in design units, which is the interface's world
};

#define ENGINE_POINTER_HANDLER(Name)                      \
  class Name##Handler {                                   \
   public:                                                \
    virtual void On##Name(const PointerEvent& event) = 0; \
                                                          \
   protected:                                             \
    ~Name##Handler() = default;                           \
  };

// Over the element or anything below it. Comes before down, and exit after up.
ENGINE_POINTER_HANDLER(PointerEnter)
ENGINE_POINTER_HANDLER(PointerExit)
ENGINE_POINTER_HANDLER(PointerDown)
// To whom got "down", wherever the finger is; also when a drag takes the touch away.
ENGINE_POINTER_HANDLER(PointerUp)
// Down and up on the same element without a drag in between.
ENGINE_POINTER_HANDLER(PointerClick)
// A finger came down and may be going to drag.
ENGINE_POINTER_HANDLER(PotentialDrag)
// The finger has moved past the drag threshold. Who drags is found by OnDrag.
ENGINE_POINTER_HANDLER(BeginDrag)
// Only in frames in which the finger moved.
ENGINE_POINTER_HANDLER(Drag)
ENGINE_POINTER_HANDLER(EndDrag)

#undef ENGINE_POINTER_HANDLER

}  // namespace engine
