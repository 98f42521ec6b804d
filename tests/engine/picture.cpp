/*
 * Writes pictures as PNG and as runs, reads them back, and checks that foreign, shortened or
 * damaged bytes end in a runtime_error at worst.
 */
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

TEST(Picture, RunsKeepEveryPixelAndRefuseWhatIsDamaged) {
  Picture drawn{40, 200, {}};
  for (int i = 0; i < 8000; ++i) {  // a plain field, noise, stripes: each goes on where the rows are handed over
    drawn.pixels.push_back(i < 5000 ? 7u : i < 5400 ? uint32_t(i * 2654435761u) : uint32_t(i % 40 / 3));
  }
  std::string bytes = ToRuns(drawn);
  // The pixels take 32000 bytes as they are, and the 400 of noise alone take 1600, so the field
  // and the stripes must shrink to almost nothing.
  EXPECT_LT(bytes.size(), 2000u);
  EXPECT_EQ(FromRuns(bytes).pixels, drawn.pixels);
  EXPECT_EQ(FromRuns(bytes).width, 40);
  for (size_t cut : {0u, 5u, 12u, 600u})
    EXPECT_THROW(FromRuns(std::string_view(bytes).substr(0, cut)), std::runtime_error);
  for (size_t i = 0; i < 64; ++i) {
    std::string broken = bytes;
    broken[i] = char(broken[i] ^ 0x55);
    // A changed byte may still give some picture, so both outcomes pass; another kind of exception
    // would fail the test.
    try {
      FromRuns(broken);
    } catch (const std::runtime_error&) {
    }
  }
}
