// The numbers of one entity: hit points, attributes, level, shields, elements, stun, and the counters that skills and
// buffs switch.
//
// The work is in entity_data.cpp (what it holds), entity_damage.cpp (what a hit does) and entity_changes.cpp (changes
// by name).
#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "battle/element_data.h"
#include "battle/entity_attribute_base.h"
#include "battle/progress_ani_manager.h"
#include "battle/switch_count.h"
#include "core/undo.h"
#include "core/weight_random.h"
#include "engine/curve.h"
#include "engine/object.h"

class EntityBabyBase;

class EntityData : public engine::Live {
 public:
  // --- life ---
  void Init(EntityBase& entity, int CharID);
  void Init1(EntityBase& entity, int CharID, bool transformed);  // again, for the hero's other form
  void InitAfter();                                              // once it has a body
  void DeInit();

  int CharID = 0;
  EntityBase* m_Entity = nullptr;  // the owner, which outlives this
  EntityAttributeBase attribute;

  // --- hit points ---
  int64_t CurrentHP = 0, MaxHP = 0;
  int mDeadRecover = 0;  // deaths that may be forgiven
  float GetHPPercent() const { return MaxHP == 0 ? 1 : float(CurrentHP) / float(MaxHP); }
  void Reborn() { CurrentHP = MaxHP; }

  // Applies a change that `source` (or nobody) causes; below 0 is damage. At 0 hit points the entity revives, if it
  // can, or dies. Answers the change that was made. A revival also heals where a challenge forbids healing.
  enum class Heal { Usual, Revival };
  int64_t ChangeHP(EntityBase* source, int64_t HP, Heal heal = Heal::Usual);
  void SetHP(int64_t value);  // neither hit nor heal: the hero has another form
  void ExcuteHitAdd();        // heals for a hit it has dealt,
  void ExcuteKillAdd();       // for a kill

  // --- what a hit does; the order of draws is part of the rules ---
  HitStruct GetHurt(HitStruct hit);
  bool GetMiss(const EntityBase* source) const;
  bool GetHeadShot();  // the hero's bullets kill this one outright; drawn once
  float GetBuffValueInternal(std::string_view attribute, float value) const;  // after the element's resistance
  int64_t GetAttackBase(int64_t attack = 0);                                  // so much more for this time
  int64_t GetAttack(int64_t attack);                                          // with all factors of its own
  int GetBodyHit() const { return engine::ToInt(double(attribute.BodyHit.Value())); }
  float GetBulletSpeedRatio(const battle::Bullet& bullet);  // of an enemy's bullet near this one

  // --- changes by name ---
  void ExcuteAttributes(std::string_view name, int64_t value);
  void ExcuteAttributes(const TableTool::Goods_goods::GoodData& data) { ExcuteAttributes(data.goodType, data.value); }
  void ExcuteAttributes(std::string_view modifier) { ExcuteAttributes(TableTool::Goods_goods::GetGoodData(modifier)); }
  void ExcuteBuffs(EntityBase* source, int buffid, std::string_view attribute, float value);  // one tick of a buff
  float GetHP2HPAddPercent() const { return attribute.HP2HPAddPercent.Value() * (1 - GetHPPercent()); }
  float GetSpeed() const { return float(attribute.MoveSpeed.Value()) / 100; }

  // --- levels of the run ---
  int MaxLevel = 0, Level = 1;
  float Exp = 0;
  ProgressAniManager exp_data;
  void InitExp();
  void AddExp(float exp);
  void SetCurrentExpLevel(float exp, int level);
  bool IsMaxLevel() const { return Level >= MaxLevel; }

  // --- shields: whole hits, and points of damage ---
  int64_t Shield_Count = 0, Shield_CurrentCount = 0, Shield_CurrentHitValue = 0;
  void AddShieldCount(int64_t count);
  void ResetShieldCount();
  bool GetCanShieldCount();  // spends one, if there is one
  void UpdateShieldValueChange(int64_t change);
  void ResetShieldHitValue();
  int64_t GetShieldHitValue(int64_t damage);  // how much of it the shield takes

  // --- elements of its bullets ---
  EElementType ArrowTrailType = EElementType::eNone, ArrowHeadType = EElementType::eNone;
  void AddElement(EElementType type) { ChangeElement(type, 1); }
  void RemoveElement(EElementType type) { ChangeElement(type, -1); }
  int GetElementCount() const;

  // --- stun ---
  void UpdateDizzy(int count);  // +1 begins one, -1 ends one
  bool IsDizzy() const { return dizzy_.On(); }
  bool GetCanDizzy();  // enough time has passed since the last one

  // --- extra attacks and reactions to kills; the weights are chances in percent ---
  void AddAttackMeteorite(const Vyx::Util::AttackCallData& data) { attackMeteorite_.Add(data, data.weight); }
  void AddDeadCall(const Vyx::Util::DeadCallData& data) { callWeight_.Add(data, data.weight); }

