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

void GameManager::JoyEnable(bool enable) {
  EntityBase* hero = GameLogic::Self();
  if (!hero) return;
  auto set = [enable](auto& control) {
    if (!control) return;
    if (enable) return control->RegisterJoyEvent();
    control->RemoveJoyEvent();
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
