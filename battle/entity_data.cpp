/*
 * Starts, updates and ends the running numbers of one entity and passes changes on to its body,
 * bar and pets. Init or Init1 comes first: Begin builds a new attribute set, the hit points are
 * set, and Listen subscribes to the owner's events. InitAfter follows once there is a body, and
 * DeInit ends those subscriptions. In between, attacks, kills and movement arrive as callbacks,
 * and changes of the attributes come back through OnHPUpdate and UpdateShieldValueChange, which
 * keep the current values in step.
 */
#include "battle/entity_data.h"

#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_call_base.h"
#include "battle/game_logic.h"
#include "battle/self_attribute_data.h"
#include "core/chance.h"
#include "core/const_string.h"
#include "core/game_mode.h"
#include "core/game_tools.h"
#include "core/lists.h"
#include "core/notify_const.h"
#include "core/run_doors.h"
#include "core/updater.h"
#include "maps/room_map.h"
#include "save/battle_in.h"
#include "save/heroes.h"
#include "tables/characters.h"
#include "tables/general.h"
#include "tables/registry.h"
#include "ui/window_ui.h"

namespace GoodsType = ConstString::GoodsType;
using engine::Plus;
using Vyx::Util::Updater;

namespace {

constexpr float kSlowMotion = 1.5f;  // seconds of a revival

}  // namespace

// The enum's number picks the row, so the rows must keep the enum's order. The last row has no
// counter in elements_; ChangeElement chooses it when fire and thunder are both present.
const ElementDataClass& ElementData(EElementType element) {
  constexpr engine::Colour yellow{1, 1, 0.19215687f, 1};
  static constexpr ElementDataClass kElements[] = {
      {},
      {"感电", yellow, 0, "", 20, "Effect/Attributes/ThunderHead"},
      {"灼烧", {1, 0.3529412f, 0, 1}, 0, "", 10, "Effect/Attributes/FireHead"},
      {"冰缓", {0, 0.95686275f, 1, 1}, 10, "Effect/Attributes/IceTrail"},
      {"中毒", {0.64705884f, 0, 0.7882353f, 1}, 20, "Effect/Attributes/PoisonTrail"},
      {"雷火", yellow, 0, "", 20, "Effect/Attributes/ThunderFireHead"},
  };
  return kElements[int(element)];
}

// --- life ---

void EntityData::Init(EntityBase& entity, int id) {
  Begin(entity, id);
  MaxHP = CurrentHP = attribute.HPValue.Value();
  Listen();
}

void EntityData::Init1(EntityBase& entity, int id, bool transformed) {
  auto& form = core::Ask<battle::Transformation>();
  Begin(entity, id);
  if (!transformed) {
    MaxHP = form.playerChangeMaxHp();
    CurrentHP = form.playerChangeHp();
  } else {
    const LocalSave::HeroOne& hero = LocalSave::mHeroData().Current();
    attribute.Excute(GoodsType::HPMax, hero.GetHeroShowHp());
    attribute.Excute(GoodsType::Attack, hero.GetHeroShowAttck());
    // The first change stores the maximum just computed and later ones read it back, so this must
    // follow the HPMax line above.
    if (form.isfirstChange()) form.SetZorvikChangeMaxHp(attribute.HPValue.Value());
    MaxHP = CurrentHP = form.zorvikChangeMaxHp();
  }
  Listen();
}

void EntityData::Begin(EntityBase& entity, int id) {
  CharID = id;
  m_Entity = &entity;
  mDeadRecover = 1;
  // The set and the animations are new: nothing is left that could be taken back.
  hp2AttackSpeed_ = hp2Miss_ = 0;
  staticReduceAdded_ = false;
  // The skills are installed again and bring these again.
  callWeight_ = {};
  attackMeteorite_ = {};
  mBabySkillIds.clear();
  InitAttribute();
}

void EntityData::InitAttribute() {
  if (m_Entity->IsSelf()) {
    attribute = EntityAttributeBase();
    GameLogic::SelfAttribute().attribute.AttributeTo(attribute);
    m_Entity->ForgetLevelUpAttributes();
    GameLogic::SelfAttribute().Attribute2LevelUp(*this);
    attribute.Reborn_Refresh_Count(LocalSave::BattleIn_GetRebornSkill());  // of a run that goes on
  } else {
    attribute = EntityAttributeBase(m_Entity->m_Data->CharID);
  }
  attribute.OnHPUpdate = {this, &EntityData::OnHPUpdate};
}

