// The attribute set: every number of an entity that items, cards, skills, buffs, pets and goods change by name.
//
// A change is a name and a number, mostly written as a modifier ("Attack + 150", tables/goods.h). It is taken back by
// applying the same name with the opposite number. Names: ConstString::GoodsType.
#pragma once

#include <span>
#include <string_view>

#include "battle/attribute_values.h"
#include "engine/callback.h"
#include "tables/goods.h"

namespace TableTool {
struct Character_Char;
}

class EntityAttributeBase {
 public:
  EntityAttributeBase() = default;
  explicit EntityAttributeBase(int charId);  // with speed, hit points, turning and touch of that character
  EntityAttributeBase(EntityAttributeBase&&) = default;
  EntityAttributeBase& operator=(EntityAttributeBase&&) = default;

  // False, and nothing changed, when the set has no such name.
  bool Excute(std::string_view name, int64_t value);
  bool Excute(const TableTool::Goods_goods::GoodData& data) { return Excute(data.goodType, data.value); }
  bool Excute(std::string_view modifier) { return Excute(TableTool::Goods_goods::GetGoodData(modifier)); }

  // Gives the other set what this one comes to: bonuses worked in, nothing told. What it leaves alone (the numbers of
  // bullets, shares of life steal) stays as the other has it.
  void AttributeTo(EntityAttributeBase& target) const;

  int64_t GetHPBase() const { return HPValue.ValueCount(); }  // before percents
  bool GetCanReborn();                                        // uses up a revive, if there is one
  void Reborn_Refresh_Count(int used) { RebornCount.UpdateValueCount(-int64_t(used)); }

  engine::CallbackList<void(int64_t before)> OnHPUpdate;  // the most hit points have changed
  engine::CallbackList<void()> OnMoveSpeedUpdate;
  engine::CallbackList<void(int64_t added)> Shield_ValueAction;
  engine::CallbackList<void(int64_t attack)> OnAttackUpdate;  // by a percent

  // --- bullets of one shot, and shots of one attack ---
  ValueBase Bullet_Forward{1}, Bullet_Backward, Bullet_Side, Bullet_ForSide, Bullet_Continue{1};

  // --- the body ---
  ValueBase HPValue;
  ValueBase HPAdd;  // every heal gives so much more
  ValueFloatBase HPAddPercent;
  ValueBase AttackValue, DefenceValue;
  ValueBase MoveSpeed;          // hundredths
  ValueFloatBase Attack_Value;  // damage bonus
  ValueFloatBase Damage_Resistance;

  // --- chances ---
  ValueFloatBase HitRate{0, 10000};
  ValueReduce MissRate;
  ValueFloatBase CritRate, CritDefRate, BlockRate;
  ValueFloatBase CritValue{0, 20000};  // what a critical hit multiplies by
  ValueFloatBase AttackSpeed;

  // --- life steal: flat, as a share of the base hit points, a bonus on both; what it comes to ---
  ValueBase HitVampire;
  ValueFloatBase HitVampirePercent, HitVampireAddPercent;
  int64_t HitVampireResult = 0;
  ValueBase KillVampire;
  ValueFloatBase KillVampirePercent, KillVampireAddPercent;
  int64_t KillVampireResult = 0;

  // --- less damage from, more damage to ---
  ValueBase TrapDefCount;
  ValueFloatBase TrapDef, BulletDefCount, BulletDef;
  ValueFloatBase HitFromFly, HitToFlyPercent;
  ValueBase HitToFly, HitToGround;
  ValueFloatBase HitToGroundPercent;
  ValueBase HitToNear;
  ValueFloatBase HitToNearPercent;
  ValueBase HitToFar;
  ValueFloatBase HitToFarPercent, HitFromBoss, HitToBossPercent;
  ValueBase HitToBoss;
  ValueBase BodyHittedCount;  // by touch
  ValueFloatBase BodyHitted;
  ValueFloatBase HeadShot;              // chance to kill an ordinary monster outright
  ValueBase ReboundHit;                 // dealt back to who hits
  ValueFloatBase ReboundTargetPercent;  // likewise, as a share of the attacker's hit points
  ValueMult AttackModify;

  // --- the run ---
  ValueBase ExtraSkill;
  ValueFloatBase ExpGet;
  ValueBase RebornCount, RebornHP;
  ValueFloatBase RebornHPPercent;
  ValueBase BodyHit;  // damage by touch
  ValueFloatBase HitBack, BodyScale{0, 10000};
  ValueBase RotateSpeed;
  ValueRange ArrowEject;  // bullets jump on to other targets
  ValueBase ArrowTrack;
  ValueRange ReboundWall;

  // --- bonuses of skills ---
  ValueFloatBase CritAddHP, CritSuperRate, CritSuperValue{0, 10000}, AngelR2Rate;
  ValueFloatBase HP2AttackSpeed, HP2HPAddPercent, HP2Miss;  // for missing hit points
  ValueFloatBase BabyCountAttack, BabyCountAttackSpeed;     // for each pet
  ValueFloatBase StaticReducePercent;                       // while standing still
  ValueBase KillBossShield;
  ValueFloatBase KillBossShieldPercent;
  ValueFloatBase KillMonsterLessHP, KillMonsterLessHPRatio;  // below this share of hit points, that chance to finish
  ValueBase DistanceAttackValueDis;
  ValueFloatBase DistanceAttackValuePercent, WeaponRoundBackAttackPercent;
  ValueBase Shield;
  ValueFloatBase EquipDrop;

  // --- elements ---
  ValueBase Att_Fire_Add;
  ValueFloatBase Att_Fire_AddPercent;
  ValueBase Att_Fire_Resist;
  ValueFloatBase Att_Fire_ResistPercent;
  ValueBase Att_Poison_Add;
  ValueFloatBase Att_Poison_AddPercent;
  ValueBase Att_Poison_Resist;
  ValueFloatBase Att_Poison_ResistPercent;

  // --- monsters ---
  ValueFloatBase Monster_ExpPercent;
  ValueTime Monster_DizzyDelay{3000};  // between two stuns
  ValueFloatBase Monster_HPDrop, Monster_GoldDrop;

  // Every attribute by its name here, for screens and tools. Shares are in 1/10000; ranges have only a count.
  struct Numbers {
    int64_t value = 0, count = 0, percent = 0;
  };
  struct Entry {
    std::string_view name;
    Numbers (*read)(const EntityAttributeBase&);
    void (*copy)(const EntityAttributeBase& from, EntityAttributeBase& to);  // none: AttributeTo leaves it alone
  };
  static std::span<const Entry> Entries();
  static const Entry* Find(std::string_view name);  // or none

  void UpdateHitVampireResult();
  void UpdateKillVampireResult();
};

// The row of a character; bosses of the wanted board have their own. None is reported.
const TableTool::Character_Char* FindCharacter(int charId);
