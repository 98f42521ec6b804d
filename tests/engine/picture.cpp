#include "engine/picture.h"

using namespace engine;

TEST(Picture, PngKeepsEveryPixelAndRefusesWhatIsNone) {
  Picture drawn{3, 2, {0xff0000ff, 0x80ff0010, 0x00000000, 0xffffffff, 0x01020304, 0xff3f2a2b}};
  std::string bytes = ToPng(drawn);
  Picture read = FromPng(bytes);
  EXPECT_EQ(read.width, 3);
  EXPECT_EQ(read.pixels, drawn.pixels);
  EXPECT_THROW(FromPng("GIF89a"), std::runtime_error);
  EXPECT_THROW(FromPng(std::string_view(bytes).substr(0, bytes.size() / 2)), std::runtime_error);
}
