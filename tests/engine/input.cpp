/*
 * Feeds an Input with finger and key events and looks at what it shows after NextFrame, which
 * hands over what came in since the call before.
 */
#include "engine/input.h"

#include "engine/screen.h"

using namespace engine;

TEST(Input, AQuickTapIsSeenForOneFrameWithAllItsEvents) {
  Screen screen(1440, 2560);
  Input input;
  input.TouchDown(0, {100, 200});
  input.TouchMove(0, {140, 200});
  input.TouchUp(0, {140, 210});
  EXPECT_TRUE(input.Touches().empty()) << "shows from the next frame on";
  input.NextFrame();
  ASSERT_EQ(input.Touches().size(), 1u);
  // This reference points into the current frame's list, so it is read before the next NextFrame.
  // The movement covers the whole way, from 100, 200 to 140, 210.
  const Touch& touch = input.Touches()[0];
  EXPECT_TRUE(touch.began && touch.ended);
  EXPECT_EQ(touch.moved, (Vec2{40, 10}));
  EXPECT_EQ(input.Events().size(), 3u);
  EXPECT_EQ(input.SidewaysMovement(), 1) << "40 pixels are 20 design units here";
  input.NextFrame();
  EXPECT_TRUE(input.Touches().empty());
  EXPECT_TRUE(input.Events().empty());
}

TEST(Input, FingersAreKeptApartAndStrayEventsChangeNothing) {
  Screen screen(720, 1280);
  Input input;
  input.TouchMove(0, {5, 5});  // a mouse without its button
  input.TouchUp(3, {5, 5});
  input.TouchDown(1, {10, 10});
  input.TouchDown(2, {20, 20});
  input.TouchDown(1, {99, 99});
  input.KeyDown(Key::Back);
  input.NextFrame();
  // Two of the five touch calls count, the first downs of fingers 1 and 2. Another down of a
  // finger that is already down adds nothing, and the key is not among these events.
  EXPECT_EQ(input.Events().size(), 2u);
  EXPECT_TRUE(input.WentDown(Key::Back));
  input.TouchUp(1, {10, 10});
  input.TouchMove(2, {25, 20});
  input.NextFrame();
  EXPECT_FALSE(input.WentDown(Key::Back));
  ASSERT_EQ(input.Touches().size(), 2u);
  EXPECT_TRUE(input.Touches()[0].ended);
  EXPECT_FALSE(input.Touches()[1].began);
  EXPECT_EQ(input.Touches()[1].moved, (Vec2{5, 0}));
  input.NextFrame();
  ASSERT_EQ(input.Touches().size(), 1u);
  EXPECT_EQ(input.Touches()[0].id, 2);
}
