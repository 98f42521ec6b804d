// What a hit does to an entity: the damage formula, the change of hit points, revival and death.
//
// Damage is below 0 all the way, so a bonus that is subtracted makes a hit stronger. All steps are 32-bit floats.
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_call_base.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/const_string.h"
#include "core/formula.h"
#include "core/math_vyx.h"
#include "core/updater.h"
#include "media/sound_manager.h"
#include "save/battle_in.h"
#include "tables/characters.h"
#include "tables/config.h"
#include "tables/registry.h"
#include "tables/weapons.h"

namespace GoodsType = ConstString::GoodsType;
using engine::ToLong;
using Vyx::Util::MathVyx::CeilBig;
using Vyx::Util::MathVyx::Clamp;

namespace {

float Chance() { return GameLogic::Random(0.f, 1.f); }

// A bullet is stronger against some kinds of targets.
float WithBulletBonuses(float hit, const EntityAttributeBase& source, const EntityBase& target) {
  float modify = source.AttackModify.Value(), factor = 1;
  auto bonus = [&](const ValueBase& flat, const ValueFloatBase& share) {
    // The flat bonus is scaled by the shooter's AttackModify and subtracted, as the hit is
    // negative. The shares gather in factor and act at the end on the whole sum: -100 with flat
    // bonuses of 20 and 30 and shares of 0.1 and 0.5 gives -150 * 1.1 * 1.5 = -247.5.
    hit -= modify * float(flat.Value());
    factor *= 1 + share.Value();
  };
  // Flying or ground is an either-or; the range and boss bonuses come on top of it.
  if (target.GetFlying()) {
    bonus(source.HitToFly, source.HitToFlyPercent);
  } else {
    bonus(source.HitToGround, source.HitToGroundPercent);
  }
  if (target.m_Data->Attackrangetype == 1) bonus(source.HitToNear, source.HitToNearPercent);
  if (target.m_Data->Attackrangetype == 2) bonus(source.HitToFar, source.HitToFarPercent);
  if (target.Type() == EntityType::Boss) bonus(source.HitToBoss, source.HitToBossPercent);
  return factor * hit;
}

std::string_view DebuffElement(const TableTool::Weapon_weapon& weapon) {
  auto* row = Tables().Buff_alone().GetBeanById(weapon.DebuffID);
  return row ? std::string_view(row->Attribute) : std::string_view();
}

}  // namespace

