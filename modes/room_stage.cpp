/*
 * Dresses the stage of a boss room and drives its animation by the boss's health. Begin resets it
 * to the state before the fight; FrameStep waits for a boss with health, shows its mark once and
 * from then on passes the health to the state machine.
 */
#include "modes/room_stage.h"

#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/numbers.h"
#include "engine/resources.h"
#include "engine/sequence.h"
#include "engine/template.h"
#include "maps/goods_kinds.h"
#include "media/sound_manager.h"

using engine::SpriteRenderer;

namespace {

constexpr float kTorchesAfter = 0.7f;  // as in the clip: the curtain has to lift

}  // namespace

void RoomStage::Created() {
  motion_ = GetObject().Get<engine::StateMachine>();
  for (SpriteRenderer* sprite : GetObject().GetAllBelow<SpriteRenderer>()) {
    const std::string& name = sprite->GetObject().name;
    // The sprite's own alpha is kept; only the colour is replaced.
    if (name == "Ring" || name == "Mark" || name == "Edge") sprite->colour = colour.WithAlpha(sprite->colour.a);
    if (name == "Cloth") sprite->colour = cloth;
  }
}

void RoomStage::Begin() {
  met_ = false;
  ShowMark(0);
  if (!motion_) return;
  motion_->SetFloat("Health", 1);
  motion_->Play("Enter");
  engine::Sequence::Make(this).Wait(kTorchesAfter).Call([] { SoundManager::Get().PlayBattleUI("torches"); });
}

// Which mark it is, says the template of the boss's number.
void RoomStage::ShowMark(int boss) {
  // With 0 nothing is loaded, and as with a missing template the marks are switched off.
  auto original = boss ? engine::Resources::Get().Load<engine::Template>("Room/Mark/" + engine::ToText(boss)) : nullptr;
  auto* mark = original ? original->Original().Get<SpriteRenderer>() : nullptr;
  for (SpriteRenderer* sprite : GetObject().GetAllBelow<SpriteRenderer>()) {
    if (!sprite->GetObject().name.ends_with("Mark")) continue;
    sprite->SetEnabled(mark != nullptr);
    if (mark) sprite->sprite = mark->sprite;
  }
}

void RoomStage::FrameStep() {
  float health = BattleModuleData::Get().GetBossHPPercent();
  // Zero health before the meeting means that no boss is there yet, so Health stays at 1.
  // Afterwards zero is passed on as it is.
  if (!met_ && health > 0) {
    met_ = true;
    for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
      // Leaves before Health is set; the next frame does that.
      if (one && GetGoodType(one->ClassID) == MapGoodType::Boss) return ShowMark(one->ClassID);
    }
  }
  if (motion_) motion_->SetFloat("Health", met_ ? health : 1);
}
