/*
 * Remembers where the panel stood when it was created, then at once and after each resize works
 * out scale and position from that place, so repeated resizes do not add up.
 */
#include "ui/fits_screen.h"

#include <algorithm>

#include "engine/screen.h"
#include "engine/ui/rect_transform.h"

using namespace engine;

void FitsScreen::Created() {
  place_ = GetObject().GetRect()->AnchoredPosition();
  Screen::Get().onResize.Add({this, &FitsScreen::Fit});
  Fit();
}

void FitsScreen::Fit() {
  RectTransform& panel = *GetObject().GetRect();
  const float screen = Screen::Get().DesignHeight(), room = screen - above - below;
  const float scale = std::min(1.f, room / panel.Height());
  const float reach = (screen - panel.Height() * scale) / 2;  // up or down from the middle
  GetObject().SetLocalScale({scale, scale, 1});
  // Once the panel is shrunk, both limits meet at (below - above) / 2: with 30 above and 12 below,
  // y is -9.
  panel.SetAnchoredPosition({place_.x, std::clamp(place_.y, below - reach, std::max(reach - above, below - reach))});
}
