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
// How large figures are in a fight, against a screen of the design's shape. A low one shows more of the room instead:
// half of what it lacks, as far as the country beside the rooms reaches.
inline float FigureScale() {
  constexpr float kLeast = 6.f / 7;
  return std::clamp(2 * HeightScale() / (1 + HeightScale()), kLeast, 1.f);
}
// For what stands so many units over somebody's feet. A high screen has more room above.
inline float OverheadScale() { return std::max(HeightScale(), FigureScale()); }
// For what was drawn for the design's size: smaller on a screen that is narrower than it, for its height.
inline float WidthScaleAll() { return std::min(1.f, 1 / HeightScale()); }
inline float WidthReal() { return std::min(float(DesignWidth), float(Width) / float(Height()) * float(DesignHeight)); }
// The screen in units of the design's height.
inline engine::Vec2 ScreenSize() {
  const engine::Screen& screen = engine::Screen::Get();
  return {float(screen.Width() * DesignHeight) / float(screen.Height()), float(DesignHeight)};
}

}  // namespace GameLogic
