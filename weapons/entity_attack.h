// One attack of a monster. Its behaviour makes one for an attack number; that arms the monster with the weapon of this
// number and presses the stick of attacks for it. Some first draw warning lines, and hold a pose until they shoot.
//
//   mEntityAttack = MakeAttack();              // or MakeSpecialAttack(1007), which may be none
//   mEntityAttack->SetRotate(true);
//   mEntityAttack->Init(entity, 1007);
//   …
//   if (mEntityAttack->GetIsEnd() && !entity.m_AttackCtrl->GetAttacking()) …
//   mEntityAttack->UnInstall();                // also in the middle: then no shot comes
#pragma once

#include "engine/live.h"
#include "ui/joy_data.h"

class EntityBase;

class EntityAttackBase : public engine::Live {
 public:
  void SetRotate(bool rotate) { bRotate = rotate; }  // aims at the target first, else shoots where the monster looks
  void Init(EntityBase& entity, int AttackID);
  virtual void UnInstall() {}
  bool GetIsEnd() const { return bEnd; }

 protected:
  virtual void OnInit() = 0;
  void UpdateAttackAngle();
  void Press();  // and lets go

  engine::Ref<EntityBase> m_Entity;
  int AttackID = 0;
  JoyData m_AttackData;
  bool bRotate = true, bEnd = true;
};

engine::Own<EntityAttackBase> MakeAttack();
engine::Own<EntityAttackBase> MakeSpecialAttack(int AttackID);  // none when there is no such attack
