// Turns touches into pointer events for the interface, once a frame.
#pragma once

#include <vector>

#include "engine/draw_list.h"
#include "engine/service.h"
#include "engine/ui/pointer_events.h"

namespace engine {

class Canvas;
class Classes;
class Graphic;
class Object;
class RectTransform;

class EventSystem : public Service<EventSystem> {
 public:
  bool drags = true;  // false: a finger that moves drags nothing
  // Pixels that a finger may move and still taps: 1/20 inch, and no less than 10.
  static float TapRoom();

  // The topmost element that catches touches at a pixel, or none.
  Graphic* Topmost(Vec2 pixel) const;
  // Does the rectangle hold this pixel, whatever lies above it?
  static bool Contains(const RectTransform& rect, Vec2 pixel);

  // The finger that came down on it and is still there, or none.
  const PointerEvent* Holding(const Object& object) const;

  // The object that keys go to (an input field), or none. A touch elsewhere takes the focus away.
  Object* Focus() const { return focus_.get(); }
  void SetFocus(Object* object) { focus_ = object; }

  // For so many seconds touches reach nobody. Fingers that are down are let go, and count again when they come back.
  void Rest(float seconds) { rest_ = std::max(rest_, seconds); }
  bool Resting() const { return rest_ > 0; }
  // Something else lies under the fingers now. Who has just touched may have tapped twice, and meant what was there.
  void Uncovered() {
    if (touched_ < kDoubleTap) Rest(kDoubleTap);
  }

  void Run();  // phase 5 of the frame

 private:
  friend class Canvas;
  struct Pointer {
    PointerEvent event;
    Ref<Object> pressed, clicks, drags;  // who got "down", who would click, who would drag
    std::vector<Ref<Object>> entered;    // from the topmost element upwards
    Vec2 moved;                          // since the last event was sent
  };
  struct Hit {
    Graphic* graphic = nullptr;
    SortKey key;
  };
  void Press(Pointer& pointer);
  void Move(Pointer& pointer);
  void Release(Pointer& pointer);
  void Leave(Pointer& pointer);  // as if its finger had slid off everything
  void Hover(Pointer& pointer, Object* over);
  static void Search(Object& object, DrawScope& scope, Vec2 pixel, Hit& best);

  std::vector<Pointer> pointers_;
  std::vector<Ref<Canvas>> canvases_;  // the active ones that lie in no other
  Ref<Object> focus_;
  static constexpr float kDoubleTap = 0.3f;  // seconds
  float rest_ = 0, touched_ = kDoubleTap;    // and since a finger came or went
};

// All components of the interface, by the names that templates use.
void AddInterfaceClasses(Classes& classes);

}  // namespace engine
