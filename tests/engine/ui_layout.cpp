/*
 * Checks how rectangles get their places and sizes, from bare anchors to grids, lines and nested
 * layouts that fit their content. Most tests build a small tree, change it and read the result
 * without running a frame, so a read has to bring the layout up to date itself. Fields of a layout
 * that are set after a read are followed by FieldsChanged before the next one.
 */
#include "engine/ui/layout.h"

#include "engine/engine.h"

namespace engine {
namespace {

class LayoutTest : public ::testing::Test {
 protected:
  RectTransform& Box(const char* name, Object* parent, Vec2 size) {
    auto& rect = Object::Make(name, parent).Add<RectTransform>();
    rect.SetSize(size);
    return rect;
  }
  // "x y w h" of each child, from the parent's upper left corner.
  std::string Places(Object& parent) {
    std::string text;
    Rect outer = parent.GetRect()->WorldRect();
    for (auto& child : parent.Children()) {
      Rect r = child->GetRect()->WorldRect();
      // World coordinates grow upwards, so the distance from the parent's top is taken to get a y
      // that grows downwards.
      for (float value : {r.x - outer.x, outer.Top() - r.Top(), r.width, r.height}) {
        text += std::to_string(int(std::round(value))) + " ";
      }
      text.back() = '|';
    }
    return text;
  }
  Engine engine{{}};
};

TEST_F(LayoutTest, RectanglesHangOnTheirAnchors) {
  RectTransform& root = Box("root", nullptr, {400, 200});
  RectTransform& bar = Box("bar", &root.GetObject(), {0, 0});
  bar.SetAnchors({0, 0}, {1, 0});
  bar.SetOffsets({10, 5}, {-10, 45});
  // Anchored across the bottom of a root 400 wide, it reaches from 10 to 390. The root is centred
  // on the origin, hence the left edge at -200 + 10 = -190 below.
  EXPECT_EQ(bar.Size(), (Vec2{380, 40}));
  EXPECT_EQ(bar.WorldRect(), (Rect{-190, -95, 380, 40}));
  root.SetSize({500, 200});
  EXPECT_EQ(bar.Width(), 480);
  EXPECT_EQ(bar.SizeDelta(), (Vec2{-20, 40})) << "beyond the span of the anchors";

  RectTransform& dot = Box("dot", &bar.GetObject(), {10, 10});
  dot.SetAnchors({1, 0.5f}, {1, 0.5f});
  dot.SetAnchoredPosition({-20, 0});
  // The anchor is at the right end of a bar 480 wide, 240 from its centre, less 20. Setting x to 0
  // by hand then reads as -240 from that anchor.
  EXPECT_EQ(dot.GetObject().LocalPosition(), (Vec3{220, 0, 0}));
  dot.GetObject().SetLocalPosition({0, 3, 0});
  EXPECT_EQ(dot.AnchoredPosition(), (Vec2{-240, 3})) << "a place set by hand";
  dot.GetObject().SetLocalEuler({0, 0, 45});
  // This is the upright box around the turned square, so its corners are outside of the square
  // itself.
  Rect round = dot.WorldRect();
  EXPECT_TRUE(dot.Contains(round.Centre()));
  EXPECT_FALSE(dot.Contains({round.x + 1, round.y + 1})) << "the corner around a turned rectangle";
}

TEST_F(LayoutTest, ACloneStandsWithItsSizes) {
  Object& holder = Box("holder", nullptr, {300, 300}).GetObject();
  RectTransform& outer = Box("outer", &holder, {0, 0});
  outer.SetAnchors({0, 0}, {1, 1});
  RectTransform& inner = Box("inner", &outer.GetObject(), {0, 0});
  inner.SetAnchors({0, 0}, {0.5f, 1});
  // The copy is made in an inactive tree, and its sizes must still be right: half of 300 is 150.
  holder.SetActive(false);
  Object& copy = Clone(outer.GetObject(), &holder);
  EXPECT_EQ(copy.Child(0)->GetRect()->Size(), (Vec2{150, 300}));
}

TEST_F(LayoutTest, AGridIsUpToDateWhenItIsRead) {
  Object& grid = Box("grid", nullptr, {250, 100}).GetObject();
  auto& layout = grid.Add<GridLayout>();
  layout.cellSize = {100, 50};
  layout.spacing = {10, 5};
  for (const char* name : {"a", "b", "c"}) Box(name, &grid, {1, 1});
  // Two cells and a gap need 210 of the 250; a third would need 320 and starts a new row at 50 + 5
  // = 55.
  EXPECT_EQ(Places(grid), "0 0 100 50|110 0 100 50|0 55 100 50|");
  grid.Child(0)->SetActive(false);
  // Without the inactive child, c is second: its centre lies 110 + 50 from the left edge, which is
  // at -125.
  EXPECT_EQ(grid.Child(2)->Position().x, 35) << "also through the object's own place";
  grid.Child(0)->SetActive(true);
  grid.Child(2)->SetFirst();
  EXPECT_EQ(grid.Find("c")->GetRect()->AnchoredPosition(), (Vec2{50, -25}));
  Destroy(grid.Child(0));
  EXPECT_EQ(grid.Find("a")->GetRect()->AnchoredPosition(), (Vec2{50, -25})) << "what is to be destroyed has left";
  // The destroyed child is really gone after a frame, so Child(0) is now a, and b remains alone.
  engine.Frame();
  grid.Child(0)->SetParent(nullptr);
  EXPECT_EQ(Places(grid), "0 0 100 50|");
  layout.columns = 1;
  layout.alignX = AlignX::Right;
  layout.FieldsChanged();
  EXPECT_EQ(Places(grid), "150 0 100 50|");
}

TEST_F(LayoutTest, LinesShareTheirRoom) {
  Object& line = Box("line", nullptr, {300, 80}).GetObject();
  auto& layout = line.Add<HorizontalLayout>();
  layout.spacing = {10, 0};
  layout.padding = {5, 0, 5, 0};
  layout.alignY = AlignY::Middle;
  for (const char* name : {"a", "b"}) Box(name, &line, {60, 40});
  EXPECT_EQ(Places(line), "5 20 60 40|75 20 60 40|") << "children keep their sizes";

  auto& a = line.Child(0)->Add<LayoutElement>();
  a.min = {40, 10};
  a.preferred = {100, 30};
  auto& b = line.Child(1)->Add<LayoutElement>();
  b.min = {20, 10};
  b.flexible = {1, 1};
  layout.sizesWidth = layout.sizesHeight = true;
  layout.FieldsChanged();
  // Padding and gap leave 280. The first gets its preferred 100 and the flexible one the other
  // 180.
  EXPECT_EQ(Places(line), "5 0 100 80|115 0 180 80|") << "the flexible one takes the rest";
  line.GetRect()->SetSize({110, 80});
  // Now 90 are left. The minimums take 40 and 20, and the remaining 30 go to the first, which
  // prefers more.
  EXPECT_EQ(Places(line), "5 0 70 80|85 0 20 80|") << "too narrow: down to the minimum";
}

// A list whose rows fit their content, inside a scrolled content that fits the rows.
TEST_F(LayoutTest, FittingGoesUpThroughNestedLayouts) {
  Object& content = Box("content", nullptr, {200, 10}).GetObject();
  content.GetRect()->SetPivot({0.5f, 1});
  content.Add<FitContent>().height = FitContent::Fit::Preferred;
  content.Add<VerticalLayout>().sizesHeight = true;
  for (const char* name : {"first", "second"}) {
    Object& row = Box(name, &content, {200, 10}).GetObject();
    row.Add<VerticalLayout>().padding = {0, 4, 0, 6};
    Box("text", &row, {50, 30});
  }
  // Each row is its text plus padding, 30 + 4 + 6 = 40.
  EXPECT_EQ(content.GetRect()->Height(), 80);
  content.Find("first/text")->GetRect()->SetSize({50, 130});
  EXPECT_EQ(Places(content), "0 0 200 140|0 140 200 40|");
}

}  // namespace
}  // namespace engine
