// A long list made of few cells: those that scroll out on one side come in again on the other, and whoever owns the
// list is asked to fill them with the entries that they show now. In a panel it is "Kit/List":
//
//   class MailInfinity : public Vyx::UI::InfinityBase<MailOneCtrl> {};
//   mInfinity->updatecallback = {this, &MailUICtrl::Fill};   // void Fill(int entry, MailOneCtrl& cell)
//   mInfinity->Show(int(mails.size()));
#pragma once

#include <vector>

#include "engine/ui/layout.h"
#include "engine/ui/scroll_rect.h"

namespace Vyx::UI {

// Lies in the content of a scroll view. A row is a line of cells across the way of scrolling.
class InfinityScrollGroup : public engine::Component, public engine::LayoutSizes {
 public:
  enum class Axis { Horizontal, Vertical };  // along which entries fill first; the list scrolls along the other
  friend constexpr const char* EnumNames(Axis) { return "Horizontal|Vertical"; }

  engine::Ref<engine::Object> copyItemChild;  // what cells are copied from
  engine::Ref<engine::ScrollRect> scrollRect;
  engine::Ref<engine::Object> empty;  // is shown while there are no entries
  int itemCount = 0;
  engine::Vec4 padding;                      // left, bottom, right, top
  engine::Vec2 cellSize{100, 100}, spacing;  // 0: as large as what cells are copied from
  Axis sortAxis = Axis::Horizontal;
  int constraintCount = 1;  // cells in a row
  float MinScrollLength = 0;

  engine::CallbackList<void(int entry, engine::Object& cell)> updateChildCallBack;
  engine::CallbackList<void(engine::Vec2)> onSizeChange;  // of the whole list, after every layout

  // Makes all cells anew. Without a number there are as many as the view shows.
  void Init(int displayCount, int itemCount, engine::Object* copyItemChild = nullptr);
  void SetDisplayCount(int newCount);
  void SetItemCount(int newCount);
  void RefreshAll() { Place(true); }
  void Show(int newCount) { itemCount = std::max(newCount, 0), Place(true); }  // so many entries, all of them new
  void ScrollToItem(int itemIndex);                                            // its row comes to the start of the view
  int displayItemCount() const { return int(cells_.size()); }

  void Created() override;
  engine::LayoutSize GetLayoutSize(int axis) override;
  void Fields(engine::Fields& f);

 private:
  struct Cell {
    engine::Ref<engine::RectTransform> rect;
    int entry = -1;  // what it was filled with; -1: hidden
  };
  bool MakeCell();
  bool FillView();  // whether it took more cells
  void Place(bool fillAll);
  void UpdateSize();
  void OnScrolled(engine::Vec2);
  int Rows() const { return (itemCount + constraintCount - 1) / constraintCount; }

  std::vector<Cell> cells_;  // as they are shown
  std::vector<engine::Ref<engine::RectTransform>> spare_;
  int lastRowIndex = 0;  // the first row that the cells show
  bool fillsView_ = false;
  engine::Vec2 size_;
};

// Gives the content of the scroll view the length of the list in it.
class InfinityScrollContent : public engine::Component {
 public:
  void Created() override;

 private:
  void FitContent(engine::Vec2 size);
  engine::Ref<InfinityScrollGroup> group_;
};

// What most lists are: entries of one kind, shown by the component T of their cells.
template <class T>
class InfinityBase : public engine::Component {
 public:
  engine::Ref<InfinityScrollGroup> infinity;
  engine::Ref<engine::Object> copyItem;
  int initDisplayCount = 0;  // cells; 0: as many as the view shows
  engine::Callback<void(int entry, T& cell)> updatecallback;

  void Init(int itemcount) {
    begun_ = true;
    copyItem->SetActive(false);
    infinity->updateChildCallBack = {this, &InfinityBase::UpdateChildCallbak};
    infinity->Init(initDisplayCount, itemcount, copyItem.get());
  }
  void Show(int itemcount) { begun_ ? infinity->Show(itemcount) : Init(itemcount); }  // all entries are new
  void SetItemCount(int itemcount) { infinity->SetItemCount(itemcount); }             // those that were there stay
  void Refresh() { infinity->RefreshAll(); }

  void Fields(engine::Fields& f) { f(FIELDS(infinity, copyItem, initDisplayCount)); }

 private:
  void UpdateChildCallbak(int entry, engine::Object& cell) {
    if (T* one = cell.Get<T>()) updatecallback(entry, *one);
  }
  bool begun_ = false;
};

}  // namespace Vyx::UI
