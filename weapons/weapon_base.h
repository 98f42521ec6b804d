// The weapon of an entity. An attack's animation has two halves: when the wind-up is over the weapon fires, and the
// follow-through ends the attack.
//
// What a weapon shoots is written in content/weapons/ (shot_pattern.h); one that is not mentioned there shoots as its
// owner's skills say: forward, backward, to the sides, several times. The bullets have the weapon's own number.
#pragma once

#include "battle/entity_parts.h"
#include "core/action.h"
#include "core/sequence_pool.h"
#include "core/undo.h"
#include "engine/math.h"

class BulletBase;

class WeaponBase : public battle::Weapon {
 public:
  // --- life ---
  void Init(EntityBase& entity, int weaponid) override;
  void UnInstall() override;  // it can still shoot, but only once for each attack
  void SetTarget(EntityBase* target) override { Target = target; }
  void SetFlying(bool fly) override;
  void SetDizzyCantRemove() { bDizzyRemove = false; }  // else a stun uninstalls it: the hero's for as long as it lasts

  void Attack() override { OnAttack(); }

  int BulletID = 0;  // what it shoots from now on
  engine::Ref<EntityBase> Target;
  int ParabolaSize = 1;                    // what is thrown lands so many cells around the target
  engine::Callback<void()> OnBulletCache;  // for its bullets: one is over
  // The attack is over: follow-through and, for a weapon that has been thrown, its return.
  engine::Callback<void()> Event_EntityAttack_AttackEnd;

  // --- bullets: `offset` as seen from the muzzle, `rota` in degrees from where the owner looks; none without a row ---
  BulletBase* CreateBullet(engine::Vec3 offset, float rota);                   // knows neither attack nor target yet
  BulletBase* CreateBulletOverride(engine::Vec3 offset = {}, float rota = 0);  // ready, within the row's random angle
  void CreateBullets();                                                        // what the owner's skills say

 protected:
  virtual void OnInit() {}     // the row is known
  virtual void OnInstall() {}  // what begins here is written into `installed`
  virtual void OnAttack();
  virtual void OnBulletCreate(BulletBase&) {}  // before it begins to fly

  void SetAttackEnd(bool ended);           // false: it is not over with the animation, until this says so with true
  void Aim(BulletBase& bullet, int size);  // gives it attack and target
  float RandomAngle() const;               // of the row, drawn

  engine::Ref<EntityBase> m_Entity;  // the owner
  core::Undo installed;
  ActionBasic action;                // volleys that follow
  Vyx::Util::SequencePool mSeqPool;  // others, side by side

 private:
  void Install();
  void OnDizzy(bool dizzy);
  void OnAttackEnd();
  void Event2EntityAttack();

  core::Undo stunned_;  // it waits for the end of a stun
  int ownBullet_ = 0;
  bool bInit = false, bDizzyRemove = true;
  bool aniEnd_ = false, actionEnd_ = true;
};
