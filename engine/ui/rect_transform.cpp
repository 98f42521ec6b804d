/*
 * Computes a rectangle's size and position from its parent's size, its anchors, pivot, size delta
 * and anchored position. Setters change these inputs and call Update(), which stores the result,
 * passes it down to the children and tells components and layouts when the size has changed. The
 * remaining methods convert between sizes, offsets, world and local coordinates. Local coordinates
 * have their origin at the pivot.
 */
#include "engine/ui/rect_transform.h"

#include "engine/ui/layout.h"

namespace engine {

RectTransform* RectTransform::ParentRect() const {
  Object* parent = GetObject().parent_;
  return parent ? parent->rect_ : nullptr;
}

// The point between the anchors at this rectangle's own pivot, seen from the parent's pivot. In a
// parent 200 wide with pivot 0.5, anchors 0 to 1 and an own pivot of 0 give x = -100.
Vec2 RectTransform::AnchorPoint() const {
  RectTransform* parent = ParentRect();
  if (!parent) return {};
  Vec2 size = parent->size_,
       between{Lerp(anchorMin_.x, anchorMax_.x, pivot_.x), Lerp(anchorMin_.y, anchorMax_.y, pivot_.y)};
  return {(between.x - parent->pivot_.x) * size.x, (between.y - parent->pivot_.y) * size.y};
}

void RectTransform::Set(Vec2& field, Vec2 value) {
  if (field == value) return;
  field = value;
  // A new pivot shifts the origin from which children are placed, so they need an update even
  // though the size stays.
  Update(&field == &pivot_ ? Reach::Children : Reach::Self);
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
  anchorMin_ = min;
  anchorMax_ = max;
  Update();
}

void RectTransform::Update(Reach reach) {
  Object& object = GetObject();
  RectTransform* parent = ParentRect();
  Vec2 outer = parent ? parent->size_ : Vec2{};
  // Anchors 0 to 1 in a parent 300 wide with a size delta of -20 give 280.
  Vec2 size{(anchorMax_.x - anchorMin_.x) * outer.x + sizeDelta_.x,
            (anchorMax_.y - anchorMin_.y) * outer.y + sizeDelta_.y};
  Vec2 place = AnchorPoint() + anchoredPosition_;
  bool resized = !(size == size_);
  // Has to be stored before the children update, as they read it as their parent's size.
  size_ = size;
  object.PlaceByRect({place.x, place.y, object.localPosition_.z});
  if (!resized && reach == Reach::Self) return;
  for (size_t i = 0; i < object.children_.size(); ++i) {
    if (RectTransform* child = object.children_[i]->rect_) child->Update(reach == Reach::All ? reach : Reach::Self);
  }
  if (!resized) return;
  for (size_t i = 0; i < object.components_.size(); ++i) {
    if (object.components_[i]->created_) object.components_[i]->RectChanged();
  }
  LayoutChanged();
}

void RectTransform::ParentChanged() {
  // Goes through the whole subtree even where sizes stay the same. The layout is told in any case,
  // since the new parent may have a group.
  Update(Reach::All);
  LayoutChanged();
}

void RectTransform::PlacedByHand() {
  Vec3 local = GetObject().localPosition_;
  // The reverse of the sum in Update(), so the next update leaves the object where it was put.
  anchoredPosition_ = Vec2{local.x, local.y} - Settled().AnchorPoint();
}

void RectTransform::PlaceFromCorner(int axis, float at, float size) {
  // `at` is the distance from the parent's left or top edge to the near edge of the child. With at
  // 10, size 40 and pivot 0.5 the anchored position is 30 in x, or -30 in y, which points up. The
  // anchors of that axis are overwritten.
  if (axis == 0) {
    anchorMin_.x = anchorMax_.x = 0;
    anchoredPosition_.x = at + size * pivot_.x;
    sizeDelta_.x = size;
  } else {
    anchorMin_.y = anchorMax_.y = 1;
    anchoredPosition_.y = -at - size * (1 - pivot_.y);
    sizeDelta_.y = size;
  }
  Update();
}

Vec2 RectTransform::OffsetMin() const {
  return AnchoredPosition() - Vec2{sizeDelta_.x * pivot_.x, sizeDelta_.y * pivot_.y};
}
Vec2 RectTransform::OffsetMax() const { return OffsetMin() + sizeDelta_; }

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
  // Inverse of OffsetMin() and OffsetMax(). Offsets of 10 and -10 give a size delta of -20 and,
  // with pivot 0.5, an anchored position of 0.
  sizeDelta_ = max - min;
  anchoredPosition_ = min + Vec2{sizeDelta_.x * pivot_.x, sizeDelta_.y * pivot_.y};
  Update();
}

void RectTransform::SetSize(Vec2 size) {
  Vec2 now = Size();
  // Changes the delta by the difference only, so the part that comes from the anchors stays: delta
  // -20 at size 280, asked for 200, becomes -100.
  SetSizeDelta(sizeDelta_ + size - now);
}

Rect RectTransform::LocalRect() const {
  Vec2 size = Size();
  return {-pivot_.x * size.x, -pivot_.y * size.y, size.x, size.y};
}

Rect RectTransform::WorldRect() const {
  Rect local = LocalRect();
  const Mat4& world = GetObject().World();
  // The upright box around all four corners; for a rotated rectangle it is larger than the
  // rectangle itself.
  Vec2 min{INFINITY, INFINITY}, max{-INFINITY, -INFINITY};
  for (Vec2 corner : {Vec2{local.x, local.y}, Vec2{local.Right(), local.y}, Vec2{local.x, local.Top()},
                      Vec2{local.Right(), local.Top()}}) {
    Vec3 at = world.Point({corner.x, corner.y, 0});
    min = {std::min(min.x, at.x), std::min(min.y, at.y)};
    max = {std::max(max.x, at.x), std::max(max.y, at.y)};
  }
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

Vec2 RectTransform::ToLocal(Vec2 point) const {
  const Mat4& world = Settled().GetObject().World();
  Vec2 from{point.x - world.position.x, point.y - world.position.y};
  // The determinant of the two axes in the plane; the return below multiplies by their inverse,
  // which undoes rotation and scale. Depth is ignored.
  float area = world.right.x * world.up.y - world.right.y * world.up.x;
  if (area == 0) return {INFINITY, INFINITY};  // squashed flat: holds nothing
  return {(from.x * world.up.y - from.y * world.up.x) / area, (from.y * world.right.x - from.x * world.right.y) / area};
}

void RectTransform::LayoutChanged() {
  if (Layouts::Exists()) Layouts::Get().Changed(*this);
}

void RectTransform::SettleLayouts() const { Layouts::Get().SettleFor(*this); }

}  // namespace engine
