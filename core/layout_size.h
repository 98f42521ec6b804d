// The size of the interface on this screen: always 720 units wide, and as high as the screen's shape makes it.
#pragma once

#include <algorithm>

#include "engine/screen.h"

namespace GameLogic {

constexpr int DesignWidth = 720, DesignHeight = 1280;

constexpr int Width = DesignWidth;
inline int Height() { return int(engine::Screen::Get().DesignHeight()); }
inline float ScreenRatio() { return float(engine::Screen::Get().Height()) / float(engine::Screen::Get().Width()); }

inline float HeightScale() { return float(Height()) / float(DesignHeight); }
// For what was drawn for the design's size: smaller on a screen that is narrower than it, for its height.
inline float WidthScaleAll() { return std::min(1.f, 1 / HeightScale()); }
inline float WidthReal() { return std::min(float(DesignWidth), float(Width) / float(Height()) * float(DesignHeight)); }
// The screen in units of the design's height.
inline engine::Vec2 ScreenSize() {
  const engine::Screen& screen = engine::Screen::Get();
  return {float(screen.Width() * DesignHeight) / float(screen.Height()), float(DesignHeight)};
}

}  // namespace GameLogic