// Works on its own copy of the hit and returns it with real_hit and type filled in; the hit points
// themselves change in ChangeHP. The order matters: flat reductions are capped before the shares
// multiply, and the last cap comes after everything.
HitStruct EntityData::GetHurt(HitStruct hit) {
  const EntityBase* source = hit.source.get();
  // Null for a hit without a source, so it may be used only where source has been tested.
  const EntityAttributeBase* attacker = source ? &source->m_EntityData->attribute : nullptr;
  const battle::Bullet* bullet = hit.bulletdata ? hit.bulletdata.bullet.get() : nullptr;
  bool ofBullet = hit.sourcetype == HitSourceType::eBullet, ofBody = hit.sourcetype == HitSourceType::eBody;
  float h = float(hit.before_hit);

  if (ofBullet && source) {
    h = WithBulletBonuses(h, *attacker, *m_Entity);
    if (bullet && hit.bulletdata.weapon->DebuffID != 0) {
      // The element of the weapon's debuff decides which of the target's resistances weakens the
      // whole hit, not just the debuff.
      h = GetBuffValueInternal(DebuffElement(*hit.bulletdata.weapon), h);
      GameLogic::SendBuff(m_Entity, hit.source.get(), hit.bulletdata.weapon->DebuffID, bullet->GetBuffArgs());
    }
  }

  if (ofBullet || ofBody) {
    // Decided before any defence, and the only way to a real_hit of 0, since the last step forces
    // at least 1 point of damage.
    if (GetMiss(source)) {
      m_Entity->OnMiss();
      hit.real_hit = 0;
      hit.type = HitType::Miss;
      return hit;
    }
    // A flat defence can't turn the hit into a heal: -5 with 20 gives 15, which is cut to -1.
    if (ofBody) h = std::min(h + float(attribute.BodyHittedCount.Value()), -1.f);
    float blocked = Chance();
    h *= 1 - (ofBody ? attribute.BodyHitted : attribute.BulletDef).Value();
    // Halves the damage. A critical hit further down may still overwrite the type, but the halving
    // stays.
    if (blocked < attribute.BlockRate.Value()) {
      h *= 0.5f;
      hit.type = HitType::Block;
    }
    if (source) {
      // A bullet has the chances of the moment when it was fired.
      float superRate = bullet ? bullet->CritSuperRate : attacker->CritSuperRate.Value();
      float rate = bullet ? bullet->CritRate : attacker->CritRate.Value();
      // The super chance is drawn first, and the normal one gets a draw of its own only if that
      // fails. The target's CritDefRate lowers just the normal chance.
      if (superRate > Chance()) {
        h *= attacker->CritSuperValue.Value();
        hit.type = HitType::Crit;
      } else if (Chance() < rate - attribute.CritDefRate.Value()) {
        h *= attacker->CritValue.Value();
        hit.type = HitType::Crit;
      }
      if (source->Type() == EntityType::Boss) h *= 1 - attribute.HitFromBoss.Value();
    }
    if (m_Entity->Type() == EntityType::Boss) h *= 1 + float(attribute.HitToBoss.Value());
    if (source && source->GetFlying()) h *= 1 - attribute.HitFromFly.Value();
    // Only the hero's defence value counts, weighed by the formula against the map's standard
    // defence.
    if (m_Entity->IsSelf()) {
      int64_t standard = GameConfig::MapGood().GetStandardDefence();
      h *= 1 - Vyx::Util::Formula::GetDefence(attribute.DefenceValue.Value(), standard);
    }
    h *= 1 - attribute.Damage_Resistance.Value();
  } else if (hit.sourcetype == HitSourceType::eTrap) {
    // Traps skip misses, blocks and criticals and have their own pair of defences, with the same
    // floor of 1 damage before the share.
    h = std::min(h + float(attribute.TrapDefCount.Value()), -1.f);
    h *= 1 - attribute.TrapDef.Value();
  }
  hit.real_hit = std::min(CeilBig(h), -1);  // whatever arrives hurts
  return hit;
}

bool EntityData::GetMiss(const EntityBase* source) const {
  if (!source) return false;
  float lands = source->m_EntityData->attribute.HitRate.Value() - attribute.MissRate.Value();
  // At least one hit in twenty lands, however high the evasion. A HitRate of 1 against a MissRate
  // of 0.3 lands 70 percent of the time.
  return Chance() >= Clamp(lands, 0.05f, 1);
}

bool EntityData::GetHeadShot() {
  EntityBase* hero = GameLogic::Self();
  if (m_Entity->Type() != EntityType::Soldier || !hero) return false;
  // Drawn once for each soldier and then remembered, so many hits don't mean many chances, and
  // later changes of the hero's rate have no effect on it. Without a hero the draw stays open.
  if (!headShotDrawn_) {
    headShotDrawn_ = true;
    headShot_ = Chance() < hero->m_EntityData->attribute.HeadShot.Value();
  }
  return headShot_;
}

float EntityData::GetBuffValueInternal(std::string_view name, float value) const {
  auto resisted = [&](const ValueBase& flat, const ValueFloatBase& share) {
    // The value is negative, so the flat resistance moves it towards 0 before the share applies:
    // -50 with 10 and 0.25 gives -40 * 0.75 = -30.
    return (float(flat.Value()) + value) * (1 - share.Value());
  };
  if (name == GoodsType::Att_Fire) return resisted(attribute.Att_Fire_Resist, attribute.Att_Fire_ResistPercent);
  if (name == GoodsType::Att_Poison) return resisted(attribute.Att_Poison_Resist, attribute.Att_Poison_ResistPercent);
  return value;
}

