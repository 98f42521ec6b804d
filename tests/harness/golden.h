// Compares a picture with the one kept in tests/golden/:
//
//   EXPECT_TRUE(LooksAsBefore(TakePicture(360, 640), "menu"));
//
// Edges may lie a pixel beside their old place, as other drivers draw them: that passes. On a real difference
// out/golden/NAME.png shows, side by side, what was expected, what came, and in red where they differ. KEEP_GOLDEN=1
// takes new pictures over; look at them before you commit them, and keep them small.
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/files.h"
#include "engine/picture.h"

inline testing::AssertionResult LooksAsBefore(const engine::Picture& picture, const std::string& name) {
  using engine::Picture;
  constexpr int kSeen = 24;             // of 255: a smaller difference of a colour is a rounding's
  constexpr double kMostShare = 0.004;  // of the pixels may differ more
  std::string keptFile = "tests/golden/" + name + ".png", bytes;
  auto write = [&](const std::string& folder, const Picture& what) {
    std::string file = folder + "/" + name + ".png";
    if (engine::MakeFolders(folder) || engine::WriteFile(file, ToPng(what))) file += " (which cannot be written)";
    return file;
  };
  if (std::getenv("KEEP_GOLDEN")) {
    std::printf("kept as %s\n", write("tests/golden", picture).c_str());
    return testing::AssertionSuccess();
  }
  if (engine::ReadFile(keptFile, bytes)) return testing::AssertionFailure() << "there is no " << keptFile;
  Picture kept = engine::FromPng(bytes);
  if (kept.width != picture.width || kept.height != picture.height) {
    return testing::AssertionFailure() << keptFile << " has another size";
  }
  Picture shown{picture.width * 3, picture.height, {}};
  shown.pixels.resize(picture.pixels.size() * 3);
  int different = 0;
  for (int y = 0; y < picture.height; ++y) {
    for (int x = 0; x < picture.width; ++x) {
      uint32_t before = kept.At(x, y), now = picture.At(x, y);
      int most = 0;  // by how much the colour leaves the range of those around its old place
      for (int shift = 0; shift < 24; shift += 8) {
        int low = 255, high = 0, part = int(now >> shift & 255);
        for (int nearY = std::max(y - 1, 0); nearY <= std::min(y + 1, kept.height - 1); ++nearY) {
          for (int nearX = std::max(x - 1, 0); nearX <= std::min(x + 1, kept.width - 1); ++nearX) {
            int near = int(kept.At(nearX, nearY) >> shift & 255);
            low = std::min(low, near);
            high = std::max(high, near);
          }
        }
        most = std::max({most, part - high, low - part});
      }
      different += most > kSeen;
      shown.At(x, y) = before;
      shown.At(x + picture.width, y) = now;
      uint32_t pale = 0xff000000 | (0xc0c0c0 + ((now >> 3 & 0x1f1f1f)));
      shown.At(x + picture.width * 2, y) = most > kSeen ? 0xff0000ff : pale;
    }
  }
  double share = double(different) / double(picture.pixels.size());
  if (share <= kMostShare) return testing::AssertionSuccess();
  return testing::AssertionFailure() << share * 100 << "% of the picture has changed: see "
                                     << write("out/golden", shown);
}
