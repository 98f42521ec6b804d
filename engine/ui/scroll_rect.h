// A viewport over a larger content that fingers move. Made to be derived from.
#pragma once

#include "engine/callback.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/rect_transform.h"

namespace engine {

class ScrollRect : public Component,
                   public PotentialDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler {
 public:
  enum class Movement { Elastic, Clamped, Free };  // at the ends of the content
  friend constexpr const char* EnumNames(Movement) { return "Elastic|Clamped|Free"; }

  Ref<RectTransform> content;
  Ref<RectTransform> viewport;  // none: this object's own rectangle
  bool horizontal = true, vertical = true;
  Movement movement = Movement::Elastic;
  float elasticity = 0.1f;  // seconds in which most of the way back is made
  bool inertia = true;
  float deceleration = 0.135f;  // what is left of the speed after a second
  // Takes over the drags that begin along an axis on which this view does not scroll.
  Ref<ScrollRect> outer;
  Vec2 velocity;  // units a second

  // 0 to 1 on each axis: left to right, bottom to top. Where nothing can be scrolled it reads 0, at the top 1.
  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(int axis, float value);
  float HorizontalPosition() const { return NormalizedPosition().x; }
  float VerticalPosition() const { return NormalizedPosition().y; }
  void SetHorizontalPosition(float value) { SetNormalizedPosition(0, value); }
  void SetVerticalPosition(float value) { SetNormalizedPosition(1, value); }
  void StandWithin();  // the ends of the content, at once; not while a finger holds it
  // Told once a frame, after the frame steps, when position or sizes have changed.
  CallbackList<void(Vec2)> onValueChanged;

  // Also to be called by others, to hand this view a drag that began elsewhere.
  void OnPotentialDrag(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void LetGo() { dragging_ = handedOver_ = false; }  // whatever the finger does

  void Created() override;
  void Deactivated() override {
    LetGo();
    velocity = {};
  }
  void AfterFrameStep() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(content))("viewport", viewport, Need::Optional)(
        FIELDS(horizontal, vertical, movement, elasticity, inertia, deceleration))("outer", outer, Need::Optional);
  }

 protected:
  bool HeldBy(const PointerEvent& event) const { return event.pointer == pointer_; }  // the others drag nothing
  RectTransform& View() const;
  Rect ContentRect() const;  // in the viewport's local space

 private:
  bool Scrolls(int axis) const { return axis ? vertical : horizontal; }
  float Excess(int axis, float moved = 0) const;  // how far the content, moved on, would stand beyond its ends
  void MoveContent(Vec2 by);
  bool dragging_ = false, handedOver_ = false;
  int pointer_ = 0;
  Vec2 grabbed_, contentAtGrab_;  // in the viewport's local space
  Vec2 lastContent_;
  struct Seen {
    Rect content, view;
    bool operator==(const Seen&) const = default;
  } seen_;
};

}  // namespace engine
