/*
 * Places scene objects under a parent and pins interface rectangles to a point of it.
 */
#include "core/game_tools.h"

#include "engine/ui/rect_transform.h"

using engine::Object;

namespace {

// Both anchors get the same point, so the rectangle's size doesn't follow its parent's.
void Hang(Object& object, engine::Vec2 anchor, engine::Vec2 pivot) {
  engine::RectTransform* rect = object.GetRect();
  if (!rect) return;
  rect->SetAnchors(anchor, anchor);
  rect->SetPivot(pivot);
}

}  // namespace

// The local values are reset after the move, since KeepLocal carries over the child's old ones.
// LayoutChanged comes last, once the anchored position is zero.
void GameTools::SetParentNormal(Object& child, Object& parent) {
  child.SetParent(&parent, Object::Placement::KeepLocal);
  child.SetLocalPosition({});
  child.SetLocalScale({1, 1, 1});
  child.SetLocalRotation({});
  if (auto* rect = child.GetRect()) {
    rect->SetAnchoredPosition({});
    rect->LayoutChanged();  // a layout around it has the last word
  }
}

void GameTools::SetLeft(Object& object) { Hang(object, {0, 1}, {0, 0.5f}); }
void GameTools::SetLeftTop(Object& object) { Hang(object, {0, 1}, {0, 1}); }
void GameTools::SetTop(Object& object) { Hang(object, {0.5f, 1}, {0.5f, 1}); }

void GameUtility::AddChildToTarget(Object& target, Object& child) {
  GameTools::SetParentNormal(child, target);
  child.SetLayerBelow(target.Layer());
}