void EntityData::Listen() {
  MaxLevel = BattleModuleData::Get().GetMode() == GameMode::eMatchDefenceTime ? 20 : 11;
  EntityBase& entity = *m_Entity;
  listening_.Subscribe(entity, entity.OnCrit, {this, &EntityData::CritDealt});
  listening_.Subscribe(entity, entity.OnMonsterDeadAction, {this, &EntityData::Killed});
  listening_.Subscribe(entity, entity.Event_OnAttack, {this, &EntityData::AttackFired});
  listening_.Subscribe(entity, entity.OnMoveEvent, {this, &EntityData::StandStill});
  StandStill(false);
}

// Has to come after Init, because Begin replaces the attribute set that this subscription hangs
// on. The reset then fills the shield from the attribute and can show its effect, which needs a
// body.
void EntityData::InitAfter() {
  attribute.Shield_ValueAction.Add({this, &EntityData::UpdateShieldValueChange});
  ResetShieldHitValue();
}

void EntityData::DeInit() { listening_.End(); }

// The argument is the former maximum. A rise is also added to the current hit points, a fall only
// caps them: at 50 of 100, a maximum of 120 gives 70 and one of 40 gives 40.
void EntityData::OnHPUpdate(int64_t before) {
  MaxHP = std::max<int64_t>(1, attribute.HPValue.Value());
  if (CurrentHP > 0) {  // the dead stay dead until they are revived
    CurrentHP = MaxHP > before ? CurrentHP + (MaxHP - before) : std::min(CurrentHP, MaxHP);
  }
  m_Entity->OnMaxHpUpdate(before, MaxHP);
}

// --- levels ---

void EntityData::InitExp() { UpdateExp(); }

void EntityData::UpdateExp() {
  std::map<int, float> levels;
  for (const TableTool::Exp_exp& row : Tables().Exp_exp().GetAllBeans()) {
    levels[row.LevelID] = float(row.Exp);
  }
  exp_data.Init(Level, Exp, std::move(levels));
  WindowUI::SendNotification(NotifyConst::BATTLE_EXP_UP);
}

void EntityData::SetCurrentExpLevel(float exp, int level) {
  Level = level;
  Exp = exp;
  UpdateExp();
}

void EntityData::AddExp(float exp) {
  if (Level == MaxLevel) return;
  exp_data.Play(exp, MaxLevel);
  Level = exp_data.currentlevel;
  Exp = exp_data.currentvalue;
}

// --- shields ---

void EntityData::AddShieldCount(int64_t count) {
  // Both the refill mark and what is left grow: with 3 in all and 1 left, adding 2 gives 5 and 3,
  // and ResetShieldCount later goes back to 5.
  Shield_Count = Plus(Shield_Count, count);
  Shield_CurrentCount = Plus(Shield_CurrentCount, count);
  UpdateShieldCount();
}
void EntityData::ResetShieldCount() {
  Shield_CurrentCount = Shield_Count;
  UpdateShieldCount();
}
bool EntityData::GetCanShieldCount() {
  if (Shield_CurrentCount <= 0) return false;
  --Shield_CurrentCount;
  UpdateShieldCount();
  return true;
}
void EntityData::UpdateShieldCount() { m_Entity->Shield_CountAction(Shield_CurrentCount); }

