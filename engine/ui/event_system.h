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
  // Pixels that a finger moves before it drags. With the largest int nothing is ever dragged.
  int dragThreshold = 10;

  // The topmost element that catches touches at a pixel, or none.
  Graphic* Topmost(Vec2 pixel) const;
  // Does the rectangle hold this pixel, whatever lies above it?
  static bool Contains(const RectTransform& rect, Vec2 pixel);

  // The finger that came down on it and is still there, or none.
  const PointerEvent* Holding(const Object& object) const;

  // The object that keys go to (an input field), or none. A touch elsewhere takes the focus away.
  Object* Focus() const { return focus_.get(); }
  void SetFocus(Object* object) { focus_ = object; }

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
  void Hover(Pointer& pointer, Object* over);
  static void Search(Object& object, DrawScope& scope, Vec2 pixel, Hit& best);

  std::vector<Pointer> pointers_;
  std::vector<Ref<Canvas>> canvases_;  // the active ones that lie in no other
  Ref<Object> focus_;
};

// All components of the interface, by the names that templates use.
void AddInterfaceClasses(Classes& classes);

}  // namespace engine
