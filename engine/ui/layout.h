// Layouts: rows, columns and grids that place their children, and rectangles that fit what they hold.
//
// A layout runs when something that it goes by has changed, and not before somebody reads a rectangle below it, a
// finger comes down or a picture is drawn. Children that are switched off take no part.
#pragma once

#include <vector>

#include "engine/service.h"
#include "engine/text/text_layout.h"  // AlignX, AlignY
#include "engine/ui/rect_transform.h"

namespace engine {

// What an element would like to be along one axis; below 0: no opinion.
struct LayoutSize {
  float min = -1, preferred = -1, flexible = -1;
};

// A component with an opinion on the size of its object: texts, pictures, layouts, lists of the game.
// Axis 0 is the width; heights are asked for once the widths stand.
class LayoutSizes {
 public:
  virtual LayoutSize GetLayoutSize(int axis) = 0;
  virtual int LayoutPriority() const { return 0; }  // the highest one with an opinion wins, the larger of equals

 protected:
  ~LayoutSizes() = default;
};
LayoutSize GetLayoutSize(Object& object, int axis);  // of all its components; never below 0

// Sizes said by hand.
class LayoutElement : public Component, public LayoutSizes {
 public:
  bool ignore = false;  // placed by its anchors, whatever the layout above does
  Vec2 min{-1, -1}, preferred{-1, -1}, flexible{-1, -1};

  LayoutSize GetLayoutSize(int axis) override;
  int LayoutPriority() const override { return 1; }
  void FieldsChanged() override;  // call it after changing a value
  void Activated() override { FieldsChanged(); }
  void Deactivated() override { FieldsChanged(); }
  void Fields(engine::Fields& f) { f(FIELDS(ignore, min, preferred, flexible)); }
};

// Sets rectangles: its own or its children's.
class Layout : public Component {
 public:
  virtual void Measure(int /*axis*/) {}  // everything below has been measured
  virtual void Arrange(int axis) = 0;    // everything above stands
  virtual bool PlacesChildren() const = 0;
  void FieldsChanged() override;  // call it after changing a value
  void RectChanged() override { FieldsChanged(); }
  void Activated() override { FieldsChanged(); }
};

// Takes its own size from what is in it.
class FitContent : public Layout {
 public:
  enum class Fit { None, Min, Preferred };
  friend constexpr const char* EnumNames(Fit) { return "None|Min|Preferred"; }
  Fit width = Fit::None, height = Fit::None;

  void Arrange(int axis) override;
  bool PlacesChildren() const override { return false; }
  void RectChanged() override {}
  void Fields(engine::Fields& f) { f(FIELDS(width, height)); }
};

class LayoutGroup : public Layout, public LayoutSizes {
 public:
  Vec4 padding;  // left, bottom, right, top
  Vec2 spacing;
  AlignX alignX = AlignX::Left;
  AlignY alignY = AlignY::Top;

  LayoutSize GetLayoutSize(int axis) override { return sizes_[axis]; }
  bool PlacesChildren() const override { return true; }
  void Fields(engine::Fields& f) { f(FIELDS(padding, spacing, alignX, alignY)); }

 protected:
  const std::vector<RectTransform*>& Children();  // those that take part; until the next call
  float PaddingBefore(int axis) const { return axis ? padding.w : padding.x; }
  float Padding(int axis) const { return axis ? padding.y + padding.w : padding.x + padding.z; }
  // Where `used` units begin in the room that the padding leaves.
  float Start(int axis, float used) const;
  static void Place(RectTransform& child, int axis, float at, float size);
  LayoutSize sizes_[2];

 private:
  std::vector<RectTransform*> children_;
};

// Cells of one size, row by row.
class GridLayout : public LayoutGroup {
 public:
  Vec2 cellSize{100, 100};
  int columns = 0, rows = 0;  // at most one of them; none: as many columns as fit
  bool columnsFirst = false;  // fills column by column

  void Measure(int axis) override;
  void Arrange(int axis) override;
  void Fields(engine::Fields& f) { LayoutGroup::Fields(f), f(FIELDS(cellSize, columns, rows, columnsFirst)); }

 private:
  int Columns(int count) const;
  int Rows(int count) const;
};

// One row or one column. Children keep their size along an axis unless the layout `sizes` it: then they fill the room
// across the line; along it each gets what it prefers, less down to its minimum when room is short, and the flexible
// ones share what is left over.
class LineLayout : public LayoutGroup {
 public:
  bool sizesWidth = false, sizesHeight = false;

  void Measure(int axis) override;
  void Arrange(int axis) override;
  void Fields(engine::Fields& f) { LayoutGroup::Fields(f), f(FIELDS(sizesWidth, sizesHeight)); }

 protected:
  virtual int Along() const = 0;

 private:
  bool Sizes(int axis) const { return axis ? sizesHeight : sizesWidth; }
  LayoutSize SizeOf(RectTransform& child, int axis) const;
};
class HorizontalLayout : public LineLayout {
 public:
 protected:
  int Along() const override { return 0; }
};
class VerticalLayout : public LineLayout {
 public:
 protected:
  int Along() const override { return 1; }
};

// The layouts that are due. A part of the engine.
class Layouts : public Service<Layouts> {
 public:
  Layouts() { RectTransform::layoutsDue_ = false; }
  ~Layouts() { RectTransform::layoutsDue_ = false; }

  void Changed(RectTransform& at);
  void SettleFor(const RectTransform& reader);  // what has a say in this rectangle
  void SettleAll();
  static void Place(RectTransform& child, int axis, float at, float size) { child.PlaceFromCorner(axis, at, size); }

 private:
  void Run(RectTransform& root);
  std::vector<Ref<RectTransform>> due_;
  RectTransform* running_ = nullptr;
};

}  // namespace engine