int64_t EntityData::GetAttackBase(int64_t attack) {
  // Raises a copy, so asking for an attack value leaves the entity's attribute as it was.
  ValueBase raised = attribute.AttackValue;
  raised.UpdateValueCount(attack);
  return ToLong((1 + attribute.Attack_Value.Value()) * float(raised.Value()));
}
int64_t EntityData::GetAttack(int64_t attack) {
  // Grows with lost hit points: a ratio of 0.5 at 40 percent health gives 1 + 0.5 * 0.6 = 1.3.
  float wounded = HP2AttackRatio * (1 - GetHPPercent()) + 1;
  return ToLong(wounded * attribute.AttackModify.Value() * float(GetAttackBase(attack)));
}

float EntityData::GetBulletSpeedRatio(const battle::Bullet& bullet) {
  // Starts at normal speed; being near the entity and its having been hit lately each multiply it,
  // and both can apply at once.
  float speed = 1;
  if (nearRange_ > 0 && (bullet.GetObject().Position() - m_Entity->position()).Length() < nearRange_)
    speed *= nearSpeed_;
  float sinceHit = Vyx::Util::Updater::AliveTime() - m_Entity->HittedLastTime;
  if (bulletSpeedHittedCount_ >= 1 && sinceHit < bulletSpeedHittedTime_) speed *= bulletSpeedHitted_;
  return speed;
}

// --- what it gains by its own hits ---

void EntityData::CritDealt(int64_t) {
  // The heal is a share of MaxHP and doesn't depend on the damage dealt.
  float share = attribute.CritAddHP.Value();
  if (share > 0) GameLogic::Send_Recover(m_Entity, ToLong(share * float(MaxHP)));
}
void EntityData::ExcuteHitAdd() {
  if (attribute.HitVampireResult > 0) GameLogic::Send_Recover(m_Entity, attribute.HitVampireResult);
}
void EntityData::ExcuteKillAdd() {
  if (attribute.KillVampireResult > 0) GameLogic::Send_Recover(m_Entity, attribute.KillVampireResult);
}

// --- the change itself ---

int64_t EntityData::ChangeHP(EntityBase* source, int64_t change, Heal heal) {
  // Applies a change, revives or kills if the hit points reach 0, and returns the change as it is
  // reported to listeners. A revival calls this method again with Heal::Revival, which skips the
  // hero's rules, a further revival and the death commands.
  auto& run = BattleModuleData::Get();
  bool hero = m_Entity->IsSelf(), revival = heal == Heal::Revival;
  if (m_Entity->Type() == EntityType::Baby) change = 0;
  if (hero && !revival) {
    if (change > 0 && !run.Rules().RecoverHP) change = 0;
    int64_t left = engine::Plus(CurrentHP, change);
    // Saves the hero from a blow that overshoots by less than 30 percent of MaxHP. At 100 of 1000,
    // a change of -350 leaves -250, a ratio of 0.25, and qualifies; -500 leaves -400 and doesn't.
    if (left <= 0 && mDeadRecover >= 1 && std::fabs(float(left) / float(MaxHP)) < 0.3f) {
      --mDeadRecover;
      // Turns the change into whatever leads to the drawn number of hit points, so the code below
      // needs no special case.
      if (GameConfig::GetFirstDeadRecover()) change = GameLogic::Random(1, 50) - CurrentHP;
    }
  }

  int64_t before = CurrentHP, made = change;
  CurrentHP = Clamp(engine::Plus(before, change), 0, MaxHP);
  if (CurrentHP == 0) {
    // Damage beyond the remaining hit points isn't reported: 30 left and a change of -100 gives
    // -30.
    if (engine::Plus(before, change) < 0) made = -before;
    // Runs before the check for a revival, so what listeners change here still counts there.
    m_Entity->OnWillDead();
  }
  if (!revival && CurrentHP == 0 && attribute.GetCanReborn()) {
    if (hero) LocalSave::BattleIn_AddRebornSkill();
    int64_t share = ToLong(std::ceil(attribute.RebornHPPercent.Value() * float(MaxHP)));
    // The share is rounded up and added to the flat amount: 0.3 of 1001 gives 301, and with 50
    // more 351. The result is at least 1, or the entity would come back dead.
    int64_t hp = std::max<int64_t>(1, engine::Plus(attribute.RebornHP.Value(), share));
    ChangeHP(source, hp, Heal::Revival);
    // Sets the amount outright, whatever the nested call made of it by its own rules and limits.
    CurrentHP = hp;
    RebornUpdate();
  }

  if (change > 0) {
    m_Entity->PlayEffect(3100010);
    if (hero) SoundManager::Get().PlayBattleSpecial(5000006, m_Entity->position());
  }
  if (m_Entity->m_HPSlider && m_Entity->m_HPSlider->GetObject().Active()) m_Entity->m_HPSlider->UpdateHP();

  if (!revival && m_Entity->GetIsDead()) {
    BattleStruct::DeadStruct dead{m_Entity};
    // The preparing command goes out before the death itself, so controllers can still act on the
    // entity in between.
    m_Entity->ExcuteCommend(EBattleAction::EBattle_Action_Dead_Before, dead);
    m_Entity->ExcuteCommend(EBattleAction::EBattle_Action_Dead, dead);
    // An entity whose row has a Divide other than 0 gives its killer no kill actions, and neither
    // does a death without a source.
    if (m_Entity->m_Data->Divide == 0 && source) DoDeadCommand(*source);
  }

  // Comes last, so listeners hear the hit points after any revival or death.
  TellHP(made);
  return made;
}

