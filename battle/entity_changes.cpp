// Changes of an entity by name. Most names are attributes of its set; some of those have a side effect here, and some
// names are actions.
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_call_base.h"
#include "battle/game_logic.h"
#include "battle/self_attribute_data.h"
#include "core/const_string.h"
#include "core/game_mode.h"
#include "core/math_vyx.h"
#include "core/text.h"
#include "tables/chapters.h"
#include "tables/config.h"
#include "tables/registry.h"

namespace GoodsType = ConstString::GoodsType;
using engine::Times;
using engine::ToLong;
using Vyx::Util::MathVyx::CeilBig;

namespace {

// Takes a prefix off when something follows it.
bool TakePrefix(std::string_view& name, std::string_view prefix) {
  // On false the name is left untouched, so callers can go on to try the next prefix.
  if (name.size() <= prefix.size() || !name.starts_with(prefix)) return false;
  name.remove_prefix(prefix.size());
  return true;
}

// Values count in ten-thousandths: 2500 is a share of 0.25.
float Share(int64_t value) { return float(value) / 10000; }
// Multiplies before it divides and keeps the fraction, so callers choose the rounding: 250 of 1010
// gives 25.25.
float ShareOf(int64_t whole, int64_t value) { return float(Times(whole, value)) / 10000; }
float MapBonus() { return 1 + GameConfig::MapGood().GetHPAddPercent(); }

}  // namespace

// Sorts a change by its prefix first, then offers it to the attribute sets, and only then to the
// actions. A modifier for pets ends at the first line: it is stored for them and doesn't touch
// this entity.
void EntityData::ExcuteAttributes(std::string_view name, int64_t value) {
  if (TakePrefix(name, ConstString::BabyAttribute)) return ExcuteBabyAttributes(name, value);
  std::string_view rest = name;
  if (TakePrefix(rest, ConstString::EquipBabyAttribute)) return;  // pets read these off the equipment
  // Only the copy in rest loses its prefix. If the entity doesn't take the level-up change, the
  // full name goes on to the steps below.
  if (TakePrefix(rest, ConstString::LevelUpAttribute) && m_Entity->ExcuteLevelUpAttributes(rest, value)) return;

  // The run-wide set is asked only when the entity's own set doesn't know the name, and only for
  // gains: a negative value never reaches it.
  bool handled = attribute.Excute(name, value) || (value > 0 && GameLogic::SelfAttribute().Excute(name, value));
  if (!handled && Acts(name, value)) return;

  AnimatorBase& animation = *m_Entity->m_AniCtrl;
  int64_t pets = int64_t(mBabies.size());
  if (name == GoodsType::BodyScale) {
    // Reads the total after the change, while the animation calls below pass on just the change
    // itself.
    m_Entity->SetBodyScale(attribute.BodyScale.Value());
  } else if (name == GoodsType::AttackSpeedPercent) {
    animation.UpdateAnimationSpeed("AttackPrev", Share(value));
    animation.UpdateAnimationSpeed("AttackEnd", Share(value));
  } else if (name == GoodsType::AttackSpeed_Buff) {
    animation.UpdateWeaponSpeed(Share(value));
  } else if (name == GoodsType::BabyCountAttackPercent && pets > 0) {
    // Goes through the whole method again under the plain name, so its side effects happen too.
    // With 3 pets a value of 500 becomes 1500; the pets are counted now, and later arrivals don't
    // alter what was added.
    ExcuteAttributes(GoodsType::AttackPercent, Times(value, pets));
  } else if (name == GoodsType::BabyCountAttackSpeedPercent && pets > 0) {
    ExcuteAttributes(GoodsType::AttackSpeedPercent, Times(value, pets));
  }
}

