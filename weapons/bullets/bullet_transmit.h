// What a bullet takes with it from its shooter when it is fired: later changes to the shooter no longer reach it.
//
//   BulletTransmit transmit(&owner, 3014, true);  // true: only the shooter's attack, none of what its skills add
//   transmit.SetAttack(120);
//   bullet.SetBulletAttribute(transmit);
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "battle/entity_base.h"

struct BulletTransmit {
  BulletTransmit() = default;
  BulletTransmit(EntityBase* entity, int bulletid, bool clear);
  void Clear();

  // Of the shooter's numbers, those that a flight asks for.
  struct Attribute {
    ValueRange ArrowEject;                   // it jumps on to other targets,
    ValueRange ReboundWall;                  // bounces off walls,
    ValueBase ArrowTrack;                    // follows a target
    bool Excute(std::string_view modifier);  // "ReboundWallMax + 2"; false for what no flight asks for
  } attribute;

  engine::Keep<EntityBase> m_Entity;  // the shooter, or none
  EElementType trailType = EElementType::eNone, headType = EElementType::eNone;
  int64_t attack = 0;
  float attackratio = 1;
  float CritRate = 0, CritSuperRate = 0;
  int mThroughEnemy = 0;         // above 0: it passes through enemies,
  float mThroughRatio = 0;       // and keeps this share of its damage
  int mHitCreate2 = 0;           // above 0: each hit makes two side bullets,
  float mHitCreate2Percent = 0;  // which hit for this share
  int mHitSputter = 0;           // above 0: the next hit reaches those behind the target
  float mThunderRatio = 1;       // argument of every debuff

  int64_t Damage(float scale = 1) const;  // of one hit, before what happened on the way
  void SetAttack(int64_t value) { attack = value; }
  void AddAttackRatio(float ratio) { attackratio *= ratio; }
  void AddDebuffs(std::span<const int> ids) { debuffs_.insert(debuffs_.end(), ids.begin(), ids.end()); }
  void AddDebuffsToTarget(EntityBase& target) const;

 private:
  std::vector<int> debuffs_;
  bool shooterDebuffs_ = false;  // also those that the shooter's bullets have at the time of the hit
};
