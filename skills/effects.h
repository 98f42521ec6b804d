// The visible lists of effects, one a file, and the families that several of them belong to. How a rule is written:
// skill_base.h.
#pragma once

#include <span>

#include "battle/release_manager.h"
#include "skills/common.h"
#include "skills/skill_base.h"
#include "weapons/bullets/bullet_manager.h"

namespace skills {

struct Effect {
  std::string_view name;
  SkillAloneBase::Rule rule;  // none: the row says all
};
extern const std::span<const Effect> kEffects1001, kEffects1021, kEffects1041, kEffects1061, kEffects2001;

engine::Own<SkillAloneBase> MakeEffect(int id);  // or none
std::vector<int> EffectIds();                    // of all that exist, in order

// --- families ---

// Counted by the owner's numbers as long as it lasts.
template <void (EntityData::*Modify)(int)>
void Counts(SkillAloneBase& skill) {
  skill.undo.Add(skill.Owner(), [&skill] { (skill.Data().*Modify)(-1); });
  (skill.Data().*Modify)(1);
}
template <EElementType element>
void Element(SkillAloneBase& skill) {  // of the owner's bullets
  skill.undo.Add(skill.Owner(), [&skill] { skill.Data().RemoveElement(element); });
  skill.Data().AddElement(element);
}
template <int weapon>
void Weapon(SkillAloneBase& skill) {  // takes the place of the last one, and stays
  skill.Owner().ChangeWeapon(weapon);
}

// An attribute that comes and goes with something else.
struct Switch {
  SkillAloneBase& skill;
  TableTool::Goods_goods::GoodData change;
  bool on = false;
  void Set(bool value);
};

// What the owner shows as long as something holds: an effect by its number.
struct Sign {
  SkillAloneBase& skill;
  int effect;
  engine::Lease<engine::Object> shown{};
  void Set(bool on);
};

// The skill's own object, on the owner's body.
engine::Object* HangOnBody(SkillAloneBase& skill);

// An object in one of the rings around the owner. The skill says which, what share of the attack it deals, and its
// buff.
engine::Object* CirclingObject(SkillAloneBase& skill);
template <void (Orbits::*Add)(engine::Object&), void (Orbits::*Remove)(engine::Object*)>
void Circles(SkillAloneBase& skill) {
  engine::Object* object = CirclingObject(skill);
  if (!object) return;
  skill.undo.Add(skill.Owner(), [&skill, object] { (skill.Owner().m_Orbits.*Remove)(object); });
  (skill.Owner().m_Orbits.*Add)(*object);
}

void Clouds(SkillAloneBase& skill);       // where the owner kills, an object comes up that works by itself for a time
void Trail(SkillAloneBase& skill);        // what the owner leaves on the floor as it walks: fire, ice …
void ShieldCount(SkillAloneBase& skill);  // stops so many hits
void ShieldValue(SkillAloneBase& skill);  // stops so much damage

}  // namespace skills
