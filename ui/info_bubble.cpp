/*
 * Fills a bubble with a name and a text, fits its height to them and springs it open at a given
 * object. A click on the background hides it.
 */
#include "ui/info_bubble.h"

#include <algorithm>

#include "core/layout_size.h"
#include "engine/sequence.h"
#include "ui/grid.h"

using namespace engine;

void InfoBubble::Created() {
  Button_BG->onClick = {this, [this] { Show(false); }};
}

void InfoBubble::Show(bool show) { child->SetActive(show); }

void InfoBubble::Init(const Object& at, std::string_view name, std::string_view info) {
  constexpr float kEdge = 12, kPadding = 30;
  Text_Name->SetText(name);
  Text_Info->SetText(info);
  Show(true);
  Vec3 place = at.Position();
  arrowparent->SetPosition(place);
  RectTransform& box = *bgparent->GetRect();
  box.SetSize({box.Width(), Text_Name->GetObject().GetRect()->Height() + Text_Info->PreferredHeight() + kPadding * 2});
  bgparent->SetPosition(place);
  Rect seen = box.WorldRect();
  float left = kEdge - seen.x, right = float(GameLogic::Width) - kEdge - seen.Right();
  // The box was measured at its unshifted place: a left edge at -20 moves it 32 to the right, to
  // 12. The left edge wins if both stick out. The arrow is not shifted and still marks the object.
  bgparent->SetPosition(place + Vec3{left > 0 ? left : std::min(right, 0.f), 0, 0});
  Sequence::Make(this).Unscaled().Append(Pop(*bgparent, 0.7f, 1, 0.16f).Ease(Ease::OutBack));
}
