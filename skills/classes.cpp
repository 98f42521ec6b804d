/*
 * Makes what the game asks of the skills: a skill, an entity's buffs, or one effect by its number.
 * The effects come from five lists, joined into one map at the first request.
 */
#include "skills/classes.h"

#include "skills/buff_ctrl.h"
#include "skills/effects.h"
#include "skills/skill_objects.h"

void AddSkillClasses(engine::Classes& classes) { AddSkillObjects(classes); }

// The number is not used here; all skills share one class.
engine::Own<battle::Skill> SkillServices::Skills::Make(int) const { return engine::MakeOwn<SkillBase>(); }
engine::Own<battle::Buffs> SkillServices::Skills::MakeBuffs() const { return engine::MakeOwn<BuffCtrl>(); }

namespace skills {
namespace {

const std::map<int, const Effect*>& Effects() {
  static const auto effects = [] {
    std::map<int, const Effect*> all;
    for (auto list : {kEffects1001, kEffects1021, kEffects1041, kEffects1061, kEffects2001}) {
      // The number follows the ten letters of "SkillAlone", so "SkillAlone1004" is filed under
      // 1004. If a number occurs twice, the later entry wins.
      for (const Effect& effect : list) all[engine::ParseNumber(effect.name.substr(10), 0)] = &effect;
    }
    return all;
  }();
  return effects;
}

}  // namespace

engine::Own<SkillAloneBase> MakeEffect(int id) {
  auto found = Effects().find(id);
  if (found == Effects().end()) return {};
  return engine::MakeOwn<SkillAloneBase>(found->second->name, found->second->rule);
}
std::vector<int> EffectIds() {
  std::vector<int> ids;
  for (auto& [id, effect] : Effects()) ids.push_back(id);
  return ids;
}

}  // namespace skills
