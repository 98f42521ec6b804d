/*
 * Registers the weapon components and shot patterns, and makes weapons by number: 1007 loads the
 * pattern "Weapon1007", and a number without a pattern gets a plain WeaponBase.
 */
#include "weapons/classes.h"

#include "battle/entity_base.h"
#include "engine/class_info.h"
#include "engine/resources.h"
#include "weapons/pattern_weapon.h"
#include "weapons/red_lines.h"
#include "weapons/shot_pattern.h"

void AddWeaponClasses(engine::Classes& classes) {
  classes.Add<BulletRedLineCtrl>();
  AddShotPatterns(engine::Resources::Get());
}

engine::Own<battle::Weapon> Armoury::Make(int weapon) const {
  auto pattern = engine::Resources::Get().Load<ShotPattern>("Weapon" + std::to_string(weapon));
  if (!pattern) return engine::MakeOwn<WeaponBase>();
  return engine::MakeOwn<PatternWeapon>(std::move(pattern));
}
