// The scroll view of all screens. Beyond what every scroll view does it can turn pages: a drag then ends on a whole
// page, chosen by place or by a flick, and the view glides there.
#pragma once

#include <memory>
#include <vector>

#include "engine/ui/layout.h"
#include "engine/ui/scroll_rect.h"

class ScrollRectBase : public engine::ScrollRect, public engine::PointerClickHandler {
 public:
  using PointerEvent = engine::PointerEvent;
  using Locks = std::vector<bool>;

  engine::CallbackList<void(const PointerEvent&)> BeginDrag, Drag, EndDrag;  // after the view's own part
  engine::CallbackList<void()> OnClick;
  engine::CallbackList<void(int page)> EndDragItem;  // a drag has chosen its page
  engine::CallbackList<void(engine::Vec2)> ValueChanged;

  bool UseWhole = false;          // turns pages
  bool DragDisableForce = false;  // no drags, whatever UseDrag says
  bool bUseScrollEvent = true;    // listens to fingers; others may still hand it their drags
  float SpeedCritical = 20;       // pixels in one event that make a drag a flick

  bool UseDrag() const { return !DragDisableForce && useDrag_; }
  void SetUseDrag(bool use);
  bool bDragging() const { return dragging_; }
  bool bSendFinish() const { return sendFinish_; }  // the last glide has arrived

  // --- pages ---
  void SetWhole(const engine::GridLayout& grid, int count);  // as long or high as a cell of the grid
  // Locked ones are never chosen by a drag. The list is shared: what is changed in it later counts too.
  void SetLocks(std::shared_ptr<const Locks> locks) { locks_ = std::move(locks); }
  // `onFinish` is called when the view has arrived there, and again after each later glide until it is replaced.
  void SetPage(int page, bool animate, engine::Callback<void()> onFinish = {});
  int GetPage() const;  // under the current place
  int GetNextUnlock(int page, bool left) const;
  void UpdateScrollEndPos() { scrollEnd_ = PositionOf(currentPage_); }

  // Moves the content to this place along the scroll axis.
  void Goto(float value, bool playanimation);
  void RemoveAllListeners() { onValueChanged.Clear(); }

  // The same as the events, without asking whether drags are allowed.
  virtual void OnBeginDragInternal(const PointerEvent& event);
  virtual void OnDragInternal(const PointerEvent& event);
  virtual void OnEndDragInternal(const PointerEvent& event);

  void Created() override { onValueChanged = {this, &ScrollRectBase::OnScrolled}; }
  void Deactivated() override {
    dragging_ = false;  // nobody tells it when the finger goes
    ScrollRect::Deactivated();
  }
  void FrameStep() override;
  void OnPointerClick(const PointerEvent&) override { OnClick(); }
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void Fields(engine::Fields& f) {
    ScrollRect::Fields(f),
        f(FIELDS(UseWhole))("UseDrag", useDrag_)(FIELDS(DragDisableForce, bUseScrollEvent, SpeedCritical));
  }

 private:
  bool Listens() const { return bUseScrollEvent && UseDrag(); }
  void OnScrolled(engine::Vec2 position);
  float PositionOf(int page) const { return pageCount_ > 1 ? float(page) / float(pageCount_ - 1) : 0; }
  void ChoosePage();
  void GlideToPage();
  void GlideToPlace();
  float Place() const;
  void SetPlace(float value);

  bool useDrag_ = true;
  bool dragging_ = false, sendFinish_ = false;
  float scrollPercent_ = 0;  // of the way to the right, as last told
  float speed_ = 0;          // pixels to the right in the last drag event

  int pageCount_ = 0, currentPage_ = 0;
  float scrollEnd_ = 0;  // where the page glide goes
  std::shared_ptr<const Locks> locks_;
  engine::Callback<void()> onPageFinish_;

  bool gliding_ = false;  // to a place
  float glideEnd_ = 0, glideAt_ = 0;
};
