#include "ui/scroll_rect_base.h"

#include "core/math_vyx.h"
#include "core/updater.h"

using Vyx::Util::Updater;
namespace MathVyx = Vyx::Util::MathVyx;

// --- drags ---

void ScrollRectBase::SetUseDrag(bool use) {
  useDrag_ = use;
  if (use) return;
  dragging_ = false;
  LetGo();
}

void ScrollRectBase::OnBeginDrag(const PointerEvent& event) {
  if (Listens()) OnBeginDragInternal(event);
}
void ScrollRectBase::OnDrag(const PointerEvent& event) {
  if (Listens()) OnDragInternal(event);
}
void ScrollRectBase::OnEndDrag(const PointerEvent& event) {
  if (Listens()) OnEndDragInternal(event);
}

void ScrollRectBase::OnBeginDragInternal(const PointerEvent& event) {
  ScrollRect::OnBeginDrag(event);
  if (!HeldBy(event)) return;
  if (UseWhole) {
    dragging_ = true;
    sendFinish_ = false;
  }
  BeginDrag(event);
}

void ScrollRectBase::OnDragInternal(const PointerEvent& event) {
  if (!HeldBy(event)) return;
  ScrollRect::OnDrag(event);
  if (UseWhole) speed_ = event.delta.x;
  Drag(event);
}

void ScrollRectBase::OnEndDragInternal(const PointerEvent& event) {
  if (!HeldBy(event)) return;
  ScrollRect::OnEndDrag(event);
  if (UseWhole) ChoosePage();
  EndDrag(event);
}

void ScrollRectBase::OnScrolled(engine::Vec2 position) {
  scrollPercent_ = position.x;
  ValueChanged(position);
}

// --- pages ---

void ScrollRectBase::SetWhole(const engine::GridLayout& grid, int count) {
  UseWhole = true;
  pageCount_ = count;
  float page = horizontal ? grid.cellSize.x : grid.cellSize.y;
  if (content) content->SetSizeDelta({page * float(count - 1), 0});
}

int ScrollRectBase::GetPage() const {
  return MathVyx::Clamp(engine::ToInt(scrollPercent_ * float(pageCount_)), 0, std::max(pageCount_ - 1, 0));
}

int ScrollRectBase::GetNextUnlock(int page, bool left) const {
  int step = left ? -1 : 1;
  if (!locks_) return page + step;
  for (int next = page + step; next >= 0 && next < int(locks_->size()); next += step) {
    if (!(*locks_)[size_t(next)]) return next;
  }
  return page;
}

void ScrollRectBase::ChoosePage() {
  if (std::abs(speed_) < SpeedCritical) {
    int page = GetPage();
    if (!locks_ || (page < int(locks_->size()) && !(*locks_)[size_t(page)])) currentPage_ = page;
  } else {
    currentPage_ = MathVyx::Clamp(GetNextUnlock(currentPage_, speed_ > 0), 0, std::max(pageCount_ - 1, 0));
  }
  dragging_ = false;
  speed_ = 0;
  UpdateScrollEndPos();
  EndDragItem(currentPage_);
}

void ScrollRectBase::SetPage(int page, bool animate, engine::Callback<void()> onFinish) {
  currentPage_ = page;
  onPageFinish_ = std::move(onFinish);
  UpdateScrollEndPos();
  if (animate) {
    sendFinish_ = false;
    return;
  }
  if (horizontal) SetHorizontalPosition(scrollEnd_);
  if (vertical) SetVerticalPosition(scrollEnd_);
}

void ScrollRectBase::GlideToPage() {
  bool arrived = false;
  for (int axis : {0, 1}) {
    if (!(axis ? vertical : horizontal)) continue;
    auto at = [&] { return axis ? VerticalPosition() : HorizontalPosition(); };
    float next = engine::Lerp(at(), scrollEnd_, MathVyx::Clamp01(Updater::delta() * 7));
    engine::Vec2 length = content ? content->SizeDelta() : engine::Vec2{};
    if (std::abs(scrollEnd_ - next) * (axis ? length.y : length.x) < 2) {
      next = scrollEnd_;
      arrived = true;
    }
    SetNormalizedPosition(axis, next);
  }
  if (!arrived) return;
  sendFinish_ = true;
  auto finish = onPageFinish_;  // it may set the next page
  finish();
}

// --- places ---

float ScrollRectBase::Place() const {
  if (!content) return 0;
  return horizontal ? content->AnchoredPosition().x : content->AnchoredPosition().y;
}

void ScrollRectBase::SetPlace(float value) {
  if (!content) return;
  engine::Vec2 at = content->AnchoredPosition();
  content->SetAnchoredPosition(horizontal ? engine::Vec2{value, at.y} : engine::Vec2{at.x, value});
}

void ScrollRectBase::Goto(float value, bool playanimation) {
  if (!playanimation) SetPlace(value);
  glideAt_ = Place();
  if (!playanimation) return;
  glideEnd_ = value;
  gliding_ = true;
}

void ScrollRectBase::GlideToPlace() {
  if (std::abs(glideAt_ - glideEnd_) < 3) gliding_ = false;
  glideAt_ = engine::Lerp(Place(), glideEnd_, 0.2f);
  SetPlace(glideAt_);
}

void ScrollRectBase::FrameStep() {
  if (UseWhole && !dragging_ && !sendFinish_) GlideToPage();
  if (gliding_) GlideToPlace();
}
