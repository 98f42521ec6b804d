// The device screen, whether a window shows it or not. The interface is 720 design units wide on every screen.
#pragma once

#include "engine/callback.h"
#include "engine/math.h"
#include "engine/service.h"

namespace engine {

class Screen : public Service<Screen> {
 public:
  static constexpr float kDesignWidth = 720;

  Screen(int width, int height) : width_(width), height_(height) {}

  int Width() const { return width_; }  // pixels
  int Height() const { return height_; }
  float Dpi() const { return dpi_; }
  float UnitsPerPixel() const { return kDesignWidth / float(width_); }
  float DesignHeight() const { return float(height_) * UnitsPerPixel(); }

  CallbackList<void()> onResize;

  // --- from the window or a test ---
  void SetDpi(float dpi) { dpi_ = dpi; }
  void Resize(int width, int height) {
    if (width < 1 || height < 1 || (width == width_ && height == height_)) return;
    width_ = width;
    height_ = height;
    onResize();
  }

 private:
  int width_, height_;
  float dpi_ = 320;
};

}  // namespace engine
