/*
 * Fits a tree of flat elements to the screen and changes the drawing scope on the way down through
 * it. An outermost canvas joins the event system's list when activated and scales its object so
 * that referenceWidth units span the screen, again after each resize. A canvas inside another
 * keeps its size and only changes the sort key. RectMask narrows the clip that the scope carries
 * to everything below.
 */
#include "engine/ui/canvas.h"

#include "engine/project.h"
#include "engine/screen.h"
#include "engine/ui/event_system.h"

namespace engine {

Canvas* Canvas::Above(const Object& element) {
  for (const Object* at = &element; at; at = at->Parent()) {
    if (Canvas* canvas = at->Get<Canvas>()) return canvas;
  }
  return nullptr;
}

Canvas* Canvas::Outermost() const {
  Canvas* outermost = const_cast<Canvas*>(this);
  for (Object* above = GetObject().Parent(); above; above = above->Parent()) {
    // Disabled canvases do not count, so one that lies below a disabled canvas can still be the
    // outermost.
    if (Canvas* canvas = above->Get<Canvas>(); canvas && canvas->Enabled()) outermost = canvas;
  }
  return outermost;
}

float Canvas::ScaleFactor() const {
  return Screen::kDesignWidth / Outermost()->referenceWidth / Screen::Get().UnitsPerPixel();
}

void Canvas::Activated() {
  GetObject().GetOrAdd<RectTransform>();
  if (Outermost() == this) EventSystem::Get().canvases_.push_back(this);
  Screen::Get().onResize.Add({this, &Canvas::Fit});
  Fit();
}

void Canvas::Deactivated() {
  std::erase_if(EventSystem::Get().canvases_, [&](auto& canvas) { return !canvas || canvas == this; });
  Screen::Get().onResize.Remove({this, &Canvas::Fit});
}

void Canvas::Fit() {
  if (!Active() || Outermost() != this) return;
  float scale = Screen::kDesignWidth / referenceWidth;
  RectTransform& rect = *GetObject().GetRect();
  Vec2 screen{Screen::kDesignWidth, Screen::Get().DesignHeight()};
  // With a referenceWidth of 360 the scale is 2: the rectangle is 360 units wide and covers 720
  // design units.
  rect.SetSize(screen / scale);
  GetObject().SetLocalScale({scale, scale, scale});
  Vec2 pivot = rect.Pivot();
  // The position is that of the pivot: a pivot of 0.5 goes to x = 360, which leaves the left edge
  // at 0.
  GetObject().SetPosition({screen.x * pivot.x, screen.y * pivot.y, 0});
}

void Canvas::Enter(DrawScope& scope) {
  std::string_view layer = sortingLayer;
  // Only the first canvas on the way down falls back to "UI"; one further in without a layer keeps
  // the layer it inherits, but still sets its own order.
  if (layer.empty() && !scope.flat) layer = "UI";
  if (!layer.empty()) scope.key.layer = int16_t(Project::Get().SortingLayer(layer));
  scope.flat = true;
  scope.key.order = order;
}

void RectMask::Enter(DrawScope& scope) {
  Rect own = GetObject().GetRect()->WorldRect();
  if (scope.clip.width > 0) {
    Vec2 from{std::max(own.x, scope.clip.x), std::max(own.y, scope.clip.y)};
    Vec2 to{std::min(own.Right(), scope.clip.Right()), std::min(own.Top(), scope.clip.Top())};
    // Masks that do not overlap give a negative width or height here, which the test below
    // catches.
    own = {from.x, from.y, to.x - from.x, to.y - from.y};
  }
  static constexpr Rect kNowhere{-1e6f, -1e6f, 1, 1};  // an empty one would cut nothing
  scope.clip = own.width > 0 && own.height > 0 ? own : kNowhere;
}

}  // namespace engine