  // --- pets ---
  std::vector<engine::Ref<EntityBabyBase>> mBabies;
  std::vector<std::string> mBabyAttributes;  // modifiers of every pet
  std::vector<std::string> mSelfAttributes;  // those that a pet has taken over
  std::vector<int> mBabySkillIds;            // skills that every pet learns
  void AddBaby(EntityBabyBase& pet);
  void RemoveBaby(EntityBabyBase& pet);
  void AddBabyAttribute(std::string modifier);
  void RemoveBabyAttribute(std::string_view modifier);
  void AddBabyLearnSkillId(int skillid);
  void Modify_BabyResistBullet(int count);
  bool GetBabyResistBullet() const { return babyResistBullet_.On(); }

  // --- switched by skills and buffs: each takes back what it has added ---
  void Modify_FlyStone(int count);
  bool IsFlyStone() const { return flyStone_.On(); }
  void Modify_FlyWater(int count);
  bool IsFlyWater() const { return flyWater_.On(); }
  void Modify_MissHP(bool hide);  // its bar
  bool GetMissHP() const { return missHP_.On(); }
  void Modify_Invincible(bool value) { invincible_.Set(value); }
  bool GetInvincible() const { return invincible_.On(); }

  void Modify_HitCreate2(int count, float percent) { HitCreate2 += count, mHitCreate2Percent = percent; }
  int HitCreate2 = 0;  // a hit may make a second bullet
  float mHitCreate2Percent = 0;
  void Modify_BulletThroughCount(int count) { BulletThroughCount += count; }
  int BulletThroughCount = 0;
  void Modify_ThroughEnemy(int count, float ratio);
  int ThroughEnemy = 0;    // bullets pass through enemies
  float ThroughRatio = 1;  // and keep this share of their damage
  void Modify_BulletLineCount(int count) { bulletLine_.Add(count); }
  bool GetBulletLine() const { return bulletLine_.On(); }
  engine::Ref<battle::Bullet> mLastBullet;  // where the line begins
  void Modify_ButtetSputter(int count) { BulletSputter += count; }
  int BulletSputter = 0;
  void Modify_BulletScale(int count) { bulletScale_.Add(count); }
  bool GetBulletScale() const { return bulletScale_.On(); }
  void Modify_OnlyDemon(int count) { onlyDemon_.Add(count); }
  bool GetOnlyDemon() const { return onlyDemon_.On(); }
  void Modify_FrontShield(int count) { frontShield_.Add(count); }
  bool GetFrontShield() const { return frontShield_.On(); }
  void Modify_Light45(int count) { light45_.Add(count); }
  bool GetLight45() const { return light45_.On(); }
  void Modify_HP2Attack(float value) { HP2AttackRatio += value; }
  float HP2AttackRatio = 0;  // more attack for missing hit points
  void Modify_TurnTableCount(int value) { TurnTableCount += value; }
  int TurnTableCount = 0;
  void Modify_HittedInterval(float value) { HittedInterval += value; }
  float HittedInterval = 0;  // seconds between two hits that hurt
  void Modify_BulletSpeed(float value) { BulletSpeed += value; }
  float BulletSpeed = 1;  // of its own bullets
  // Enemies' bullets are slower for a time after a hit, or near this one.
  void Modify_BulletSpeedHitted(int count, float ratio, float time);
  void Modify_BulletSpeedRatio(float ratio, float range) { nearSpeed_ = ratio, nearRange_ = range; }

  // --- not too often ---
  bool GetCanTrapHit();
  bool GetPlayHittedSound();

 private:
  void Begin(EntityBase& entity, int CharID);
  void InitAttribute();
  void Listen();
  void OnHPUpdate(int64_t before);
  void TellHP(int64_t change);
  void UpdateExp();
  void UpdateShieldCount();
  void UpdateShieldValue();
  void OnShieldObjUpdate();
  void ChangeElement(EElementType type, int change);
  void StandStill(bool move);
  void AttackFired();
  void Killed(EntityBase* dead);
  void CritDealt(int64_t value);
  void DoDeadCommand(EntityBase& killer);
  void RebornUpdate();
  void ForMissingHP(int64_t& applied, const ValueFloatBase& bonus, std::string_view name);
  bool Acts(std::string_view name, int64_t value);
  void ExcuteBabyAttributes(std::string_view name, int64_t value);
  void Recover(float amount, bool forMissingHP);
  void Modify_AllSpeed(int64_t value);

  SwitchCount dizzy_, invincible_, missHP_, flyStone_, flyWater_, babyResistBullet_, bulletLine_, bulletScale_;
  SwitchCount onlyDemon_, frontShield_, light45_;
  float dizzyTime_ = 0, trapHitTime_ = 0, hittedSoundTime_ = 0;
  int bulletSpeedHittedCount_ = 0;
  float bulletSpeedHitted_ = 1, bulletSpeedHittedTime_ = 0;
  float nearSpeed_ = 1, nearRange_ = 0;
  bool headShotDrawn_ = false, headShot_ = false;
  int64_t hp2AttackSpeed_ = 0, hp2Miss_ = 0;  // applied now because of missing hit points
  int64_t staticReduce_ = 0;                  // and because it stands still
  bool staticReduceAdded_ = false;
  std::array<int, 5> elements_{};  // sources of each
  Vyx::Util::WeightRandomOf<Vyx::Util::AttackCallData> attackMeteorite_;
  Vyx::Util::WeightRandomOf<Vyx::Util::DeadCallData> callWeight_;
  engine::Ref<engine::Object> shieldObj_;
  core::Undo listening_;
};
