// The rectangle of an interface object. It hangs on its parent's rectangle by two anchors (0..1 of the parent) and
// works out where its object stands; every value can be read at once after a change.
#pragma once

#include "engine/object.h"

namespace engine {

class RectTransform : public Component {
 public:
  Vec2 AnchorMin() const { return anchorMin_; }
  Vec2 AnchorMax() const { return anchorMax_; }
  Vec2 Pivot() const { return pivot_; }
  Vec2 AnchoredPosition() const { return anchoredPosition_; }  // of the pivot, from its place between the anchors
  Vec2 SizeDelta() const { return sizeDelta_; }                // what the size has beyond the span of the anchors
  void SetAnchorMin(Vec2 value) { Set(anchorMin_, value); }
  void SetAnchorMax(Vec2 value) { Set(anchorMax_, value); }
  void SetAnchors(Vec2 min, Vec2 max);
  void SetPivot(Vec2 value) { Set(pivot_, value); }
  void SetAnchoredPosition(Vec2 value) { Set(anchoredPosition_, value); }
  void SetSizeDelta(Vec2 value) { Set(sizeDelta_, value); }

  // Distances of the lower left and upper right corners from their anchors.
  Vec2 OffsetMin() const;
  Vec2 OffsetMax() const;
  void SetOffsets(Vec2 min, Vec2 max);

  Vec2 Size() const { return size_; }
  float Width() const { return size_.x; }
  float Height() const { return size_.y; }
  void SetSize(Vec2 size);  // whatever the anchors are
  Rect LocalRect() const;   // around the pivot
  Rect WorldRect() const;   // in design units; what encloses it when it is turned

  static void Fields(engine::Fields<RectTransform>& f) {
    f("anchorMin", &RectTransform::anchorMin_)("anchorMax", &RectTransform::anchorMax_)(
        "pivot", &RectTransform::pivot_)("position", &RectTransform::anchoredPosition_)("size",
                                                                                        &RectTransform::sizeDelta_);
  }
  void FieldsChanged() override { Update(); }

 private:
  friend class Object;
  void ParentChanged() { Update(); }
  void PlacedByHand();  // somebody has set the object's local position
  void Set(Vec2& field, Vec2 value);
  void Update();
  Vec2 AnchorPoint() const;  // in the parent's local space
  RectTransform* ParentRect() const;

  Vec2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f}, anchoredPosition_, sizeDelta_{100, 100};
  Vec2 size_{100, 100};
};

}  // namespace engine
