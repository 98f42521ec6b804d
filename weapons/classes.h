// The components of weapons that templates name, and the weapons' patterns.
#pragma once

#include "battle/entity_parts.h"
#include "core/ask.h"

namespace engine {
class Classes;
}

void AddWeaponClasses(engine::Classes& classes);

// Whoever has it running gives entities their weapons.
class Armoury : core::Answers<battle::Weapons> {
  engine::Own<battle::Weapon> Make(int weapon) const override;
};
