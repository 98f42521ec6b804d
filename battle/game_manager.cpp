/*
 * Decides whether the hero hears the stick and clears the stick away at the end of the battle.
 * Holds are only counted; each change runs UpdateStick, which works the state out anew from the
 * count, the hero and the guide.
 */
#include "battle/game_manager.h"

#include "battle/doors.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/ask.h"
#include "core/game_node.h"

using battle::Stage;
using core::Ask;

engine::Object* GameManager::MoveJoy() const { return Ask<battle::Room>().GetMoveJoy(); }
void GameManager::ShowJoy(bool show) {
  if (engine::Object* joy = MoveJoy()) joy->SetActive(show);
}
void GameManager::RemoveJoy() { engine::Destroy(MoveJoy()); }

std::shared_ptr<void> GameManager::HoldStick() {
  ++stickHolds_;
  UpdateStick();
  // The pointer does not own the manager: its deleter returns the hold when the last copy goes,
  // and the Ref lets it outlive the manager.
  return {this, [me = engine::Ref<GameManager>(this)](void*) {
            if (me) --me->stickHolds_, me->UpdateStick();
          }};
}
void GameManager::UpdateStick() {
  EntityBase* hero = GameLogic::Self();
  if (!hero) return;
  const bool enable = stickHolds_ == 0 && !hero->GetIsDead() && !Ask<battle::Guide>().NeedShowBossInfo();
  auto set = [enable](auto& control) {
    if (!control) return;
    if (enable) return control->RegisterJoyEvent();
    control->RemoveJoyEvent();
    // Ends a move already begun, as no further stick event would.
    control->OnMoveEnd();
  };
  set(hero->m_MoveCtrl);
  set(hero->m_AttackCtrl);
  ShowJoy(enable);
}

void GameNode::DestroyMonsterNode() { engine::Destroy(m_Monster.Existing()); }

void GameManager::EndGame() {
  Ask<Stage>().CameraPositionZero();
  RemoveJoy();
}