void EntityData::UpdateShieldValueChange(int64_t change) {
  Shield_CurrentHitValue = Plus(Shield_CurrentHitValue, change);
  UpdateShieldValue();
}
void EntityData::ResetShieldHitValue() {
  Shield_CurrentHitValue = attribute.Shield.Value();
  UpdateShieldValue();
}
// With 30 points left, damage of 50 returns 30 and empties the shield; the other 20 are left to
// the caller. Damage of zero or less changes nothing.
int64_t EntityData::GetShieldHitValue(int64_t damage) {
  int64_t taken = std::min(damage, Shield_CurrentHitValue);
  if (taken <= 0) return 0;
  Shield_CurrentHitValue -= taken;
  UpdateShieldValue();
  return taken;
}
void EntityData::UpdateShieldValue() {
  if (m_Entity->m_HPSlider) m_Entity->m_HPSlider->UpdateHP();
  OnShieldObjUpdate();
}
void EntityData::OnShieldObjUpdate() {
  if (Shield_CurrentHitValue > 0 && !shieldObj_ && m_Entity->m_Body && m_Entity->m_Body->EffectMask) {
    shieldObj_ = GameLogic::EffectGet("Effect/Battle/Shield");
    if (shieldObj_) GameTools::SetParentNormal(*shieldObj_, *m_Entity->m_Body->EffectMask);
  } else if (Shield_CurrentHitValue == 0 && shieldObj_) {
    GameLogic::EffectCache(std::exchange(shieldObj_, nullptr).get());
  }
}

// --- elements ---

void EntityData::ChangeElement(EElementType type, int change) {
  elements_[size_t(type)] += change;
  auto best = [&](int ElementDataClass::*priority, std::string_view ElementDataClass::*path) {
    EElementType found = EElementType::eNone;
    for (size_t i = 0; i < elements_.size(); ++i) {
      const ElementDataClass& element = ElementData(EElementType(i));
      // Strictly greater, so at equal priority the lower enum number wins. With ice (10) and
      // poison (20) both present, the trail is poison's.
      if (elements_[i] > 0 && !(element.*path).empty() && element.*priority > ElementData(found).*priority) {
        found = EElementType(i);
      }
    }
    return found;
  };
  ArrowTrailType = best(&ElementDataClass::TrailPriority, &ElementDataClass::TrailPath);
  ArrowHeadType = best(&ElementDataClass::HeadPriority, &ElementDataClass::HeadPath);
  bool both = elements_[size_t(EElementType::eFire)] > 0 && elements_[size_t(EElementType::eThunder)] > 0;
  // By priority alone thunder (20) would hide fire (10), so the pair is handled after the search
  // and overrides its result.
  if (both) ArrowHeadType = EElementType::eThunderFire;
}
int EntityData::GetElementCount() const {
  return int(std::count_if(elements_.begin(), elements_.end(), [](int count) { return count > 0; }));
}

// --- stun ---

void EntityData::UpdateDizzy(int count) {
  if (!dizzy_.Add(count)) return;
  if (dizzy_.On()) {
    m_Entity->m_AniCtrl->SendEvent("Dizzy");
  } else {
    m_Entity->m_AniCtrl->DizzyEnd();
  }
  m_Entity->OnDizzy(dizzy_.On());
}
// A yes also starts the next wait, so ask only when a stun would follow. With a delay of 3, after
// a yes at 10 it refuses at 12.9 and agrees at 13.
bool EntityData::GetCanDizzy() {
  if (Updater::AliveTime() - dizzyTime_ < attribute.Monster_DizzyDelay.Value()) return false;
  dizzyTime_ = Updater::AliveTime();
  return true;
}

// --- while it stands still it takes less damage ---

void EntityData::StandStill(bool move) {
  int64_t amount = attribute.StaticReducePercent.ValuePercent();
  bool apply = !move;
  // The bonus is taken back with the remembered amount, since StaticReducePercent may have changed
  // meanwhile. Standing with 20 added and 30 now due, it removes 20 and then adds 30; on a move it
  // only removes.
  if (staticReduceAdded_ && (!apply || amount != staticReduce_)) {
    staticReduceAdded_ = false;
    ExcuteAttributes(GoodsType::DamageResistPercent, -staticReduce_);
  }
  staticReduce_ = amount;
  if (apply && !staticReduceAdded_) {
    staticReduceAdded_ = true;
    ExcuteAttributes(GoodsType::DamageResistPercent, amount);
  }
}

// --- extra attacks, reactions to kills ---

void EntityData::AttackFired() {
  int weight = attackMeteorite_.GetAllWeight();
  // The weights add up to one chance in percent: entries of 10 and 20 give about 30 in 100
  // attacks. Zero is refused first, because a draw of exactly 0 would otherwise pass.
  if (weight == 0 || GameLogic::Random(0.f, 100.f) > float(weight)) return;
  const auto& call = attackMeteorite_.GetRandom();
  engine::Vec3 to = GameLogic::Map().RandomPositionRange(m_Entity->position(), 7);
  engine::Vec3 from = m_Entity->position() + engine::Vec3{0, 21, 0};
  int64_t attack = engine::ToLong(std::ceil(call.hitratio * float(GetAttackBase())));
  core::Ask<battle::Bullets>().CreateSlopeBullet(*m_Entity, call.id, from, to, attack);
}

