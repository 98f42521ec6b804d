// The rectangle of an interface object. It hangs on its parent's rectangle by two anchors (0..1 of the parent) and
// works out where its object stands; every value can be read at once after a change. A layout (layout.h) that is due
// around it runs when the first value is read.
#pragma once

#include "engine/object.h"

namespace engine {

class RectTransform : public Component {
 public:
  Vec2 AnchorMin() const { return Settled().anchorMin_; }
  Vec2 AnchorMax() const { return Settled().anchorMax_; }
  Vec2 Pivot() const { return Settled().pivot_; }
  Vec2 AnchoredPosition() const { return Settled().anchoredPosition_; }  // of the pivot, from its place at the anchors
  Vec2 SizeDelta() const { return Settled().sizeDelta_; }  // what the size has beyond the span of the anchors
  void SetAnchorMax(Vec2 value) { Set(anchorMax_, value); }
  void SetAnchors(Vec2 min, Vec2 max);
  void SetPivot(Vec2 value) { Set(pivot_, value); }
  void SetAnchoredPosition(Vec2 value) { Set(anchoredPosition_, value); }
  void SetSizeDelta(Vec2 value) { Set(sizeDelta_, value); }

  // Distances of the lower left and upper right corners from their anchors.
  Vec2 OffsetMin() const;
  Vec2 OffsetMax() const;
  void SetOffsets(Vec2 min, Vec2 max);

  Vec2 Size() const { return Settled().size_; }
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  void SetSize(Vec2 size);  // whatever the anchors are
  Rect LocalRect() const;   // around the pivot
  Rect WorldRect() const;   // in design units; what encloses it when it is turned
  // A point of the interface's plane in local coordinates, and whether the rectangle holds it, turned or not.
  Vec2 ToLocal(Vec2 world) const;
  bool Contains(Vec2 world) const { return LocalRect().Contains(ToLocal(world)); }

  // What a layout around this rectangle goes by has changed: the size it would like, its order, its presence.
  void LayoutChanged();

  void Fields(engine::Fields& f) {
    f("anchorMin", anchorMin_)("anchorMax", anchorMax_)("pivot", pivot_)("position", anchoredPosition_)("size",
                                                                                                        sizeDelta_);
  }
  void FieldsChanged() override { Update(Reach::Children); }
  void Activated() override { LayoutChanged(); }
  void Deactivated() override { LayoutChanged(); }

 private:
  friend class Layouts;
  friend class Object;
  void ParentChanged();
  void PlacedByHand();  // somebody has set the object's local position
  void Set(Vec2& field, Vec2 value);
  // Where a layout puts it: its upper left corner from the parent's upper left corner, y downwards.
  void PlaceFromCorner(int axis, float at, float size);
  enum class Reach { Self, Children, All };  // what follows even if the size stays
  void Update(Reach reach = Reach::Self);
  Vec2 AnchorPoint() const;  // in the parent's local space
  RectTransform* ParentRect() const;
  const RectTransform& Settled() const {
    if (layoutsDue_) SettleLayouts();
    return *this;
  }
  void SettleLayouts() const;

  static inline bool layoutsDue_ = false;  // anywhere in the interface
  Vec2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f}, anchoredPosition_, sizeDelta_{100, 100};
  Vec2 size_{100, 100};
  bool layoutDue_ = false;  // the layout that begins here
};

}  // namespace engine
