/*
 * Scrolls a long list inside a view 900 high and checks which entries get filled, which are in
 * sight and how large the content becomes. The fixture builds the view and the group, whose
 * callback notes each entry it fills. A test calls Init with a number of cells and of entries,
 * then scrolls or changes the count. Filled() empties the notes as it returns them, so each check
 * sees what happened since the last.
 */
#include "ui/infinity_scroll_group.h"

#include <gmock/gmock.h>

#include "tests/harness/interface.h"

using engine::Object;
using testing::ElementsAre;
using Vyx::UI::InfinityScrollGroup;

namespace {

struct LongListTest : InterfaceTest {
  engine::ScrollRect& view = AddView<engine::ScrollRect>(Box("view", root, {0, 100, 720, 900}), {720, 900});
  Object& cell = Box("cell", root, {});
  InfinityScrollGroup& group = Make();
  std::vector<int> filled;

  // Runs while the fixture's members are still being built, before filled exists, so it may hook
  // up the callback but must not cause an entry to be filled.
  InfinityScrollGroup& Make() {
    view.movement = engine::ScrollRect::Movement::Clamped;
    Object& object = Object::Make("Grid", &view.content->GetObject());
    // Switched off while it is put together, so the group goes live with scrollRect and the
    // content's component already in place.
    object.SetActive(false);
    auto& rect = object.Add<engine::RectTransform>();
    rect.SetAnchors({0, 1}, {0, 1});
    rect.SetPivot({0, 1});
    auto& made = object.Add<InfinityScrollGroup>();
    made.scrollRect = &view;
    view.content->GetObject().Add<Vyx::UI::InfinityScrollContent>();
    object.SetActive(true);
    made.updateChildCallBack.Add([this](int entry, Object& shown) {
      filled.push_back(entry);
      EXPECT_EQ(shown.name, "Item_(" + std::to_string(entry) + ")");
    });
    return made;
  }
  std::vector<int> Filled() { return std::exchange(filled, {}); }
  std::vector<int> ScrollTo(float y) {
    view.content->SetAnchoredPosition({0, y});
    Frames(2);
    return Filled();
  }
  // The entries in sight, from the top.
  std::vector<std::string> Seen() {
    std::vector<std::pair<float, std::string>> seen;
    for (auto& child : group.GetObject().Children()) {
      if (child->Active()) seen.push_back({-child->GetRect()->AnchoredPosition().y, child->name});
    }
    std::sort(seen.begin(), seen.end());
    std::vector<std::string> names;
    for (auto& [y, name] : seen) names.push_back(name.substr(6, name.size() - 7));
    return names;
  }
};

TEST_F(LongListTest, OnlyWhatScrollsInIsFilled) {
  group.Init(12, 100, &cell);
  Frames(2);
  EXPECT_EQ(Filled().size(), 12u);
  EXPECT_EQ(view.content->Height(), 10000);
  // At 250 the first entry in sight is 2, so the cells of 0 and 1 move down to 12 and 13; the
  // other ten keep what they show.
  EXPECT_THAT(ScrollTo(250), ElementsAre(12, 13));
  EXPECT_THAT(ScrollTo(0), ElementsAre(0, 1));
  EXPECT_EQ(ScrollTo(5000).size(), 12u) << "a jump leaves nothing of the old place";
  EXPECT_EQ(Seen().front(), "50");
  EXPECT_EQ(Seen().back(), "61");
}

TEST_F(LongListTest, TheNumberOfEntriesMayChange) {
  group.Init(12, 2, &cell);
  EXPECT_THAT(Filled(), ElementsAre(0, 1));
  group.SetItemCount(4);
  EXPECT_THAT(Filled(), ElementsAre(2, 3));
  EXPECT_THAT(Seen(), ElementsAre("0", "1", "2", "3"));
  group.SetItemCount(1);
  EXPECT_THAT(Seen(), ElementsAre("0"));
  group.SetItemCount(2);
  EXPECT_THAT(Filled(), ElementsAre(1)) << "it was hidden meanwhile";
  group.RefreshAll();
  EXPECT_THAT(Filled(), ElementsAre(0, 1));
  group.SetDisplayCount(1);
  group.SetDisplayCount(3);
  EXPECT_EQ(group.GetObject().Children().size(), 12u) << "spare cells are used again";
}

// It showed nothing for a moment, and then slid.
TEST_F(LongListTest, OneThatBecameShorterStandsWithinItsNewEndsAtOnce) {
  view.movement = engine::ScrollRect::Movement::Elastic;
  group.Init(0, 100, &cell);
  EXPECT_EQ(group.displayItemCount(), 10) << "as many as the view shows, and one for a half at each end";
  ScrollTo(9100);
  group.SetItemCount(20);
  Frames(1);
  // 20 entries of 100 less the view's 900 make 1100 the new end. An elastic view would otherwise
  // spring back over several frames.
  EXPECT_EQ(view.content->AnchoredPosition().y, 1100);
  EXPECT_EQ(Seen().back(), "19");
  Slide({300, 500}, {300, 400}, 5, false);
  group.SetItemCount(12);
  float held = view.content->AnchoredPosition().y;
  Frames(1);
  EXPECT_EQ(view.content->AnchoredPosition().y, held) << "a finger holds it";
}

TEST_F(LongListTest, RowsMayHoldSeveralAndStandUpright) {
  group.constraintCount = 3;
  group.padding = {5, 20, 7, 10};
  group.spacing = {4, 6};
  group.Init(12, 7, &cell);
  // Seven entries in rows of three need 3 rows. Each cell of 100 counts with its gap as 104 by
  // 106; the last gap comes off again and the padding, 12 across and 30 down, goes on.
  EXPECT_EQ(group.GetObject().GetRect()->Size(), (engine::Vec2{3 * 104 + 12 - 4, 3 * 106 + 30 - 6}));
  group.MinScrollLength = 2000;
  group.SetItemCount(30);
  EXPECT_EQ(view.content->Height(), 2000);
  Frames(2);
  for (int none : {-1, 30}) group.ScrollToItem(none);
  EXPECT_EQ(view.content->AnchoredPosition().y, 0);
  group.ScrollToItem(7);
  Frames(2);
  // Entry 7 stands in row 7 / 3 = 2, below two rows of 106 and the top padding of 10.
  EXPECT_EQ(view.content->AnchoredPosition().y, 2 * 106 + 10);
  EXPECT_EQ(Seen().front(), "6");

  group.sortAxis = InfinityScrollGroup::Axis::Vertical;
  group.MinScrollLength = 0;
  group.SetItemCount(7);
  EXPECT_EQ(group.GetObject().GetRect()->Size(), (engine::Vec2{3 * 104 + 12 - 4, 3 * 106 + 30 - 6}));
  EXPECT_EQ(view.content->Width(), 320);
}

}  // namespace