void EntityData::Killed(EntityBase* dead) {
  // With no entries the total is 0 and the draw cannot be below it, so GetRandom is not asked of
  // an empty list.
  if (GameLogic::Random(0, 100) < callWeight_.GetAllWeight()) callWeight_.GetRandom().OnDead(dead);
}

// --- pets ---

void EntityData::AddBaby(EntityBabyBase& pet) { mBabies.push_back(&pet); }
void EntityData::RemoveBaby(EntityBabyBase& pet) { std::erase(mBabies, &pet); }

void EntityData::AddBabyAttribute(std::string modifier) {
  mBabyAttributes.push_back(std::move(modifier));
  for (auto& pet : mBabies) {
    if (pet) pet->UpdateAttributes();
  }
}
void EntityData::RemoveBabyAttribute(std::string_view modifier) {
  // Only the first equal entry goes, so the same modifier from two sources stays in force until
  // both have removed it.
  core::EraseFirst(mBabyAttributes, modifier);
  for (auto& pet : mBabies) {
    if (pet) pet->UpdateAttributes();
  }
}
void EntityData::AddBabyLearnSkillId(int skillid) {
  mBabySkillIds.push_back(skillid);
  for (auto& pet : mBabies) {
    if (pet) pet->UpdateSkillIds();
  }
}
void EntityData::Modify_BabyResistBullet(int count) {
  if (!babyResistBullet_.Add(count)) return;
  for (auto& pet : mBabies) {
    if (pet) pet->SetCollider(babyResistBullet_.On());
  }
}

// --- counters that change the body at once ---

void EntityData::Modify_FlyStone(int count) {
  flyStone_.Add(count);
  m_Entity->SetFlyStone(flyStone_.On());
}
void EntityData::Modify_FlyWater(int count) {
  flyWater_.Add(count);
  m_Entity->SetFlyWater(flyWater_.On());
}
void EntityData::Modify_MissHP(bool hide) {
  if (missHP_.Set(hide) && m_Entity->m_HPSlider) m_Entity->m_HPSlider->ShowHP(!missHP_.On());
}
void EntityData::Modify_ThroughEnemy(int count, float ratio) {
  ThroughEnemy += count;
  // The ratio of the source that brings the count to 1 holds until the count is back at 0: after
  // 0.7, a second source with 0.5 leaves it at 0.7.
  if (count > 0 && ThroughEnemy == 1) ThroughRatio = ratio;
  if (count < 0 && ThroughEnemy == 0) ThroughRatio = 1;
}
// Ratios are added to a start of 1, so -0.3 gives 0.7, and a source undoes itself by passing the
// opposite values.
void EntityData::Modify_BulletSpeedHitted(int count, float ratio, float time) {
  bulletSpeedHittedCount_ += count;
  bulletSpeedHitted_ += ratio;
  bulletSpeedHittedTime_ += time;
}

// --- not too often ---

namespace {
// Only a yes moves the time on, so asking during the wait does not lengthen it. Unlike GetCanDizzy
// it still refuses at the exact limit.
bool Again(float& last, float seconds) {
  float now = Updater::AliveTime();
  if (now - last <= seconds) return false;
  last = now;
  return true;
}
}  // namespace
bool EntityData::GetCanTrapHit() { return Again(trapHitTime_, 0.5f); }
bool EntityData::GetPlayHittedSound() { return Again(hittedSoundTime_, 0.2f); }

void EntityData::RebornUpdate() {
  m_Entity->PlayEffect(3100012);
  const engine::Curve& speed = Tables().Curve_curve().GetCurve(100018);
  // The curve is read from 0 to 1 whatever the length: 0.75 seconds in, it is asked at 0.5. It is
  // captured by reference, so the table's curve has to outlive the slow motion.
  BattleHub::Get().time.Slow(kSlowMotion, [&speed](float passed) { return speed.At(passed / kSlowMotion); });
}