void EntityData::TellHP(int64_t change) {
  m_Entity->OnChangeHPAction(CurrentHP, MaxHP, GetHPPercent(), change);
  if (GetHPPercent() == 1) m_Entity->OnFullHP();
  ForMissingHP(hp2AttackSpeed_, attribute.HP2AttackSpeed, GoodsType::AttackSpeedPercent);
  ForMissingHP(hp2Miss_, attribute.HP2Miss, GoodsType::MissRate);
}

// Sets the number directly, without limits, revival or death, and reports a change of 0 so that
// displays and bonuses for missing hit points catch up.
void EntityData::SetHP(int64_t value) {
  CurrentHP = value;
  if (m_Entity->m_HPSlider && m_Entity->m_HPSlider->GetObject().Active()) m_Entity->m_HPSlider->UpdateHP();
  TellHP(0);
  m_Entity->OnChangeHP(nullptr, 0);
}

void EntityData::ForMissingHP(int64_t& applied, const ValueFloatBase& bonus, std::string_view name) {
  // Takes back what the last call gave before it works out the new amount; without this the bonus
  // would pile up with each change. A bonus of 0.4 at 25 percent health applies 3000; at 50
  // percent that is withdrawn and 2000 applied.
  if (applied > 0) ExcuteAttributes(name, -applied);
  applied = ToLong(bonus.Value() * 10000 * (1 - GetHPPercent()));
  if (applied > 0) ExcuteAttributes(name, applied);
}

void EntityData::DoDeadCommand(EntityBase& killer) {
  bool forParent = killer.Type() == EntityType::Baby || killer.Type() == EntityType::PartBody;
  // Fetched before the callbacks and held as a Ref, which is tested again before each use, because
  // the actions in between may remove the killer or its parent.
  engine::Ref<EntityBase> parent = forParent ? killer.Parent() : nullptr;
  killer.OnMonsterDeadAction(m_Entity);
  // Counts only kills by the hero's own hand; those of pets and helpers reach the parent's actions
  // but not this.
  if (killer.IsSelf()) BattleModuleData::Get().Challenge_MonsterDead();
  if (parent) parent->OnMonsterDeadAction(m_Entity);
  killer.OnKillAction(m_Entity, m_Entity->GetHittedDirection());
  if (parent) parent->OnKillAction(m_Entity, m_Entity->GetHittedDirection());
}
