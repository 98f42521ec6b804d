#include "engine/picture.h"

#include <png.h>

#include <stdexcept>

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

}  // namespace engine
