#include "engine/ui/rect_transform.h"

namespace engine {

RectTransform* RectTransform::ParentRect() const {
  Object* parent = GetObject().parent_;
  return parent ? parent->rect_ : nullptr;
}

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
  Update();
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
  anchorMin_ = min;
  anchorMax_ = max;
  Update();
}

void RectTransform::Update() {
  Object& object = GetObject();
  RectTransform* parent = ParentRect();
  Vec2 outer = parent ? parent->size_ : Vec2{};
  Vec2 size{(anchorMax_.x - anchorMin_.x) * outer.x + sizeDelta_.x,
            (anchorMax_.y - anchorMin_.y) * outer.y + sizeDelta_.y};
  Vec2 place = AnchorPoint() + anchoredPosition_;
  bool resized = !(size == size_);
  size_ = size;
  object.PlaceByRect({place.x, place.y, object.localPosition_.z});
  // Children hang on size and pivot; both may have changed.
  for (size_t i = 0; i < object.children_.size(); ++i) {
    if (RectTransform* child = object.children_[i]->rect_) child->Update();
  }
  if (!resized) return;
  for (size_t i = 0; i < object.components_.size(); ++i) {
    if (object.components_[i]->created_) object.components_[i]->RectChanged();
  }
}

void RectTransform::PlacedByHand() {
  Vec3 local = GetObject().LocalPosition();
  anchoredPosition_ = Vec2{local.x, local.y} - AnchorPoint();
}

Vec2 RectTransform::OffsetMin() const {
  return anchoredPosition_ - Vec2{sizeDelta_.x * pivot_.x, sizeDelta_.y * pivot_.y};
}
Vec2 RectTransform::OffsetMax() const { return OffsetMin() + sizeDelta_; }

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
  sizeDelta_ = max - min;
  anchoredPosition_ = min + Vec2{sizeDelta_.x * pivot_.x, sizeDelta_.y * pivot_.y};
  Update();
}

void RectTransform::SetSize(Vec2 size) { SetSizeDelta(sizeDelta_ + size - size_); }

Rect RectTransform::LocalRect() const { return {-pivot_.x * size_.x, -pivot_.y * size_.y, size_.x, size_.y}; }

Rect RectTransform::WorldRect() const {
  Rect local = LocalRect();
  const Mat4& world = GetObject().World();
  Vec2 min{INFINITY, INFINITY}, max{-INFINITY, -INFINITY};
  for (Vec2 corner : {Vec2{local.x, local.y}, Vec2{local.Right(), local.y}, Vec2{local.x, local.Top()},
                      Vec2{local.Right(), local.Top()}}) {
    Vec3 at = world.Point({corner.x, corner.y, 0});
    min = {std::min(min.x, at.x), std::min(min.y, at.y)};
    max = {std::max(max.x, at.x), std::max(max.y, at.y)};
  }
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

}  // namespace engine
