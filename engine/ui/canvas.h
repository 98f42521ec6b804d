// What holds for whole parts of the interface: where it begins, its place in the drawing order, alpha, cut edges.
#pragma once

#include "engine/draw_list.h"
#include "engine/ui/rect_transform.h"

namespace engine {

// Everything flat lies below a canvas. The outermost one spans the screen: 720 design units wide, its lower left corner
// at 0, 0 of the world. A canvas inside another gives its part of the tree a place in the drawing order of its own.
class Canvas : public Drawable {
 public:
  float referenceWidth = 720;  // units from edge to edge of the outermost one
  Ref<Object> camera;          // that shows it; none: whichever shows its layer
  std::string sortingLayer;    // empty: as above
  int order = 0;               // in that layer

  static Canvas* Above(const Object& element);  // the nearest one, the element's own included; or none
  float ScaleFactor() const;                    // pixels for one unit

  void Activated() override;
  void Deactivated() override;
  void FieldsChanged() override { Fit(); }
  void Enter(DrawScope& scope) override;
  void Fields(engine::Fields& f) { f("camera", camera, Need::Optional)(FIELDS(referenceWidth, sortingLayer, order)); }

 private:
  Canvas* Outermost() const;
  void Fit();
};

// Fades everything below it together, and may let fingers through.
class CanvasGroup : public Drawable {
 public:
  float alpha = 1;
  bool touches = true;
  void Enter(DrawScope& scope) override { scope.alpha *= alpha, scope.touches &= touches; }
  void Fields(engine::Fields& f) { f(FIELDS(alpha, touches)); }
};

// Cuts off what sticks out of its rectangle, for eyes and fingers. The rectangle must not be turned.
class RectMask : public Drawable {
 public:
  void Enter(DrawScope& scope) override;
};

}  // namespace engine
