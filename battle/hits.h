// Hits and heals, and the commands that carry them to an entity.
//
// Every change of hit points travels as one HitStruct: filled by a sender (GameLogic::SendHit_...), worked out and
// applied by the entity that takes it (entity_life_ctrl.cpp).
#pragma once

#include <cstdint>
#include <span>
#include <variant>

#include "engine/live.h"

namespace TableTool {
struct Weapon_weapon;
}
namespace battle {
class Bullet;
}
class EntityBase;

enum class HitType {
  Normal,
  Crit,
  HeadShot,
  Add,  // a heal
  Rebound,
  Block,
  Miss,
  HPMaxChange,  // these three are only shown
  Dizzy,
  UseSkill,
};
enum class HitSourceType { eBullet, eTrap, eBody, eBuff, eSkill, eRecover };
enum class EElementType { eNone, eThunder, eFire, eIce, ePoison, eThunderFire };

// The weapon row of a bullet hit; without one it is none.
struct HitBulletStruct {
  const TableTool::Weapon_weapon* weapon = nullptr;
  engine::Ref<battle::Bullet> bullet;

  explicit operator bool() const { return weapon != nullptr; }
};

// Damage is below 0.
struct HitStruct {
  engine::Ref<EntityBase> source{};  // who causes it, if anybody
  int64_t before_hit = 0;            // what the sender proposes
  int64_t real_hit = 0;              // what became of it
  HitType type = HitType::Normal;
  HitBulletStruct bulletdata{};
  HitSourceType sourcetype = HitSourceType::eBullet;
  EElementType element = EElementType::eNone;
  int soundid = 0;  // sound and effect of the hit
  int buffid = 0;
};

namespace BattleStruct {
struct BuffStruct {
  engine::Ref<EntityBase> entity;  // whose buff it is
  int buffId = 0;
  std::span<const float> args;  // for the length of the call
};
struct DeadStruct {
  engine::Ref<EntityBase> entity;
};
}  // namespace BattleStruct

enum class EBattleAction {
  EBattle_Action_Hitted_Once,  // HitStruct
  EBattle_Action_Dead_Before,  // DeadStruct
  EBattle_Action_Dead,         // DeadStruct
  EBattle_Action_Add_Buff,     // BuffStruct
  EBattle_Action_Remove_Buff,  // BuffStruct
};
using BattleData = std::variant<HitStruct, BattleStruct::DeadStruct, BattleStruct::BuffStruct>;

// How an entity takes one hit.
enum class EHittedType {
  eInvincible,  // a damaging hit is dropped
  eNormal,
  eDefence,  // damage without a reaction of the body
};
struct HittedData {
  EHittedType type = EHittedType::eNormal;
  float hitratio = 1;   // of a bullet's damage
  float backtatio = 1;  // of the knock-back
  engine::Ref<battle::Bullet> bullet{};
  HitType hittype = HitType::Normal;

  float angle() const;  // heading of the bullet
  void AddBackRatio(float back) { backtatio *= back; }
  bool GetCanHitted() const { return type != EHittedType::eInvincible; }
  bool GetPlayHitted() const { return type != EHittedType::eDefence; }
};
