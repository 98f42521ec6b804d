/*
 * Checks a scroll view that turns whole pages, and at the end a plain vertical list. The page
 * fixture lays five pages side by side and records the page that the view tells at the end of a
 * drag. Tests let go slowly with ReleaseAt or quickly with Flick, or call SetPage, and then run
 * frames until the glide is over. Positions go from 0 to 1 over four page widths, so page 3 rests
 * at 0.75.
 */
#include "ui/scroll_rect_base.h"

#include "engine/clock.h"
#include "tests/harness/interface.h"

using engine::Object;

namespace {

class PageViewTest : public InterfaceTest {
 protected:
  PageViewTest() {
    auto& grid = view.content->GetObject().Add<engine::GridLayout>();
    grid.cellSize = {720, 900};
    view.content->SetAnchors({0, 0}, {1, 1});
    view.content->SetOffsets({0, 0}, {0, 0});
    for (int i = 0; i < 5; ++i) Box("page" + std::to_string(i), view.content->GetObject(), {});
    view.vertical = view.inertia = false;
    view.SetWhole(grid, 5);
    view.EndDragItem = [this](int page) { chosen = page; };
    // The grid needs frames to lay out its pages before positions and widths mean anything.
    Frames(2);
  }
  // Drags to a place and stays there for a moment.
  int ReleaseAt(float position) {
    view.SetHorizontalPosition(position + 20.f / 2880);
    Slide({400, 500}, {380, 500}, 1, false);
    // Two frames of a single pixel keep the last moves small; the 20 pixels of the slide alone
    // would be enough for a flick.
    input.TouchMove(0, {381, 500});
    engine.Frame();
    input.TouchMove(0, {380, 500});
    engine.Frame();
    input.TouchUp(0, {380, 500});
    engine.Frame();
    return chosen;
  }
  // Moves the finger by all the pixels in one frame; negative ones turn forward. The result is the
  // page told last, which stays from an earlier release if this one tells none.
  int Flick(float pixels) {
    input.TouchDown(0, {400, 500});
    engine.Frame();
    input.TouchMove(0, {400 + pixels, 500});
    engine.Frame();
    input.TouchUp(0, {400 + pixels, 500});
    engine.Frame();
    return chosen;
  }
  ScrollRectBase& view = AddView<ScrollRectBase>(Box("view", root, {0, 100, 720, 900}), {});
  int chosen = -1;
};

TEST_F(PageViewTest, ASlowReleaseChoosesThePageUnderThePlace) {
  EXPECT_EQ(view.content->Width(), 3600);
  EXPECT_EQ(view.content->GetObject().Child(4)->GetRect()->WorldRect().x, 2880);
  // The limit between pages 1 and 2 fits five equal shares of the range: 0.39 * 5 = 1.95 gives 1
  // and 0.41 * 5 = 2.05 gives 2. The nearest resting place would be page 2 for both.
  for (auto [position, page] : {std::pair(0.39f, 1), {0.41f, 2}, {0.99f, 4}, {0.02f, 0}}) {
    EXPECT_EQ(ReleaseAt(position), page) << position;
    Frames(120);
    EXPECT_FLOAT_EQ(view.HorizontalPosition(), float(page) / 4) << "it glides to the whole page";
    EXPECT_TRUE(view.bSendFinish());
  }
}

TEST_F(PageViewTest, AFlickTurnsOnePageAndStepsOverLocks) {
  view.SetPage(2, false);
  EXPECT_EQ(Flick(-20), 3) << "exactly the threshold is a flick";
  // Only a frame has passed since the last flick, so the step counts from the page chosen, not
  // from where the glide has got to.
  EXPECT_EQ(Flick(-25), 4);
  EXPECT_EQ(Flick(-25), 4) << "there is no further page";
  EXPECT_EQ(Flick(25), 3);

  auto locks = std::make_shared<ScrollRectBase::Locks>(5);
  // The view shares the locks with the test, so those set later count without another call.
  view.SetLocks(locks);
  view.SetPage(2, false);
  (*locks)[3] = true;
  EXPECT_EQ(Flick(-25), 4);
  // 0.7 * 5 = 3.5 lies on page 3.
  EXPECT_EQ(ReleaseAt(0.7f), 4) << "page 3 is locked: the page stays";
  (*locks)[0] = (*locks)[1] = (*locks)[2] = true;
  EXPECT_EQ(Flick(25), 4) << "all locked on that side";
}

// A second finger let go of what the first one held, and the page glided away below it.
TEST_F(PageViewTest, OneFingerHoldsThePages) {
  Slide({600, 500}, {300, 500}, 5, false);
  const float held = view.HorizontalPosition();
  EXPECT_GT(held, 0);
  input.TouchDown(1, {200, 700});
  engine.Frame();
  input.TouchMove(1, {100, 700});
  engine.Frame();
  input.TouchUp(1, {100, 700});
  Frames(30);
  EXPECT_EQ(view.HorizontalPosition(), held);
  EXPECT_EQ(chosen, -1);

  view.GetObject().SetActive(false);  // a run begins, and the finger goes meanwhile
  input.TouchUp(0, {300, 500});
  Frames(2);
  view.GetObject().SetActive(true);
  // The drag whose end came while the view was inactive must not hold up this glide.
  view.SetPage(3, true);
  Frames(120);
  EXPECT_FLOAT_EQ(view.HorizontalPosition(), 0.75f) << "pages turn again";
}

TEST_F(PageViewTest, PagesSetFromCodeTellWhenTheyHaveArrived) {
  int arrived = 0;
  view.SetPage(3, true, [&] { ++arrived; });
  engine.Frame();
  // The first frame covers 7/60 of the way from 0 to 0.75.
  EXPECT_NEAR(view.HorizontalPosition(), 0.75f * 7 / 60, 1e-5);
  EXPECT_EQ(arrived, 0);
  engine::Clock::Get().SetTimeScale(0);
  float at = (engine.Frame(), view.HorizontalPosition());
  Frames(10);
  EXPECT_EQ(view.HorizontalPosition(), at) << "it waits while the game is paused";
  engine::Clock::Get().SetTimeScale(1);
  Frames(120);
  EXPECT_EQ(arrived, 1);
  EXPECT_EQ(view.GetPage(), 3);
  Flick(25);
  Frames(120);
  EXPECT_EQ(arrived, 2) << "told again after every later glide";

  // From its own news a view may go on to the next page.
  view.SetPage(0, true, [&] { view.SetPage(1, true); });
  Frames(300);
  EXPECT_EQ(view.GetPage(), 1);
}

TEST_F(PageViewTest, DragsCanBeRefusedAndHandedOn) {
  int drags = 0, clicks = 0;
  view.Drag = [&](const engine::PointerEvent&) { ++drags; };
  view.OnClick = [&] { ++clicks; };
  view.bUseScrollEvent = false;
  Flick(-100);
  EXPECT_EQ(view.HorizontalPosition(), 0);
  EXPECT_EQ(drags, 0);
  engine::PointerEvent event;
  event.position = event.pressPosition = {400, 500};
  view.OnBeginDragInternal(event);
  event.position = {100, 500};
  event.delta = {-300, 0};
  view.OnDragInternal(event);
  // 300 of 2880 pixels make 0.104. The Internal methods work although bUseScrollEvent keeps the
  // view's own touches out.
  EXPECT_GT(view.HorizontalPosition(), 0.1f) << "handed on by somebody else";
  EXPECT_TRUE(view.bDragging());
  view.SetUseDrag(false);
  EXPECT_FALSE(view.bDragging());
  Frames(120);
  EXPECT_EQ(view.HorizontalPosition(), 0) << "the glide goes on at once";

  view.bUseScrollEvent = true;
  view.SetUseDrag(true);
  Flick(-100);
  EXPECT_EQ(drags, 2);
  EXPECT_EQ(chosen, 1);
  Tap({400, 500});
  EXPECT_EQ(clicks, 1);
}

TEST_F(InterfaceTest, AListGlidesToAPlace) {
  auto& list = AddView<ScrollRectBase>(Box("list", root, {0, 100, 720, 900}), {720, 3000});
  list.horizontal = false;
  list.Goto(500, false);
  EXPECT_EQ(list.content->AnchoredPosition().y, 500);
  list.Goto(1000, true);
  engine.Frame();
  // A frame covers a fifth of the way: 500 + 500 * 0.2 = 600.
  EXPECT_FLOAT_EQ(list.content->AnchoredPosition().y, 600);
  Frames(60);
  EXPECT_NEAR(list.content->AnchoredPosition().y, 1000, 2.5);
  EXPECT_NE(list.content->AnchoredPosition().y, 1000) << "it ends close by, without a last jump";
}

}  // namespace
