/*
 * Checks a horizontal list that brings one entry to rest in the middle of its view. The fixture
 * builds the list from a card template and two callbacks: one writes the entry into the card, the
 * other notes which entry came to rest. The tests move the list by touches or by GotoInt, let
 * frames pass, and read the active cards back through Cards and MiddleOf.
 */
#include "ui/scroll_int_ctrl.h"

#include "tests/harness/interface.h"

using namespace engine;

namespace {

struct Card : Component {
  int entry = -1;
};

struct CarouselTest : InterfaceTest {
  CarouselTest() {
    list.vertical = false;
    list.copyItem = &Box("card", list.GetObject(), {0, 0, 200, 300});
    list.copyItem->Add<Card>();
    list.copyItem->GetRect()->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    list.copyItem->GetRect()->SetPivot({0.5f, 0.5f});
    Object& child = Object::Make("mScrollChild", &list.content->GetObject());
    child.Add<RectTransform>().SetAnchors({0, 0.5f}, {0, 0.5f});
    child.GetRect()->SetSize({0, 0});
    list.mScrollChild = &child;
    list.OnUpdateOne = [](int entry, Card& card) { card.entry = entry; };
    list.OnScrollEnd = [this](int entry, Card* card) {
      rested = entry;
      EXPECT_TRUE(card && card->entry == entry);
    };
    // Init comes after both callbacks are set, since it already fills cards and tells the first
    // rest: rested is 0 before a test runs a frame.
    list.Init(7);
  }
  // "entry:scale" of all cards that are seen, from left to right.
  std::string Cards() {
    // The map sorts by entry, and the scale is cut, not rounded: 1.5 becomes 1.500000 and then
    // 1.50.
    std::map<int, float> seen;
    for (Card* card : list.mScrollChild->GetAllBelow<Card>()) {
      if (card->Active()) seen[card->entry] = card->GetObject().LocalScale().x;
    }
    std::string text;
    for (auto [entry, scale] : seen) text += std::to_string(entry) + ":" + std::to_string(scale).substr(0, 4) + " ";
    return text;
  }
  float MiddleOf(int entry) {
    for (Card* card : list.mScrollChild->GetAllBelow<Card>()) {
      if (card->Active() && card->entry == entry) return card->GetObject().GetRect()->WorldRect().Centre().x;
    }
    return -1;
  }
  ScrollIntCtrl<Card>& list = AddView<ScrollIntCtrl<Card>>(Box("view", root, {0, 300, 720, 400}), {100, 400});
  int rested = -1;
};

TEST_F(CarouselTest, TheOneInTheMiddleIsTheLargestAndFarOnesHaveNoCard) {
  EXPECT_EQ(rested, 0);
  EXPECT_EQ(Cards(), "0:1.50 1:1.00 2:1.00 3:1.00 ");
  EXPECT_NEAR(MiddleOf(0), 360, 0.01f);
  Slide({500, 500}, {180, 500}, 4, false);  // a fifth of the way from 1 to 2
  // The scale falls from 1.5 to 1 over the distance of one entry: entry 1 is 0.2 away, so 1.5 -
  // 0.5 * 0.2 = 1.4, and entry 2 is 0.8 away, so 1.1. A card takes 7 characters here, so 21 hold
  // three.
  EXPECT_EQ(Cards().substr(0, 21), "0:1.00 1:1.40 2:1.10 ");
  input.TouchUp(0, {180, 500});
  list.GotoInt(7, false);
  list.GotoInt(6, false);
  EXPECT_EQ(rested, 6);
  EXPECT_EQ(Cards(), "3:1.00 4:1.00 5:1.00 6:1.50 ");
  list.GotoInt(2, true);
  Frames(10);
  EXPECT_EQ(rested, 6);
  Frames(25);
  EXPECT_EQ(rested, 2);
  EXPECT_NEAR(MiddleOf(2), 360, 0.01f);
}

TEST_F(CarouselTest, HoweverAFingerLeavesItOneComesToTheMiddle) {
  for (auto [from, to, steps] : {std::tuple(500, 380, 30), {600, 200, 4}, {200, 700, 3}, {300, 420, 12}}) {
    // Reset, so that the rest of the round before cannot pass for this one.
    rested = -1;
    Slide({float(from), 500}, {float(to), 500}, steps);
    Frames(200);
    ASSERT_GE(rested, 0) << from;
    EXPECT_NEAR(MiddleOf(rested), 360, 0.01f) << from;
  }
  rested = -1;
  Slide({600, 500}, {100, 500}, 3);
  input.TouchDown(0, {300, 500});  // a finger stops it on its way, and leaves
  Frames(2);
  input.TouchUp(0, {300, 500});
  Frames(60);
  ASSERT_GE(rested, 0);
  EXPECT_NEAR(MiddleOf(rested), 360, 0.01f);
  list.DeInit();
  EXPECT_EQ(Cards(), "");
  list.Init(1);
  EXPECT_EQ(Cards(), "0:1.50 ");
  EXPECT_NEAR(MiddleOf(0), 360, 0.01f);
}

}  // namespace
