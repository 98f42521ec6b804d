/*
 * Checks the layout's height, scale and widths for three screen shapes.
 */
#include "core/layout_size.h"

#include <gtest/gtest.h>

TEST(LayoutSize, FollowsTheShapeOfTheScreen) {
  struct Case {
    int width, height, layoutHeight;
    float scale, real, screenWidth;
  };
  // On the tall screen the scale is 1280 / 1560, about 0.8205, and 720 times that gives 590.77; on
  // the broad one it stays 1.
  for (const Case& c : {Case{720, 1280, 1280, 1, 720, 720}, Case{1080, 2340, 1560, 0.8205f, 590.77f, 590.77f},
                        Case{1536, 2048, 960, 1, 720, 960}}) {
    engine::Screen screen(c.width, c.height);
    EXPECT_EQ(GameLogic::Height(), c.layoutHeight);
    EXPECT_NEAR(GameLogic::WidthScaleAll(), c.scale, 1e-4f) << c.width;
    EXPECT_NEAR(GameLogic::WidthReal(), c.real, 0.01f) << c.width;
    EXPECT_NEAR(GameLogic::ScreenSize().x, c.screenWidth, 0.01f) << c.width;
  }
}
