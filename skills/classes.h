// What skills/ brings to the game.
#pragma once

#include "battle/entity_parts.h"
#include "core/ask.h"
#include "skills/change_energy_manager.h"

namespace engine {
class Classes;
}
void AddSkillClasses(engine::Classes& classes);  // components

engine::Own<battle::SuperSkill> MakeSuperSkill(int id);  // 1001 to 1010; or none

// One exists in a running game.
class SkillServices {
  struct Skills : core::Answers<battle::Skills> {
    engine::Own<battle::Skill> Make(int skill) const override;
    engine::Own<battle::Buffs> MakeBuffs() const override;
  } skills_;
  ChangeEnergyManager energy_;
};
