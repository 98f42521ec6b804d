/*
 * Tells of changes in power with a banner, merging a new change into one that still waits. Init
 * lays the banner out and squeezes it to no width, and FrameStep then looks each frame whether a
 * covering window is open. Once none is, the sequence plays a single time and the banner destroys
 * itself.
 */
#include "ui/power_update.h"

#include <algorithm>

#include "core/game_node.h"
#include "core/layout_size.h"
#include "engine/numbers.h"
#include "engine/sequence.h"
#include "engine/template.h"
#include "media/resource_manager.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {
constexpr WindowID kCovering[] = {WindowID_Mask, WindowID_CardLevelUp, WindowID_EquipCombineUp, WindowID_EquipInfo};
}

void PowerUpdateCtrl::Show(int before, int after) {
  if (!GameNode::m_FrontEvent) return;
  // Changes from 100 to 120 and from 120 to 150 become one from 100 to 150. A banner that already
  // plays is left alone, and the next change gets its own.
  if (last_ && !last_->comes_) return last_->Init(last_->before_, after);  // it tells of all that has come together
  Object* banner = MakeFrom("UIPanel/MainUI/PowerUpdate", GameNode::m_FrontEvent);
  if (!banner) return;
  float scale = std::min(1.f, GameLogic::HeightScale());  // as the pages below it
  banner->SetLocalScale({scale, scale, 1});
  banner->GetRect()->SetAnchoredPosition({0, -0.1f * float(GameLogic::Height())});
  last_ = banner->Get<PowerUpdateCtrl>();
  last_->Init(before, after);
}

void PowerUpdateCtrl::Init(int before, int after) {
  constexpr Colour more{0.41f, 0.84f, 0.42f, 1}, less{0.91f, 0.31f, 0.23f, 1};
  constexpr float kAround = 300;  // the change has its place there
  SetTextValue(before);
  float width = Text_Value->PreferredWidth();
  child->GetRect()->SetSize({width, child->GetRect()->Height()});
  image_bg->GetRect()->SetSize({width + kAround, image_bg->GetRect()->Height()});
  // In 64 bits, since the difference of two ints may not fit into one.
  int64_t change = int64_t(after) - before;
  Text_Change->SetColour(change < 0 ? less : more);
  Text_Change->SetText((change < 0 ? "" : "+") + ToText(change));
  Text_Change->GetObject().GetRect()->SetAnchoredPosition({width + 10, 0});

  // No width hides it while it waits; the sequence opens it again.
  child->SetLocalScale({0, 1, 1});
  before_ = before, after_ = after;
}

void PowerUpdateCtrl::FrameStep() {
  const bool covered = std::ranges::any_of(kCovering, WindowUI::IsWindowOpened);
  if (comes_ || covered) return;
  // Set before the sequence is made: later frames start no second one, and Show stops merging into
  // this banner.
  comes_ = true;
  Sequence::Make(this)
      .Append(ScaleTo(*child, Axis::X, 1, 0.2f).Ease(Ease::OutBack))
      .Wait(0.3f)
      .Append(AlphaTo(*Text_Change, 0, 0.5f))
      .Join(CountTo(before_, after_, 0.5f, [this](int value) { SetTextValue(value); }).Ease(Ease::OutSine))
      .Wait(0.3f)
      .Append(ScaleTo(*child, Axis::X, 0, 0.15f).Ease(Ease::InQuad))
      .Call([this] { Destroy(&GetObject()); });
}

void PowerUpdateCtrl::SetTextValue(int value) { Text_Value->Set("equip_power", value); }
