// Effects 2001, 3001 to 3005 and 9001 to 9004.
#include "battle/battle_module_data.h"
#include "skills/effects.h"

namespace skills {
namespace {

// An entry may have a null rule: SkillAloneBase::Install skips it, and the effect then gives only
// what its row lists.
constexpr Effect kList[] = {
    {"SkillAlone2001",
     [](SkillAloneBase& skill) {
       skill.undo.Add(skill.Owner(), [&skill] { skill.Data().Modify_MissHP(false); });
       skill.Data().Modify_MissHP(true);
     }},
    // Only up to a room. Its skill may be installed again in a later one.
    {"SkillAlone3001",
     [](SkillAloneBase& skill) {
       int last = skill.Int(0);
       auto check = [&skill, last] {
         if (BattleModuleData::Get().GetCurrentRoomID() > last) skill.Uninstall();
       };
       skill.OnGotoNextRoom(check);
       // Looks at once too, since the skill may come when the limit is already passed. With a
       // limit of 10, room 10 keeps it and room 11 ends it.
       check();
     }},
    // Faster attacks while it has few hit points.
    {"SkillAlone3002",
     [](SkillAloneBase& skill) {
       float percent = skill.Float(0);
       auto speed = std::make_shared<Switch>(Switch{skill, {"AttackSpeed%", skill.Long(1)}});
       skill.undo.Add(skill.Owner(), [speed] { speed->Set(false); });
       // A share exactly at the limit already counts as low.
       skill.On(skill.Owner().OnChangeHPAction,
                [speed, percent](int64_t, int64_t, float part, int64_t) { speed->Set(part <= percent); });
     }},
    // Less damage while it stands.
    {"SkillAlone3003",
     [](SkillAloneBase& skill) {
       constexpr int kStands = 3100013;
       auto guard = std::make_shared<Switch>(Switch{skill, {"DamageResist%", skill.Long(0)}});
       // Both the undo and the event hold a copy of this function, so guard and sign are shared
       // pointers: the two copies must see the same state.
       auto set = [guard, sign = std::make_shared<Sign>(Sign{skill, kStands})](bool moves) {
         // Move events that change nothing stop here, so the resistance is not added twice.
         if (guard->on == !moves) return;
         guard->Set(!moves);
         sign->Set(!moves);
       };
       // Ending acts as if the owner moved off, which clears resistance and sign together.
       skill.undo.Add(skill.Owner(), [set] { set(true); });
       skill.On(skill.Owner().OnMoveEvent, set);
     }},
    {"SkillAlone3004", nullptr},
    {"SkillAlone3005", nullptr},
    {"SkillAlone9001", Element<EElementType::eFire>},
    {"SkillAlone9002", Element<EElementType::eThunder>},
    {"SkillAlone9003", Element<EElementType::eIce>},
    {"SkillAlone9004", Element<EElementType::ePoison>},
};

}  // namespace
constinit const std::span<const Effect> kEffects2001 = kList;

}  // namespace skills
