/*
 * Shows a long list through a few cells that are moved and refilled as the view scrolls.
 * OnScrolled turns the position of the content into a first row and rotates cells_ to match; Place
 * then positions each cell, asks the owner to fill those whose entry changed, and ends in
 * UpdateSize, which reports the length of the whole list. InfinityScrollContent passes that length
 * on to the content. Cell k always stands for entry k + constraintCount * lastRowIndex, and the
 * order of cells_ must keep to that.
 */
#include "ui/infinity_scroll_group.h"

#include "core/debugger.h"
#include "engine/numbers.h"

using namespace engine;

namespace Vyx::UI {

void InfinityScrollGroup::Fields(engine::Fields& f) {
  f("copyItemChild", copyItemChild, Need::Optional)("empty", empty, Need::Optional)(
      FIELDS(itemCount, scrollRect, padding, cellSize, spacing, sortAxis, constraintCount, MinScrollLength));
}

void InfinityScrollGroup::Created() {
  constraintCount = std::max(constraintCount, 1);
  if (scrollRect) scrollRect->onValueChanged.Add({this, &InfinityScrollGroup::OnScrolled});
  if (!cells_.empty()) UpdateSize();  // filled before it was first shown
}

void InfinityScrollGroup::Init(int displayCount, int newCount, Object* item) {
  for (Cell& cell : cells_) {
    if (cell.rect) Destroy(&cell.rect->GetObject());
  }
  cells_.clear();
  if (item) copyItemChild = item;
  if (cellSize == Vec2{} && copyItemChild) cellSize = copyItemChild->GetRect()->Size();
  itemCount = std::max(newCount, 0);
  fillsView_ = displayCount < 1;
  SetDisplayCount(displayCount);
  Place(false);
}

// Surplus cells leave from the front and wait hidden in spare_, where MakeCell looks before it
// copies. Nothing is placed or filled here: added cells stay hidden until the next Place.
void InfinityScrollGroup::SetDisplayCount(int newCount) {
  while (displayItemCount() > std::max(newCount, 0)) {
    if (auto& rect = cells_.front().rect) {
      rect->GetObject().SetActive(false);
      spare_.push_back(rect);
    }
    cells_.erase(cells_.begin());
  }
  while (displayItemCount() < newCount && MakeCell()) {
  }
}

// A row that is half seen at the top leaves room for another half at the end.
bool InfinityScrollGroup::FillView() {
  if (!fillsView_ || !scrollRect) return false;
  const RectTransform& view = scrollRect->viewport ? *scrollRect->viewport : *scrollRect->GetObject().GetRect();
  bool down = sortAxis == Axis::Horizontal;
  float rows = down ? view.Height() / (cellSize.y + spacing.y) : view.Width() / (cellSize.x + spacing.x);
  // A view of 450 with cells of 100 and no spacing gives 5 rows and one more, so 6; with 2 cells
  // in a row that is 12 cells. Rows() caps this for short lists. The number only grows here.
  int before = displayItemCount(), seen = std::min(ToInt(std::ceil(rows)) + 1, Rows()) * constraintCount;
  if (seen > before) SetDisplayCount(seen);
  return displayItemCount() > before;
}

bool InfinityScrollGroup::MakeCell() {
  Ref<RectTransform> rect;
  if (!spare_.empty()) {
    rect = spare_.front();
    spare_.erase(spare_.begin());
  } else if (copyItemChild && copyItemChild->GetRect()) {
    Object& made = Clone(*copyItemChild, &GetObject());
    made.SetActive(false);
    rect = made.GetRect();
    // Anchors and pivot in the upper left corner make the positions in Place count from there,
    // right and down.
    rect->SetAnchors({0, 1}, {0, 1});
    rect->SetPivot({0, 1});
    rect->SetSizeDelta(cellSize);
  } else {
    Debugger::LogError("copyItem(" + (copyItemChild ? copyItemChild->name : "") + ") is not a RectTransform type");
    return false;
  }
  cells_.push_back({rect});
  return true;
}

void InfinityScrollGroup::SetItemCount(int newCount) {
  itemCount = std::max(newCount, 0);
  Place(false);
}

void InfinityScrollGroup::Place(bool fillAll) {
  FillView();
  if (empty) empty->SetActive(itemCount == 0);
  Vec2 stride = cellSize + spacing;
  for (int k = 0; k < displayItemCount(); ++k) {
    Ref<RectTransform> rect = cells_[size_t(k)].rect;
    if (!rect) continue;
    // With 3 cells in a row and lastRowIndex 2, cell 4 lies in row 3 at place 1 and shows entry
    // 10.
    int row = lastRowIndex + k / constraintCount, place = k % constraintCount;
    if (sortAxis == Axis::Vertical) std::swap(row, place);
    rect->SetAnchoredPosition({padding.x + stride.x * float(place), -padding.w - stride.y * float(row)});
    Object& object = rect->GetObject();
    object.SetOrder(size_t(k));
    int entry = k + constraintCount * lastRowIndex;
    object.name = "Item_(" + ToText(entry) + ")";
    bool shown = entry < itemCount, fill = shown && (fillAll || cells_[size_t(k)].entry != entry);
    // A hidden cell forgets its entry, so it is filled again when the list grows back instead of
    // showing old content.
    cells_[size_t(k)].entry = shown ? entry : -1;
    object.SetActive(shown);
    if (fill) updateChildCallBack(entry, object);
  }
  UpdateSize();
}

void InfinityScrollGroup::UpdateSize() {
  Vec2 stride = cellSize + spacing;
  bool down = sortAxis == Axis::Horizontal;
  // Each stride includes a gap, but none follows the last cell, so one spacing is taken off.
  size_ = {stride.x * float(down ? constraintCount : Rows()) + padding.x + padding.z - spacing.x,
           stride.y * float(down ? Rows() : constraintCount) + padding.y + padding.w - spacing.y};
  float& length = down ? size_.y : size_.x;
  length = std::max(length, MinScrollLength);
  if (RectTransform* rect = GetObject().GetRect()) {
    rect->SetSize(size_);
    rect->LayoutChanged();
  }
  onSizeChange(size_);
}

LayoutSize InfinityScrollGroup::GetLayoutSize(int axis) {
  float size = axis ? size_.y : size_.x;
  return {size, size, -1};
}

void InfinityScrollGroup::OnScrolled(Vec2) {
  if (!scrollRect || !scrollRect->content) return;
  Vec2 at = scrollRect->content->AnchoredPosition();
  float passed = sortAxis == Axis::Horizontal ? (at.y - padding.w) / (cellSize.y + spacing.y)
                                              : (-at.x - padding.x) / (cellSize.x + spacing.x);
  // ToInt of the passed rows gives the first one in view; the clamp holds it within the list when
  // the content is pulled past either end.
  int row = std::clamp(ToInt(passed), 0, std::max(Rows() - 1, 0)), moved = row - lastRowIndex;
  // Within the same row there is nothing to do, unless the view has grown and took more cells.
  if (!moved && !FillView()) return;
  lastRowIndex = row;
  // Cells that stay in view keep their entries; however far the jump was, the others are filled anew.
  if (int64_t count = displayItemCount()) {
    // With 12 cells, 2 in a row, one row forward gives 2: the two front cells go to the end. One
    // row back gives 10, which brings the last two to the front. Adding count keeps the remainder
    // from being negative, and 64 bits keep a far jump from overflowing.
    int64_t first = (int64_t(moved) * constraintCount % count + count) % count;
    std::rotate(cells_.begin(), cells_.begin() + first, cells_.end());
  }
  Place(false);
}

void InfinityScrollGroup::ScrollToItem(int itemIndex) {
  if (itemIndex < 0 || itemIndex >= itemCount || !scrollRect || !scrollRect->content) return;
  RectTransform& content = *scrollRect->content;
  // The division of integers drops the place within the row: entry 7 with 3 in a row is in row 2.
  float row = float(itemIndex / constraintCount);
  Vec2 at = content.AnchoredPosition();
  if (sortAxis == Axis::Horizontal) {
    at.y = (cellSize.y + spacing.y) * row + padding.w;
  } else {
    at.x = -padding.x - (cellSize.x + spacing.x) * row;
  }
  content.SetAnchoredPosition(at);
  scrollRect->StandWithin();
  // Brings the cells to the row of the new position before all of them are filled again.
  OnScrolled({});
  RefreshAll();
}

void InfinityScrollContent::Created() {
  group_ = GetObject().GetBelow<InfinityScrollGroup>();
  if (group_) group_->onSizeChange.Add({this, &InfinityScrollContent::FitContent});
}

void InfinityScrollContent::FitContent(Vec2 size) {
  RectTransform* rect = GetObject().GetRect();
  if (!rect || !group_) return;
  Vec2 own = rect->SizeDelta();
  // Only the length along the scrolling changes; the content keeps its own size across it.
  bool down = group_->sortAxis == InfinityScrollGroup::Axis::Horizontal;
  rect->SetSizeDelta(down ? Vec2{own.x, size.y} : Vec2{size.x, own.y});
}

}  // namespace Vyx::UI
