/*
 * Turns pictures into bytes and back, as PNG through libpng's simplified interface and as runs of
 * 32-bit words. Both decoders read and check the size first, so no memory for pixels is taken for
 * sides beyond the limit. Runs are decoded in bands of rows that go to a callback, and FromRuns
 * passes one that gathers the bands into a picture. Input that does not decode ends in a
 * std::runtime_error.
 */
#include "engine/picture.h"

#include <png.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <utility>

namespace engine {
namespace {

// At this limit a picture has 2^28 pixels or 1 GiB, and a run over all of it still fits the 30
// bits of its count.
constexpr int kMaxSide = 16384;

// libpng's simplified interface keeps its state here; it must be freed whatever happens.
struct PngImage : png_image {
  PngImage() : png_image{} { version = PNG_IMAGE_VERSION; }
  ~PngImage() { png_image_free(this); }
};

}  // namespace

std::string ToPng(const Picture& picture) {
  PngImage image;
  image.width = png_uint_32(picture.width);
  image.height = png_uint_32(picture.height);
  image.format = PNG_FORMAT_RGBA;
  // The macro gives an upper bound, so the buffer is made that large and cut afterwards to the
  // length that libpng puts into size.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string bytes(size, '\0');
  if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, picture.pixels.data(), 0, nullptr)) {
    throw std::runtime_error(std::string("cannot write a PNG: ") + image.message);
  }
  bytes.resize(size);
  return bytes;
}

// Reads only the header and leaves the image open, so that FromPng can go on from it. The caller's
// PngImage frees the state.
static Picture Begin(PngImage& image, std::string_view bytes) {
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) {
    throw std::runtime_error(std::string("not a PNG: ") + image.message);
  }
  if (image.width > kMaxSide || image.height > kMaxSide) throw std::runtime_error("picture larger than 16384 pixels");
  return {int(image.width), int(image.height), {}};
}
Picture SizeOfPng(std::string_view bytes) {
  PngImage image;
  return Begin(image, bytes);
}
Picture FromPng(std::string_view bytes) {
  PngImage image;
  Picture picture = Begin(image, bytes);
  image.format = PNG_FORMAT_RGBA;
  picture.pixels.resize(size_t(image.width) * image.height);
  if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr)) {
    throw std::runtime_error(std::string("broken PNG: ") + image.message);
  }
  return picture;
}

// --- runs: width, height, then words: what follows in the upper two bits, for how many pixels below ---

namespace {
enum Run : uint32_t { Given = 0, Same = 1u << 30, Above = 2u << 30, Kind = 3u << 30 };
}  // namespace

// At each pixel the longer of the two repeats is taken. With width 4 and two rows A A A B it
// writes 4, 2, Same|3, A, Given|1, B, Above|4.
std::string ToRuns(const Picture& picture) {
  const std::vector<uint32_t>& pixels = picture.pixels;
  const size_t width = size_t(picture.width);
  std::vector<uint32_t> words{uint32_t(picture.width), uint32_t(picture.height)};
  // Index 0 holds the width, so 0 can stand for none.
  size_t given = 0;  // the word that counts them, or none
  for (size_t at = 0; at < pixels.size();) {
    size_t same = 1, above = 0;
    while (at + same < pixels.size() && pixels[at + same] == pixels[at]) ++same;
    while (at >= width && at + above < pixels.size() && pixels[at + above] == pixels[at + above - width]) ++above;
    // A Same of 2 takes two words, as many as its pixels, and would end the given run, so that the
    // next one needs a new count word.
    if (std::max(same, above) < 3) {
      if (!given) given = words.size(), words.push_back(Given);
      ++words[given];
      words.push_back(pixels[at++]);
      continue;
    }
    given = 0;
    words.push_back(above >= same ? Above | uint32_t(above) : Same | uint32_t(same));
    if (above < same) words.push_back(pixels[at]);
    at += std::max(same, above);
  }
  return {reinterpret_cast<const char*>(words.data()), words.size() * sizeof(uint32_t)};
}

static void Check(bool good) {
  if (!good) throw std::runtime_error("the runs of this picture are damaged");
}
static uint32_t Word(std::string_view bytes, size_t& at) {
  Check(at + sizeof(uint32_t) <= bytes.size());
  uint32_t value;
  std::memcpy(&value, bytes.data() + std::exchange(at, at + sizeof(value)), sizeof(value));
  return value;
}

Picture SizeOfRuns(std::string_view bytes) {
  size_t at = 0;
  uint32_t width = Word(bytes, at), height = Word(bytes, at);
  Check(width > 0 && height > 0 && width <= kMaxSide && height <= kMaxSide);
  return {int(width), int(height), {}};
}

uint32_t Multiplied(uint32_t pixel) {
  uint32_t alpha = pixel >> 24;
  // Adding 127 rounds to the nearest: 200 at alpha 128 gives 25727 / 255 = 100.
  auto part = [&](int shift) { return ((pixel >> shift & 255) * alpha + 127) / 255 << shift; };
  return alpha == 255 ? pixel : part(0) | part(8) | part(16) | alpha << 24;
}

void ReadRuns(std::string_view bytes, const TakeRows& take) {
  constexpr int kRows = 64;  // they stay in the processor's cache until they are taken
  const Picture size = SizeOfRuns(bytes);
  const size_t width = size_t(size.width), all = width * size_t(size.height);
  std::vector<uint32_t> rows(width * size_t(1 + std::min(kRows, size.height)));  // the first is the one above them
  uint32_t* const pixels = rows.data() + width;
  // A run may cross from one band into the next, so left, kind and colour live outside the loop.
  size_t at = 2 * sizeof(uint32_t), left = 0;  // of the run
  uint32_t kind = Given, colour = 0;
  for (int row = 0; row < size.height; row += kRows) {
    const int count = std::min(kRows, size.height - row);
    const size_t before = width * size_t(row), end = width * size_t(count);
    for (size_t done = 0, part; done < end; done += part, left -= part) {
      if (!left) {
        const uint32_t run = Word(bytes, at);
        kind = run & Kind;
        left = run & ~Kind;
        Check(left > 0 && left <= all - before - done);
        if (kind == Same) colour = Word(bytes, at);
        Check(kind != Above || before + done >= width);
        // All given pixels are known to be there from here on, so the copies below need no check
        // when a band splits the run.
        Check(kind != Given || left * sizeof(uint32_t) <= bytes.size() - at);
        Check(kind != Kind);
      }
      part = std::min(left, end - done);
      if (kind == Same) {
        std::fill_n(pixels + done, part, colour);
      } else if (kind == Above) {
        part = std::min(part, width);  // it may reach into what it copies
        std::memcpy(pixels + done, pixels + done - width, part * sizeof(uint32_t));
      } else {
        std::memcpy(pixels + done, bytes.data() + at, part * sizeof(uint32_t));
        at += part * sizeof(uint32_t);
      }
    }
    take(row, count, pixels);
    // The last row of this band becomes the row above the next one. The buffer is then
    // overwritten, so take must copy what it wants to keep.
    std::copy_n(pixels + end - width, width, rows.data());
  }
}

Picture FromRuns(std::string_view bytes) {
  Picture picture = SizeOfRuns(bytes);
  picture.pixels.reserve(size_t(picture.width) * size_t(picture.height));
  ReadRuns(bytes, [&](int, int rows, const uint32_t* pixels) {
    picture.pixels.insert(picture.pixels.end(), pixels, pixels + rows * picture.width);
  });
  return picture;
}

}  // namespace engine
