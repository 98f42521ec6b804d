/*
 * Takes one aim and one release through the base control, from Waits to Pressed to Done, in calls
 * where the room runs and the entity lives and stands still.
 */
#include "ai/ai_hero_attack_control.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"

void AIHeroAttackControl::UpdateProgress() {
  AttackControl::UpdateProgress();
  bool running = GameLogic::Release() && GameLogic::Release()->Game().roomState == RoomState::Runing;
  if (!running || m_Entity->GetIsDead() || m_Entity->m_MoveCtrl->GetMoving()) return;
  EntityBase* target = m_Entity->GetHatredTarget();
  if (attackState == Waits && target) {
    m_JoyData.UpdateDirectionByAngle(GetCurrentAngle());
    OnMoveStart(m_JoyData);
    attackState = Pressed;
  }
  // Not an else: if the turn is already over, both steps fall into one call.
  if (attackState == Pressed && RotateOver()) {
    OnMoveEnd();
    attackState = Done;
  }
  RotateUpdate(target);
}
