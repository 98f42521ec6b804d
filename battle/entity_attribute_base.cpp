/*
 * Changes, reads and hands on the attributes of an entity by way of two tables. Excute looks up a
 * modifier's name in kModifiers, applies the value, and then does the further work that the row's
 * flags ask for, such as working out life steal again. kEntries lists the attributes themselves:
 * how each is read as numbers, and how AttributeTo passes it to another set, if at all. FindRow
 * searches both tables. The constructor fills a new set from a character's row and sends those
 * values through Excute as well.
 */
#include "battle/entity_attribute_base.h"

#include <unordered_map>

#include "core/const_string.h"
#include "core/math_vyx.h"
#include "core/report.h"
#include "core/run_doors.h"
#include "tables/characters.h"
#include "tables/registry.h"

namespace GoodsType = ConstString::GoodsType;

namespace {

using Set = EntityAttributeBase;

// --- what a modifier does to its attribute ---

template <auto member>
void Count(Set& set, int64_t value) {
  (set.*member).UpdateValueCount(value);
}
// The attribute is a template argument, so each use becomes a plain function of the one signature
// that Modifier::apply holds, although the attributes have different types. One attribute can take
// both kinds: HPMax counts on HPValue, and HPMaxPercent scales it.
template <auto member>
void Percent(Set& set, int64_t value) {
  (set.*member).UpdateValuePercent(value);
}
// For MissRate and AttackModify, whose types take the value in their own way and not as a count or
// a percent.
template <auto member>
void Update(Set& set, int64_t value) {
  (set.*member).UpdateValue(value);
}
template <auto member>
void Raise(Set& set, int64_t value) {
  (set.*member).RaisePercentTo(value);
}
// The second argument picks the method of ValueRange, so that three modifiers, for the count, the
// minimum and the maximum, can work on one attribute such as ArrowEject.
template <auto member, auto operation>
void Range(Set& set, int64_t value) {
  ((set.*member).*operation)(value);
}
// Keeps the name known: Excute returns true for it and changes nothing, where a name without a row
// gives false.
void Nothing(Set&, int64_t) {}

// What Excute still has to do once the value is applied. These are bits, so that a row can ask for
// several: HPMax has 1 | 2 | 4 = 7, because both kinds of life steal depend on the most hit
// points.
enum Then { kHitVampire = 1, kKillVampire = 2, kHP = 4, kMoveSpeed = 8, kShield = 16, kAttack = 32 };

struct Modifier {
  std::string_view name;
  void (*apply)(Set&, int64_t value);
  // Zero for an attribute that nothing else is worked out from here and that nobody is told about.
  int then = 0;
};

// A new modifier needs one row here. Its name must be unique, since FindRow keeps the first of two
// equal ones, and a row that changes an input of Vampire must carry the matching life steal flags,
// or the stored result goes stale.
constexpr Modifier kModifiers[] = {
    {GoodsType::Bullet_Forward, Count<&Set::Bullet_Forward>},
    {GoodsType::Bullet_Backward, Count<&Set::Bullet_Backward>},
    {GoodsType::Bullet_Side, Count<&Set::Bullet_Side>},
    {GoodsType::Bullet_ForSide, Count<&Set::Bullet_ForSide>},
    {GoodsType::Bullet_Continue, Count<&Set::Bullet_Continue>},
    {GoodsType::HPMax, Count<&Set::HPValue>, kHitVampire | kKillVampire | kHP},
    {GoodsType::HPMaxPercent, Percent<&Set::HPValue>, kHitVampire | kKillVampire | kHP},
    {GoodsType::HPAdd, Count<&Set::HPAdd>},
    {GoodsType::HPAddPercent, Percent<&Set::HPAddPercent>},
    {GoodsType::Attack, Count<&Set::AttackValue>},
    {GoodsType::AttackPercent, Percent<&Set::AttackValue>, kAttack},
    {GoodsType::Defence, Count<&Set::DefenceValue>},
    {GoodsType::DefencePercent, Percent<&Set::DefenceValue>},
    {GoodsType::MoveSpeed, Count<&Set::MoveSpeed>, kMoveSpeed},
    {GoodsType::MoveSpeedPercent, Percent<&Set::MoveSpeed>, kMoveSpeed},
    {GoodsType::Attack_Value, Percent<&Set::Attack_Value>},
    {GoodsType::DamageResistPercent, Percent<&Set::Damage_Resistance>},
    {GoodsType::HitRate, Percent<&Set::HitRate>},
    {GoodsType::MissRate, Update<&Set::MissRate>},
    {GoodsType::CritRate, Percent<&Set::CritRate>},
    {GoodsType::CritDefRate, Percent<&Set::CritDefRate>},
    {GoodsType::BlockRate, Percent<&Set::BlockRate>},
    {GoodsType::CritValue, Percent<&Set::CritValue>},
    {GoodsType::AttackSpeedPercent, Percent<&Set::AttackSpeed>},
    {GoodsType::HitVampire, Count<&Set::HitVampire>, kHitVampire},
    {GoodsType::HitVampirePercent, Count<&Set::HitVampirePercent>, kHitVampire},
    {GoodsType::HitVampireAddPercent, Count<&Set::HitVampireAddPercent>, kHitVampire},
    {GoodsType::KillVampire, Count<&Set::KillVampire>, kKillVampire},
    {GoodsType::KillVampirePercent, Count<&Set::KillVampirePercent>, kKillVampire},
    {GoodsType::KillVampireAddPercent, Count<&Set::KillVampireAddPercent>, kKillVampire},
    {GoodsType::TrapHittedReduce, Count<&Set::TrapDefCount>},
    {GoodsType::TrapHittedPercent, Percent<&Set::TrapDef>},
    {GoodsType::BulletReducePercent, Percent<&Set::BulletDef>},
    {GoodsType::HitFromFly, Percent<&Set::HitFromFly>},
    {GoodsType::HitToFlyPercent, Percent<&Set::HitToFlyPercent>},
    {GoodsType::HitToFly, Count<&Set::HitToFly>},
    {GoodsType::HitToGround, Count<&Set::HitToGround>},
    {GoodsType::HitToGroundPercent, Percent<&Set::HitToGroundPercent>},
    {GoodsType::HitToNear, Count<&Set::HitToNear>},
    {GoodsType::HitToNearPercent, Percent<&Set::HitToNearPercent>},
    {GoodsType::HitToFar, Count<&Set::HitToFar>},
    {GoodsType::HitToFarPercent, Percent<&Set::HitToFarPercent>},
    {GoodsType::HitFromBoss, Percent<&Set::HitFromBoss>},
    {GoodsType::HitToBossPercent, Percent<&Set::HitToBossPercent>},
    {GoodsType::HitToBoss, Count<&Set::HitToBoss>},
    {GoodsType::BodyHittedReduce, Count<&Set::BodyHittedCount>},
    {GoodsType::BodyHittedPercent, Percent<&Set::BodyHitted>},
    {GoodsType::HeadShot, Percent<&Set::HeadShot>},
    {GoodsType::ReboundHit, Count<&Set::ReboundHit>},
    {GoodsType::ReboundHitPercent, Percent<&Set::ReboundHit>},
    {GoodsType::ReboundTargetPercent, Percent<&Set::ReboundTargetPercent>},
    {GoodsType::AttackModify, Update<&Set::AttackModify>},
    {GoodsType::ExtraSkill, Count<&Set::ExtraSkill>},
    {GoodsType::ExpGet, Percent<&Set::ExpGet>},
    {GoodsType::RebornCount, Count<&Set::RebornCount>},
    {GoodsType::RebornHP, Count<&Set::RebornHP>},
    {GoodsType::RebornHPPercent, Percent<&Set::RebornHPPercent>},
    {GoodsType::BodyHit, Count<&Set::BodyHit>},
    {GoodsType::BodyHitPercent, Percent<&Set::BodyHit>},
    {GoodsType::HitBack, Percent<&Set::HitBack>},
    {GoodsType::BodyScale, Percent<&Set::BodyScale>},
    {GoodsType::RotateSpeed, Count<&Set::RotateSpeed>},
    {GoodsType::RotateSpeedPercent, Percent<&Set::RotateSpeed>},
    {GoodsType::ArrowEjectCount, Range<&Set::ArrowEject, &ValueRange::UpdateCount>},
    {GoodsType::ArrowEjectMin, Range<&Set::ArrowEject, &ValueRange::UpdateMin>},
    {GoodsType::ArrowEjectMax, Range<&Set::ArrowEject, &ValueRange::UpdateMax>},
    {GoodsType::ArrowTrack, Count<&Set::ArrowTrack>},
    {GoodsType::ReboundWall, Range<&Set::ReboundWall, &ValueRange::UpdateCount>},
    {GoodsType::ReboundWallMin, Range<&Set::ReboundWall, &ValueRange::UpdateMin>},
    {GoodsType::ReboundWallMax, Range<&Set::ReboundWall, &ValueRange::UpdateMax>},
    {GoodsType::CritAddHPPercent, Percent<&Set::CritAddHP>},
    {GoodsType::CritSuperRate, Percent<&Set::CritSuperRate>},
    {GoodsType::CritSuperValue, Percent<&Set::CritSuperValue>},
    {GoodsType::AngelRecover2Rate, Percent<&Set::AngelR2Rate>},
    {GoodsType::HP2AttackSpeedPercent, Percent<&Set::HP2AttackSpeed>},
    {GoodsType::HP2HPAddPercent, Percent<&Set::HP2HPAddPercent>},
    {GoodsType::HP2MissPercent, Percent<&Set::HP2Miss>},
    {GoodsType::BabyCountAttackPercent, Percent<&Set::BabyCountAttack>},
    {GoodsType::BabyCountAttackSpeedPercent, Percent<&Set::BabyCountAttackSpeed>},
    {GoodsType::StaticReducePercent, Percent<&Set::StaticReducePercent>},
    {GoodsType::KillBossShield, Count<&Set::KillBossShield>},
    {GoodsType::KillBossShieldPercent, Percent<&Set::KillBossShieldPercent>},
    {GoodsType::KillMonsterLessHPPercent, Raise<&Set::KillMonsterLessHP>},
    {GoodsType::KillMonsterLessHPRatioPercent, Raise<&Set::KillMonsterLessHPRatio>},
    {GoodsType::DistanceAttackValueDis, Count<&Set::DistanceAttackValueDis>},
    {GoodsType::DistanceAttackValuePercent, Percent<&Set::DistanceAttackValuePercent>},
    {GoodsType::WeaponRoundBackAttackPercent, Percent<&Set::WeaponRoundBackAttackPercent>},
    {GoodsType::AddShieldValue, Count<&Set::Shield>, kShield},
    {GoodsType::EquipDropPercent, Percent<&Set::EquipDrop>},
    {GoodsType::Att_Fire_Add, Count<&Set::Att_Fire_Add>},
    {GoodsType::Att_Fire_AddPercent, Percent<&Set::Att_Fire_AddPercent>},
    {GoodsType::Att_Fire_Resist, Count<&Set::Att_Fire_Resist>},
    {GoodsType::Att_Fire_ResistPercent, Percent<&Set::Att_Fire_ResistPercent>},
    {GoodsType::Att_Poison_Add, Count<&Set::Att_Poison_Add>},
    {GoodsType::Att_Poison_AddPercent, Percent<&Set::Att_Poison_AddPercent>},
    {GoodsType::Att_Poison_Resist, Count<&Set::Att_Poison_Resist>},
    {GoodsType::Att_Poison_ResistPercent, Percent<&Set::Att_Poison_ResistPercent>},
    {GoodsType::Monster_ExpPercent, Percent<&Set::Monster_ExpPercent>},
    {GoodsType::Monster_DizzyDelay, Count<&Set::Monster_DizzyDelay>},
    {GoodsType::Monster_HPDrop, Percent<&Set::Monster_HPDrop>},
    {GoodsType::Monster_GoldDrop, Percent<&Set::Monster_GoldDrop>},
    {GoodsType::Map_TrapHitPercent, Nothing},  // belongs to the map
};

// --- how an attribute is read and handed on ---

template <auto member>
Set::Numbers Read(const Set& set) {
  // The branches ask what the attribute's type can do, and the first that fits wins. Their order
  // matters: a type with both a count and a percent has ValueLong too, and would lose two of its
  // numbers if that were asked first.
  const auto& value = set.*member;
  if constexpr (requires { value.ValuePercent(); }) {
    return {value.ValueLong(), value.ValueCount(), value.ValuePercent()};
  } else if constexpr (requires { value.Chances(); }) {
    // The combined chance in ten-thousandths, then how many single chances it is made of: 0.25 is
    // read as 2500.
    return {engine::ToLong(value.Value() * 10000), int64_t(value.Chances().size()), 0};
  } else if constexpr (requires { value.Count(); }) {
    // A range shows its count in both places; its minimum and maximum are not read here.
    return {value.Count(), value.Count(), 0};
  } else if constexpr (requires { value.ValueLong(); }) {
    return {value.ValueLong(), 0, 0};
  } else {
    // A bare number, such as HitVampireResult.
    return {value, 0, 0};
  }
}
// Further percents scale what was handed on as a count, and add to what was handed on as a percent.
template <auto member>
void AsCount(const Set& from, Set& to) {
  (to.*member).InitValueCount((from.*member).ValueLong());
}
// The total goes over as a percent, so 20 percent here and a further 10 percent there make 30. As
// a count, 200 with a further 10 percent would make 220.
template <auto member>
void AsPercent(const Set& from, Set& to) {
  (to.*member).InitValuePercent((from.*member).ValueLong());
}
template <auto member>
void Same(const Set& from, Set& to) {
  // Replaces the target's whole attribute, for types that hold more than one number can carry,
  // such as the chances of MissRate or the limits of ArrowEject. What the target had gathered in
  // it before is gone.
  to.*member = from.*member;
}
// The bonus is worked in before the value is handed on: 40 with a bonus of 0.5 arrives as 60.
// HPAddPercent itself has no copy function in kEntries, so the same bonus is not applied a second
// time by the target.
void HPAddWithBonus(const Set& from, Set& to) {
  to.HPAdd.InitValueCount(engine::ToLong(float(from.HPAdd.Value()) * (from.HPAddPercent.Value() + 1)));
}
// The finished result becomes the target's flat part. Share and bonus stay behind, or they would
// count twice. The target then works out its own result from its own hit points, which must
// therefore have been copied already.
void HitVampire(const Set& from, Set& to) {
  to.HitVampire.InitValueCount(from.HitVampireResult);
  to.UpdateHitVampireResult();
}
// As with HitVampire: a result of 90 arrives as a flat 90, and stays 90 in a target that has no
// share and no bonus of its own.
void KillVampire(const Set& from, Set& to) {
  to.KillVampire.InitValueCount(from.KillVampireResult);
  to.UpdateKillVampireResult();
}

// The name is the member's spelling, so Find knows "HPValue" where Excute goes by
// GoodsType::HPMax. A null copy means that the attribute can be read but is not handed on.
#define ENTRY(member, copy) \
  { #member, Read < &Set::member>, copy }
// Fills in the member for a copy template: COPIED(HPValue, AsCount) uses AsCount<&Set::HPValue>.
// Plain functions such as HPAddWithBonus go through ENTRY instead.
#define COPIED(member, how) ENTRY(member, how<&Set::member>)

// The most hit points come first: life steal is worked out from them.
constexpr Set::Entry kEntries[] = {
    ENTRY(Bullet_Forward, nullptr),
    ENTRY(Bullet_Backward, nullptr),
    ENTRY(Bullet_Side, nullptr),
    ENTRY(Bullet_ForSide, nullptr),
    ENTRY(Bullet_Continue, nullptr),
    COPIED(HPValue, AsCount),
    ENTRY(HPAdd, HPAddWithBonus),
    ENTRY(HPAddPercent, nullptr),
    COPIED(AttackValue, AsCount),
    COPIED(DefenceValue, AsCount),
    COPIED(MoveSpeed, AsCount),
    COPIED(Attack_Value, AsPercent),
    COPIED(Damage_Resistance, AsCount),
    COPIED(HitRate, AsPercent),
    COPIED(MissRate, Same),
    COPIED(CritRate, AsPercent),
    COPIED(CritDefRate, AsPercent),
    COPIED(BlockRate, AsPercent),
    COPIED(CritValue, AsPercent),
    COPIED(AttackSpeed, AsPercent),
    ENTRY(HitVampire, HitVampire),
    ENTRY(HitVampirePercent, nullptr),
    ENTRY(HitVampireAddPercent, nullptr),
    ENTRY(HitVampireResult, nullptr),
    ENTRY(KillVampire, KillVampire),
    ENTRY(KillVampirePercent, nullptr),
    ENTRY(KillVampireAddPercent, nullptr),
    ENTRY(KillVampireResult, nullptr),
    COPIED(TrapDefCount, AsCount),
    COPIED(TrapDef, AsCount),
    ENTRY(BulletDefCount, nullptr),
    COPIED(BulletDef, AsCount),
    COPIED(HitFromFly, AsCount),
    COPIED(HitToFlyPercent, AsPercent),
    COPIED(HitToFly, AsCount),
    COPIED(HitToGround, AsCount),
    COPIED(HitToGroundPercent, AsPercent),
    COPIED(HitToNear, AsCount),
    COPIED(HitToNearPercent, AsPercent),
    COPIED(HitToFar, AsCount),
    COPIED(HitToFarPercent, AsPercent),
    COPIED(HitFromBoss, AsCount),
    COPIED(HitToBossPercent, AsPercent),
    COPIED(HitToBoss, AsCount),
    COPIED(BodyHittedCount, AsCount),
    COPIED(BodyHitted, AsCount),
    COPIED(HeadShot, AsPercent),
    COPIED(ReboundHit, AsCount),
    COPIED(ReboundTargetPercent, AsPercent),
    COPIED(AttackModify, Same),
    COPIED(ExtraSkill, AsCount),
    COPIED(ExpGet, AsPercent),
    COPIED(RebornCount, AsCount),
    COPIED(RebornHP, AsCount),
    COPIED(RebornHPPercent, AsPercent),
    COPIED(BodyHit, AsCount),
    COPIED(HitBack, AsPercent),
    COPIED(BodyScale, AsPercent),
    COPIED(RotateSpeed, AsCount),
    COPIED(ArrowEject, Same),
    COPIED(ArrowTrack, AsCount),
    COPIED(ReboundWall, Same),
    COPIED(CritAddHP, Same),
    COPIED(CritSuperRate, AsPercent),
    COPIED(CritSuperValue, AsPercent),
    COPIED(AngelR2Rate, AsPercent),
    COPIED(HP2AttackSpeed, AsPercent),
    COPIED(HP2HPAddPercent, AsPercent),
    COPIED(HP2Miss, AsPercent),
    COPIED(BabyCountAttack, AsPercent),
    COPIED(BabyCountAttackSpeed, AsPercent),
    COPIED(StaticReducePercent, AsPercent),
    COPIED(KillBossShield, AsCount),
    COPIED(KillBossShieldPercent, AsPercent),
    COPIED(KillMonsterLessHP, AsPercent),
    COPIED(KillMonsterLessHPRatio, AsPercent),
    COPIED(DistanceAttackValueDis, AsCount),
    COPIED(DistanceAttackValuePercent, AsPercent),
    COPIED(WeaponRoundBackAttackPercent, AsPercent),
    COPIED(Shield, AsCount),
    COPIED(EquipDrop, AsPercent),
    COPIED(Att_Fire_Add, AsCount),
    COPIED(Att_Fire_AddPercent, AsPercent),
    COPIED(Att_Fire_Resist, AsCount),
    COPIED(Att_Fire_ResistPercent, AsPercent),
    COPIED(Att_Poison_Add, AsCount),
    COPIED(Att_Poison_AddPercent, AsPercent),
    COPIED(Att_Poison_Resist, AsCount),
    COPIED(Att_Poison_ResistPercent, AsPercent),
    COPIED(Monster_ExpPercent, AsPercent),
    ENTRY(Monster_DizzyDelay, nullptr),
    COPIED(Monster_HPDrop, AsPercent),
    COPIED(Monster_GoldDrop, AsPercent),
};
#undef ENTRY
#undef COPIED

// Finds a row by its exact name; null when there is none.
template <class Row>
const Row* FindRow(std::span<const Row> rows, std::string_view name) {
  // Built once for each type of row, from the table of the first call; later calls ignore their
  // rows argument. Two tables of the same row type would therefore need maps of their own. The map
  // points into the table and its names, so both must last as long as the program, as the
  // constexpr tables here do.
  static const auto byName = [&] {
    std::unordered_map<std::string_view, const Row*> map;
    for (const Row& row : rows) map.emplace(row.name, &row);
    return map;
  }();
  auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}

// Points of life steal: a share of the hit points plus a flat part, all raised by the bonus and
// rounded down. With 200 hit points, a share of 0.25, a flat 11 and a bonus of 0.5 that is (50 +
// 11) * 1.5 = 91.5, so 91.
int64_t Vampire(const Set& set, const ValueBase& flat, const ValueFloatBase& share, const ValueFloatBase& bonus) {
  float points = share.Value() * float(set.GetHPBase()) + float(flat.Value());
  return Vyx::Util::MathVyx::FloorToInt(points * (bonus.Value() + 1));
}

}  // namespace

std::span<const Set::Entry> EntityAttributeBase::Entries() { return kEntries; }
// The row belongs to the static table: it stays valid, and nobody has to free it.
const Set::Entry* EntityAttributeBase::Find(std::string_view name) { return FindRow<Entry>(kEntries, name); }

EntityAttributeBase::EntityAttributeBase(int charId) {
  const TableTool::Character_Char* row = FindCharacter(charId);
  // FindCharacter has reported the missing row by now; the set simply keeps the values its members
  // start with.
  if (!row) return;
  Excute(GoodsType::MoveSpeed, row->Speed);
  // Going through Excute also brings both life steal results in line with the new hit points.
  Excute(GoodsType::HPMax, row->HP);
  Excute(GoodsType::RotateSpeed, row->RotateSpeed);
  Excute(GoodsType::BodyHit, row->BodyAttack);
}

// Returns false for an unknown name, and then nothing has changed.
bool EntityAttributeBase::Excute(std::string_view name, int64_t value) {
  const Modifier* modifier = FindRow<Modifier>(kModifiers, name);
  if (!modifier) return false;
  // Read before the value is applied, because OnHPUpdate is given the old maximum. Other rows do
  // not use it.
  int64_t maxHP = modifier->then & kHP ? HPValue.Value() : 0;
  modifier->apply(*this, value);
  if (!modifier->then) return true;
  // Life steal is renewed before the calls below, so whoever reacts to them finds results that
  // match the new attributes.
  if (modifier->then & kHitVampire) UpdateHitVampireResult();
  if (modifier->then & kKillVampire) UpdateKillVampireResult();
  if (modifier->then & kHP) OnHPUpdate(maxHP);
  if (modifier->then & kMoveSpeed) OnMoveSpeedUpdate();
  // Gets the change, not the total, unlike OnAttackUpdate below, which gets the new value.
  if (modifier->then & kShield) Shield_ValueAction(value);
  if (modifier->then & kAttack) OnAttackUpdate(AttackValue.Value());
  return true;
}

// Goes through kEntries from top to bottom, so the order of that table is the order of copying:
// HPValue has to stay above HitVampire and KillVampire.
void EntityAttributeBase::AttributeTo(EntityAttributeBase& target) const {
  for (const Entry& entry : kEntries) {
    if (entry.copy) entry.copy(*this, target);
  }
}

// More than a question: each call that returns true uses up one rebirth, so ask once for each
// death.
bool EntityAttributeBase::GetCanReborn() {
  if (!RebornCount.Enable()) return false;
  RebornCount.UpdateValueCount(-1);
  return true;
}

// The result is stored and not worked out when read, so this has to run after a change to the hit
// points or to any of the three attributes used here. Excute sees to it through kHitVampire.
void EntityAttributeBase::UpdateHitVampireResult() {
  HitVampireResult = Vampire(*this, HitVampire, HitVampirePercent, HitVampireAddPercent);
}
void EntityAttributeBase::UpdateKillVampireResult() {
  KillVampireResult = Vampire(*this, KillVampire, KillVampirePercent, KillVampireAddPercent);
}

// The result can be null, and callers have to check for that.
const TableTool::Character_Char* FindCharacter(int charId) {
  auto& tables = Tables();
  const TableTool::Character_Char* row = nullptr;
  // During a challenge, bosses have a table of their own; both ends of the range belong to it. An
  // id that is missing there is not looked for in the ordinary table, but reported like any other.
  if (GameLogic::Challenge() && charId >= TableTool::kFirstBoss && charId <= TableTool::kLastBoss) {
    row = tables.Changlle_Boss().GetBeanById(charId);
  } else {
    row = tables.Character_Char().GetBeanById(charId);
  }
  if (!row) core::Reported("Character_Char", "there is no character {0}", charId);
  return row;
}
