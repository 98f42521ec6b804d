/*
 * Fades a button while a living fighter stands behind it or time has been slow. FrameStep looks
 * through Covers every sixth frame, keeps the answer in between and moves the opacity a little
 * each frame.
 */
#include "screens/battle/clear_view.h"

#include "battle/battle_hub.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/heading.h"
#include "engine/ui/rect_transform.h"

bool ClearView::Covers() const {
  if (!GameLogic::Self() || !GameLogic::Release() || GameLogic::Paused()) return false;
  engine::Rect box = GetObject().GetRect()->WorldRect();
  box = {box.x - wide, box.y - wide, box.width + 2 * wide, box.height + 2 * wide};
  auto behind = [&](const EntityBase& one) {
    // Positions are at the feet; the point tested lies 40 units higher.
    constexpr float kWaist = 40;
    engine::Vec3 feet = Vyx::Util::Utils::World2Screen(one.position());
    return box.Contains({feet.x, feet.y + kWaist});
  };
  const auto& enemies = GameLogic::Release()->Entity().GetEntities();
  return behind(*GameLogic::Self()) || std::any_of(enemies.begin(), enemies.end(),
                                                   [&](auto& one) { return one && !one->GetIsDead() && behind(*one); });
}

void ClearView::FrameStep() {
  constexpr int kLook = 6;        // frames between two looks
  constexpr float kFade = 0.06f;  // a frame
  if (!group_) return;
  // Thirty slowed frames count up to 30, and the next thirty count down again. A pause stops the
  // count.
  if (!GameLogic::Paused()) slow_ = std::max(slow_ + (BattleHub::Get().time.Slowed() ? 1 : -1), 0);
  if (frame_++ % kLook == 0) covers_ = Covers();
  float wanted = covers_ || slow_ > 0 ? least : 1;
  // From 1 down to 0.3 takes twelve frames.
  group_->alpha += std::clamp(wanted - group_->alpha, -kFade, kFade);
}
