// Pictures as plain pixels, and as PNG files. TakePicture draws the scene as it stands; no window is needed.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Picture {
  int width = 0, height = 0;
  std::vector<uint32_t> pixels;  // row by row from the top, r in the lowest byte, not premultiplied

  uint32_t& At(int x, int y) { return pixels[size_t(y) * size_t(width) + size_t(x)]; }
  uint32_t At(int x, int y) const { return pixels[size_t(y) * size_t(width) + size_t(x)]; }
};

std::string ToPng(const Picture& picture);
// Throws a std::runtime_error that names the fault.
Picture FromPng(std::string_view bytes);

// The same much quicker, for drawings: pixels that repeat, or that are those of the row above, are only counted.
std::string ToRuns(const Picture& picture);
Picture FromRuns(std::string_view bytes);
// Some rows at a time, from the top: a large picture never needs memory for all of it.
using TakeRows = std::function<void(int from, int rows, const uint32_t* pixels)>;
void ReadRuns(std::string_view bytes, const TakeRows& take);

// Its colours multiplied with their alpha, as the graphics device wants them, so that no edge takes on the colour of
// what is transparent beside it.
uint32_t Multiplied(uint32_t pixel);

// The same without its pixels, at once.
Picture SizeOfPng(std::string_view bytes);
Picture SizeOfRuns(std::string_view bytes);

// What the active cameras see, at any size. Empty when this machine cannot draw; that is reported.
Picture TakePicture(int width, int height);

}  // namespace engine
