#include "engine/text/text_layout.h"

#include <gmock/gmock.h>

#include "engine/resources.h"

namespace engine {
namespace {

class TextLayoutTest : public ::testing::Test {
 protected:
  Fonts fonts{Resources::UsualFolder() + "/fonts"};
  TextLayout layout;
};

TEST_F(TextLayoutTest, WrapsAtTheWidthOfTheBox) {
  TextStyle style;
  float one = fonts.Measure("Hero", style).x, both = fonts.Measure("Hero Hero", style).x;
  EXPECT_GT(one, 40);
  EXPECT_GT(both, 2 * one);
  fonts.LayOut("Hero Hero", style, {both - 1, 100}, layout);
  EXPECT_THAT(layout.lineStarts, ::testing::ElementsAre(0, 5));
  EXPECT_FLOAT_EQ(layout.size.x, one);
  EXPECT_EQ(layout.glyphs.size(), 8u);
}

}  // namespace
}  // namespace engine
