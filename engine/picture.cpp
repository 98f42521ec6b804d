#include "engine/picture.h"

#include <png.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <utility>

namespace engine {
namespace {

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
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string bytes(size, '\0');
  if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, picture.pixels.data(), 0, nullptr)) {
    throw std::runtime_error(std::string("cannot write a PNG: ") + image.message);
  }
  bytes.resize(size);
  return bytes;
}

Picture FromPng(std::string_view bytes) {
  PngImage image;
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) {
    throw std::runtime_error(std::string("not a PNG: ") + image.message);
  }
  if (image.width > kMaxSide || image.height > kMaxSide) throw std::runtime_error("picture larger than 16384 pixels");
  image.format = PNG_FORMAT_RGBA;
  Picture picture{int(image.width), int(image.height), {}};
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

std::string ToRuns(const Picture& picture) {
  const std::vector<uint32_t>& pixels = picture.pixels;
  const size_t width = size_t(picture.width);
  std::vector<uint32_t> words{uint32_t(picture.width), uint32_t(picture.height)};
  size_t given = 0;  // the word that counts them, or none
  for (size_t at = 0; at < pixels.size();) {
    size_t same = 1, above = 0;
    while (at + same < pixels.size() && pixels[at + same] == pixels[at]) ++same;
    while (at >= width && at + above < pixels.size() && pixels[at + above] == pixels[at + above - width]) ++above;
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

Picture FromRuns(std::string_view bytes) {
  auto check = [](bool good) {
    if (!good) throw std::runtime_error("the runs of this picture are damaged");
  };
  size_t at = 0;
  auto word = [&] {
    check(at + sizeof(uint32_t) <= bytes.size());
    uint32_t value;
    std::memcpy(&value, bytes.data() + std::exchange(at, at + sizeof(value)), sizeof(value));
    return value;
  };
  Picture picture;
  uint32_t width = word(), height = word();
  check(width > 0 && height > 0 && width <= kMaxSide && height <= kMaxSide);
  picture.width = int(width), picture.height = int(height);
  const size_t all = size_t(width) * height;
  picture.pixels.resize(all);
  uint32_t* pixels = picture.pixels.data();
  for (size_t done = 0; done < all;) {
    uint32_t run = word();
    size_t count = run & ~Kind;
    check(count > 0 && count <= all - done);
    if ((run & Kind) == Same) {
      std::fill_n(pixels + done, count, word());
    } else if ((run & Kind) == Above) {
      check(done >= width);
      for (size_t i = 0, part; i < count; i += part) {  // it may reach into what it copies
        part = std::min(count - i, size_t(width));
        std::memcpy(pixels + done + i, pixels + done + i - width, part * sizeof(uint32_t));
      }
    } else {
      check((run & Kind) == Given && count * sizeof(uint32_t) <= bytes.size() - at);
      std::memcpy(pixels + done, bytes.data() + at, count * sizeof(uint32_t));
      at += count * sizeof(uint32_t);
    }
    done += count;
  }
  return picture;
}

}  // namespace engine
