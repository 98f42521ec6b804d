// The hero attacks by itself whenever it stands still: keeps or picks a target, turns to it, and presses the stick of
// attacks again and again. While it walks it looks out for the best target, so that the first shot after a stop goes
// there. Two marks show the target, on its body and on its health bar.
#pragma once

#include "battle/attack_control.h"
#include "core/undo.h"
#include "engine/object.h"

namespace engine {
class ClipPlayer;
}

class HeroAttackControl : public AttackControl {
 public:
  void Start() override;
  void DeInit() override;
  void UpdateProgress() override;
  void MoveEndCallBack() override;  // the next shot goes to the nearest enemy

 private:
  void AutoAttackUpdate();
  void FindTarget();
  void ReSearchTarget();
  void SetCurrentTarget();
  void CreateTarget(EntityBase& target);
  void MissTargetImage();
  bool GetCanHit(EntityBase* target) const;

  core::Undo started_;
  engine::Ref<EntityBase> m_LastTarget;
  engine::Ref<engine::Object> targetImage_, targetRed_;
};
