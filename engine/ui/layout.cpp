/*
 * Measures and places rectangles that depend on each other, and keeps a queue of those that need
 * it. Layouts::Changed() climbs to the topmost rectangle concerned and queues it; SettleFor() and
 * SettleAll() later hand it to Run(). A run measures from the leaves up and arranges from the root
 * down, first for widths and then for heights. Groups keep what they measured in sizes_, so
 * Measure() has to come before Arrange() on the same axis.
 */
#include "engine/ui/layout.h"

#include "engine/log.h"

namespace engine {
namespace {

float AxisOf(Vec2 v, int axis) { return axis ? v.y : v.x; }

// The layout of this object that places its children, or none.
Layout* GroupOf(const Object& object) {
  // The first enabled one in component order wins.
  for (auto& component : object.Components()) {
    if (!component->Enabled()) continue;
    Layout* layout = Cast<Layout>(component.get());
    if (layout && layout->PlacesChildren()) return layout;
  }
  return nullptr;
}

bool TakesPart(const Object& child) {
  // ActiveSelf() looks at the child's own switch. A LayoutElement's `ignore` counts only while
  // that element is enabled.
  if (!child.GetRect() || !child.ActiveSelf() || child.Doomed()) return false;
  auto* element = child.Get<LayoutElement>();
  return !element || !element->ignore || !element->Enabled();
}

template <class F>
void ForEachLayout(Object& object, F&& call) {
  // Goes by index and reads the size anew each time, since a call may change the list of
  // components and would break an iterator.
  for (size_t i = 0; i < object.Components().size(); ++i) {
    Component& component = *object.Components()[i];
    if (!component.Enabled()) continue;
    if (Layout* layout = Cast<Layout>(&component)) call(*layout);
  }
}

// Objects that a layout above places, and those they place in turn.
void MeasureBelow(Object& object, int axis) {
  // Children come first because a group adds up their sizes. Without a group here the descent
  // ends: what lies below belongs to another root.
  if (GroupOf(object)) {
    for (size_t i = 0; i < object.Children().size(); ++i) {
      if (TakesPart(*object.Child(i))) MeasureBelow(*object.Child(i), axis);
    }
  }
  ForEachLayout(object, [&](Layout& layout) { layout.Measure(axis); });
}

void ArrangeBelow(Object& object, int axis) {
  // First its own size, then what is in it.
  for (bool children : {false, true}) {
    ForEachLayout(object, [&](Layout& layout) {
      if (layout.PlacesChildren() == children) layout.Arrange(axis);
    });
  }
  if (!GroupOf(object)) return;
  for (size_t i = 0; i < object.Children().size(); ++i) {
    if (TakesPart(*object.Child(i))) ArrangeBelow(*object.Child(i), axis);
  }
}

}  // namespace

// Min, preferred and flexible are decided separately, each by the highest priority that has an
// opinion on it. If a picture prefers 64 at priority 0 and a LayoutElement says only preferred 100
// at priority 1, the result prefers 100 and keeps the picture's minimum of 0.
LayoutSize GetLayoutSize(Object& object, int axis) {
  LayoutSize best;
  LayoutSize priority{-1e9f, -1e9f, -1e9f};
  auto take = [](float& value, float& rank, float offered, float offeredRank) {
    if (offered < 0 || offeredRank < rank) return;
    value = offeredRank > rank ? offered : std::max(value, offered);
    rank = offeredRank;
  };
  for (auto& component : object.Components()) {
    if (!component->Enabled()) continue;
    LayoutSizes* sizes = Cast<LayoutSizes>(component.get());
    if (!sizes) continue;
    LayoutSize offered = sizes->GetLayoutSize(axis);
    float rank = float(sizes->LayoutPriority());
    take(best.min, priority.min, offered.min, rank);
    take(best.preferred, priority.preferred, offered.preferred, rank);
    take(best.flexible, priority.flexible, offered.flexible, rank);
  }
  best.min = std::max(best.min, 0.f);
  // A minimum of 120 lifts a preferred 100 to 120, so nobody who interpolates between them gets a
  // reversed range.
  best.preferred = std::max(best.preferred, best.min);
  best.flexible = std::max(best.flexible, 0.f);
  return best;
}

LayoutSize LayoutElement::GetLayoutSize(int axis) {
  return {AxisOf(min, axis), AxisOf(preferred, axis), AxisOf(flexible, axis)};
}

void LayoutElement::FieldsChanged() {
  if (RectTransform* rect = GetObject().GetRect()) rect->LayoutChanged();
}

void Layout::FieldsChanged() {
  if (RectTransform* rect = GetObject().GetRect()) rect->LayoutChanged();
}

void FitContent::Arrange(int axis) {
  Fit fit = axis ? height : width;
  RectTransform* rect = GetObject().GetRect();
  if (fit == Fit::None || !rect) return;
  // Asks all components of the object, so a group beside this one answers with what it measured
  // earlier in the same pass.
  LayoutSize size = engine::GetLayoutSize(GetObject(), axis);
  float wanted = fit == Fit::Min ? size.min : size.preferred;
  Vec2 now = rect->Size();
  rect->SetSize(axis ? Vec2{now.x, wanted} : Vec2{wanted, now.y});
}

// --- groups ---

const std::vector<RectTransform*>& LayoutGroup::Children() {
  children_.clear();
  for (auto& child : GetObject().Children()) {
    if (TakesPart(*child)) children_.push_back(child->GetRect());
  }
  return children_;
}

float LayoutGroup::Start(int axis, float used) const {
  // Spare room is shared by alignment: 0 puts the block at the beginning, 1 in the middle, 2 at
  // the end. With a width of 200, padding of 10 on both sides, 100 used and alignment 1, it starts
  // at 10 + 80 / 2 = 50. On axis 1 distances count down from the top.
  float room = AxisOf(GetObject().GetRect()->Size(), axis) - Padding(axis);
  return PaddingBefore(axis) + (room - used) * float(axis ? int(alignY) : int(alignX)) / 2;
}

void LayoutGroup::Place(RectTransform& child, int axis, float at, float size) { Layouts::Place(child, axis, at, size); }

int GridLayout::Columns(int count) const {
  // A fixed number of columns goes before a fixed number of rows. Seven children in 3 rows need 3
  // columns, rounded up.
  if (columns > 0) return columns;
  if (rows > 0) return std::max(1, (count + rows - 1) / rows);
  // The last cell has no spacing after it, so one spacing is added to the room: 320 wide with
  // cells of 100 and spacing 10 gives 330 / 110 = 3. The 0.001 absorbs rounding, and the result is
  // at least 1 because others divide by it.
  float room = GetObject().GetRect()->Width() - Padding(0) + spacing.x;
  return std::max(1, int((room + 0.001f) / std::max(cellSize.x + spacing.x, 0.001f)));
}

int GridLayout::Rows(int count) const {
  if (rows > 0) return rows;
  // Rounds up, and gives 0 when there are no children. For a free grid Columns() reads the current
  // width, which must be final by then.
  int wide = Columns(count);
  return (count + wide - 1) / wide;
}

void GridLayout::Measure(int axis) {
  int count = int(Children().size());
  auto length = [&](int cells) {
    return Padding(axis) + float(cells) * (AxisOf(cellSize, axis) + AxisOf(spacing, axis)) -
           (cells ? AxisOf(spacing, axis) : 0);
  };
  bool free = axis == 0 && columns <= 0 && rows <= 0;  // the width decides; asked for one, all stand in a row
  int cells = axis ? Rows(count) : free ? count : Columns(count);
  // A free grid can shrink to one column but prefers a single row: five cells of 100 with spacing
  // 10 report 100 and 540, plus padding.
  sizes_[axis] = {length(free ? std::min(count, 1) : cells), length(cells), -1};
}

void GridLayout::Arrange(int axis) {
  auto& children = Children();
  int count = int(children.size()), wide = Columns(count), high = Rows(count);
  float cell = AxisOf(cellSize, axis), step = cell + AxisOf(spacing, axis);
  // Counts the cells that a short line fills, so two children in a row of five are aligned as two
  // cells.
  int used = axis ? std::min(high, columnsFirst ? count : high) : std::min(wide, columnsFirst ? wide : count);
  float start = Start(axis, float(used) * step - AxisOf(spacing, axis));
  for (int i = 0; i < count; ++i) {
    // An empty grid has 0 rows; the maximum keeps the divisor above zero.
    int column = columnsFirst ? i / std::max(high, 1) : i % wide;
    int row = columnsFirst ? i % std::max(high, 1) : i / wide;
    Place(*children[size_t(i)], axis, start + step * float(axis ? row : column), cell);
  }
}

LayoutSize LineLayout::SizeOf(RectTransform& child, int axis) const {
  // On an axis that the layout doesn't size, the child's present size serves as both minimum and
  // preferred, so it is neither squeezed nor stretched.
  if (Sizes(axis)) return engine::GetLayoutSize(child.GetObject(), axis);
  float size = AxisOf(child.Size(), axis);
  return {size, size, 0};
}

void LineLayout::Measure(int axis) {
  LayoutSize all{0, 0, 0};
  auto& children = Children();
  for (RectTransform* child : children) {
    LayoutSize one = SizeOf(*child, axis);
    // Along the line sizes add up; across it the largest child decides.
    if (axis == Along()) {
      all = {all.min + one.min, all.preferred + one.preferred, all.flexible + one.flexible};
    } else {
      all = {std::max(all.min, one.min), std::max(all.preferred, one.preferred), std::max(all.flexible, one.flexible)};
    }
  }
  float extra = Padding(axis);
  if (axis == Along() && !children.empty()) extra += AxisOf(spacing, axis) * float(children.size() - 1);
  sizes_[axis] = {all.min + extra, all.preferred + extra, all.flexible};
}

void LineLayout::Arrange(int axis) {
  auto& children = Children();
  float room = AxisOf(GetObject().GetRect()->Size(), axis);
  if (axis != Along()) {
    for (RectTransform* child : children) {
      LayoutSize wish = SizeOf(*child, axis);
      // Fills the room within the padding, but never goes below the child's minimum, even if it
      // then sticks out.
      float size = Sizes(axis) ? std::max(room - Padding(axis), wish.min) : wish.preferred;
      Place(*child, axis, Start(axis, size), size);
    }
    return;
  }
  const LayoutSize& all = sizes_[axis];
  // The share of the way from minimum to preferred that the room allows. Totals of 100 and 200 in
  // a room of 150 give 0.5, so a child with 20 and 60 gets 40. Both totals include padding and
  // spacing, as does the room.
  float squeeze = all.preferred > all.min ? Clamp01((room - all.min) / (all.preferred - all.min)) : 0;
  float left = std::max(room - all.preferred, 0.f);  // for the flexible ones
  float gap = AxisOf(spacing, axis);
  // Flexible children use up the spare room, leaving nothing to align. Otherwise the padding is
  // taken off the total because Start() already allows for it.
  float at =
      all.flexible > 0 ? PaddingBefore(axis) : Start(axis, Lerp(all.min, all.preferred, squeeze) - Padding(axis));
  for (RectTransform* child : children) {
    LayoutSize wish = SizeOf(*child, axis);
    float size = Lerp(wish.min, wish.preferred, squeeze);
    // With 60 left over, children of flexible 1 and 2 receive 20 and 40.
    if (all.flexible > 0) size += left * wish.flexible / all.flexible;
    Place(*child, axis, at, size);
    at += size + gap;
  }
}

// --- what is due ---

void Layouts::Changed(RectTransform& at) {
  // Climbs as long as the parent has a group, because a change of size here can shift everything
  // that those groups place.
  RectTransform* root = &at;
  while (RectTransform* above = root->ParentRect()) {
    if (!GroupOf(above->GetObject())) break;
    root = above;
  }
  // Placing children during a run reports changes back to the same root; without the first test it
  // would queue itself again. The second keeps duplicates out of due_.
  if (root == running_ || root->layoutDue_) return;
  bool any = false;
  ForEachLayout(root->GetObject(), [&](Layout&) { any = true; });
  if (!any) return;
  root->layoutDue_ = true;
  due_.push_back(root);
  RectTransform::layoutsDue_ = true;
}

void Layouts::Run(RectTransform& root) {
  root.layoutDue_ = false;
  // Takes out this root and any references that have become empty.
  std::erase_if(due_, [&](auto& one) { return !one || one == &root; });
  if (!due_.size()) RectTransform::layoutsDue_ = false;
  // Hidden ones wait: being shown makes them due again.
  if (!root.GetObject().Active() || root.GetObject().Doomed()) return;
  Keep<RectTransform> keep(&root);
  running_ = &root;
  // Widths are fully arranged before heights are measured, since a height may depend on the width,
  // as the rows of a free grid do.
  for (int axis : {0, 1}) {
    Guarded("layout of " + root.GetObject().name, [&] {
      MeasureBelow(root.GetObject(), axis);
      ArrangeBelow(root.GetObject(), axis);
    });
  }
  running_ = nullptr;
}

void Layouts::SettleFor(const RectTransform& reader) {
  // Layouts read rectangles while they run; settling again from there would start a run inside a
  // run.
  if (running_) return;
  // From the top: what stands above decides about what lies below. Layouts that make each other due for ever are cut.
  for (int rounds = 0; rounds < 100; ++rounds) {
    RectTransform* top = nullptr;
    // Walks all the way up and keeps the last due one found, which is the highest. The search
    // starts over after each run, because a run can make others due.
    for (const RectTransform* at = &reader; at; at = at->ParentRect()) {
      if (at->layoutDue_) top = const_cast<RectTransform*>(at);
    }
    if (!top) return;
    Run(*top);
  }
  Report(LogKind::Error, "The layout around " + reader.GetObject().name + " never comes to rest");
}

void Layouts::SettleAll() {
  for (size_t rounds = 0; !due_.empty() && rounds < 1000; ++rounds) {
    RectTransform* next = due_.front().get();
    if (next) {
      // Due ancestors run first, then this one, which removes it from the queue.
      SettleFor(*next);
    } else {
      due_.erase(due_.begin());
    }
  }
  RectTransform::layoutsDue_ = !due_.empty();
}

}  // namespace engine