// Looks the name up in a table of actions and runs the first match. True means the name was known,
// even where the action does nothing, and ends the caller's work; false lets it go on to the side
// effects.
bool EntityData::Acts(std::string_view name, int64_t value) {
  static const struct {
    std::string_view name;
    void (*act)(EntityData& data, int64_t value);
  } kActions[] = {
      {GoodsType::HPRecover,
       [](EntityData& data, int64_t value) {
         float base =
             float(CeilBig(0.05f * float(data.attribute.GetHPBase())));  // every heal by a number gives this too
         // The map bonus raises only the given value, not the two flat parts. With a value of 100,
         // a map bonus of 0.1, HPAdd 20 and base hit points of 1000, it is 110 + 20 + 50 = 180
         // before Recover adds its bonuses.
         data.Recover(MapBonus() * float(value) + float(data.attribute.HPAdd.Value()) + base, true);
       }},
      {GoodsType::HPRecoverPercent,
       [](EntityData& data, int64_t value) {
         // Takes its share of the full HPValue, while the base variant below uses GetHPBase and
         // gets no bonus for missing hit points.
         float share = ShareOf(data.attribute.HPValue.Value(), value);
         data.Recover(share * MapBonus() + float(data.attribute.HPAdd.Value()), true);
       }},
      {GoodsType::HPRecoverBasePercent,
       [](EntityData& data, int64_t value) {
         float share = ShareOf(data.attribute.GetHPBase(), value);
         data.Recover(share * MapBonus() + float(data.attribute.HPAdd.Value()), false);
       }},
      {GoodsType::HPRecoverFixed,
       [](EntityData& data, int64_t value) { GameLogic::Send_Recover(data.m_Entity, value); }},
      {GoodsType::HPRecoverFixedPercent,
       [](EntityData& data, int64_t value) {
         // The fixed heals go straight to Send_Recover, past the map bonus, HPAdd and the entity's
         // heal bonuses. A fraction is rounded up: 25.25 heals 26.
         GameLogic::Send_Recover(data.m_Entity, ToLong(std::ceil(ShareOf(data.attribute.GetHPBase(), value))));
       }},
      {GoodsType::BabyArgs, [](EntityData& data, int64_t value) { data.m_Entity->SetBabyArgs(value); }},
      {GoodsType::BulletSpeedPercent, [](EntityData& data, int64_t value) { data.Modify_BulletSpeed(Share(value)); }},
      {GoodsType::AllSpeedPercent, [](EntityData& data, int64_t value) { data.Modify_AllSpeed(value); }},
      {GoodsType::Gold, [](EntityData&, int64_t) {}},
      {GoodsType::MaxLevel,
       [](EntityData& data, int64_t value) { data.MaxLevel = engine::ToInt(double(data.MaxLevel) + double(value)); }},
      {GoodsType::Exp,
       [](EntityData& data, int64_t value) {
         // One amount feeds both gold and experience, each with its own bonus. The stage's score
         // rate applies to the gold alone, and only in level mode.
         float exp = float(value), gold = (1 + GameLogic::SelfAttribute().InGameExp.Value()) * exp;
         if (BattleModuleData::Get().GetMode() == GameMode::eLevel) {
           gold *= Tables().Stage_Level_stagechapter().GetScoreRate();
         }
         BattleModuleData::Get().AddGold(gold);
         data.AddExp((1 + data.attribute.ExpGet.Value()) * exp);
       }},
      {GoodsType::Invincible, [](EntityData& data, int64_t value) { data.Modify_Invincible(value > 0); }},
      {GoodsType::BodyHitParentAttackPercent,
       [](EntityData& data, int64_t value) {
         if (EntityBase* parent = data.m_Entity->Parent()) {
           int64_t attack = parent->m_EntityData->attribute.AttackValue.ValueCount();
           // Copies a share of the parent's attack as it is now; if that rises later, this value
           // stays until the modifier is executed again.
           data.attribute.BodyHit.InitValueCount(ToLong(ShareOf(attack, value)));
         }
       }},
      {GoodsType::AttackParentAttackPercent,
       [](EntityData& data, int64_t value) {
         if (EntityBase* parent = data.m_Entity->Parent()) {
           // Uses the parent's finished Value, where the body hit above takes its ValueCount.
           int64_t attack = parent->m_EntityData->attribute.AttackValue.Value();
           data.attribute.AttackValue.InitValueCount(ToLong(ShareOf(attack, value)));
         }
       }},
  };
  for (auto& action : kActions) {
    if (action.name != name) continue;
    action.act(*this, value);
    return true;
  }
  return false;
}

// `amount` comes with the entity's own bonuses; missing hit points may add to them.
void EntityData::Recover(float amount, bool forMissingHP) {
  float heal = amount * (1 + attribute.HPAddPercent.Value());
  // Multiplies on top of the first bonus rather than adding to it: 100 with 0.2 and then 0.5 gives
  // 120 and then 180.
  if (forMissingHP) heal *= 1 + GetHP2HPAddPercent();
  GameLogic::Send_Recover(m_Entity, ToLong(heal));
}

void EntityData::Modify_AllSpeed(int64_t value) {
  // The animation wants a share, the attribute the raw ten-thousandths: 1000 is passed as 0.1 here
  // and as 1000 below.
  m_Entity->m_AniCtrl->SetAllSpeed(Share(value));
  attribute.MoveSpeed.UpdateValuePercent(value);
}

// The modifier is parsed again by each pet, which multiplies percents.
void EntityData::ExcuteBabyAttributes(std::string_view name, int64_t value) {
  // Divided here so that the pet's parsing restores it: 1500 is stored as 15. The division is in
  // integers, so only whole percents survive.
  if (name.find('%') != name.npos) value /= 100;
  AddBabyAttribute(Vyx::Util::Utils::FormatString("{0} + {1}", name, value));
}

void EntityData::ExcuteBuffs(EntityBase* source, int buffid, std::string_view name, float value) {
  // The value is rounded before the resistances apply, and their result is turned into an integer
  // again.
  int64_t hit = engine::ToInt(double(GetBuffValueInternal(name, float(CeilBig(value)))));
  GameLogic::SendHit_Buff(m_Entity, source, hit, GameLogic::GetElement(name), buffid);
}
