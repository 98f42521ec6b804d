// Effects 1061 to 1084.
#include "battle/entity_call_base.h"
#include "battle/entity_manager.h"
#include "core/chance.h"
#include "core/debugger.h"
#include "core/heading.h"
#include "core/text.h"
#include "core/weight_random.h"
#include "skills/effects.h"
#include "tables/characters.h"
#include "tables/skills.h"
#include "weapons/bullets/steered_bullets.h"

using engine::Vec3;
using TableTool::Goods_goods;
using Vyx::Util::MathVyx::CeilToInt;
using Vyx::Util::Utils::FormatString;
using Vyx::Util::Utils::getAngle;
using Vyx::Util::Utils::GetDirection;

namespace skills {
namespace {

// To all that are there now: a buff may change the list.
void BuffAll(SkillAloneBase& skill, EntityManager::List list, int buff) {
  // The list is a parameter by value, so the loop walks its own copy whatever a buff does to the
  // entities. Empty entries are skipped.
  for (auto& one : list) {
    if (one) skill.SendBuff(*one, buff);
  }
}
EntityManager::List Around(const EntityBase& entity, float range) {
  return GameLogic::Release()->Entity().GetRoundEntities(entity, range, false);
}

// Makes the bullet deal this share of the owner's attack.
BulletBase* SetAttack(SkillAloneBase& skill, BulletBase* bullet, float hitratio) {
  // Rounds up: a ratio of 0.25 with a base attack of 90 gives 22.5, so 23. The number is fixed
  // when the bullet is made. A null bullet is passed through, which lets callers wrap the creating
  // call and test the result.
  if (bullet) bullet->mBulletTransmit.SetAttack(CeilToInt(hitratio * float(skill.Data().GetAttackBase())));
  return bullet;
}

// "101,rest" names the mastery 101. There is one so far, which only says that it is there.
void WeaponMastery(SkillAloneBase& skill) {
  for (size_t i = 0; i < skill.SkillArguments().size(); ++i) {
    const std::string& text = skill.SkillArguments()[i];
    // Needs at least five characters, so "101,x" is read while "101" and "101," count as invalid.
    // Only the first three are parsed; the fourth is not checked.
    auto number = text.size() > 4 ? engine::ParseNumber<int>(std::string_view(text).substr(0, 3)) : std::nullopt;
    if (!number) {
      // A bad argument is reported with its index and the loop goes on to the next one.
      ReportedOnce(skill.ClassName, "SkillID:{0} args[{1}]:{2} is invalid.", skill.m_SkillData->SkillID, i, text);
    } else if (*number == 101) {
      Debugger::Log("武器精通");
    }
  }
}

// Entries that ask HasArguments do so first and return before anything is registered, so a skill
// with the wrong arguments leaves nothing to undo.
constexpr Effect kList[] = {
    {"SkillAlone1061", Counts<&EntityData::Modify_OnlyDemon>},
    {"SkillAlone1062", Counts<&EntityData::Modify_BabyResistBullet>},
    {"SkillAlone1063", Counts<&EntityData::Modify_FrontShield>},
    // A kill harms all around the dead one.
    {"SkillAlone1064",
     [](SkillAloneBase& skill) {
       if (!skill.HasArguments(2)) return;
       float range = skill.Float(0);
       int debuff = skill.Int(1);
       // The circle is drawn around the dead enemy, not around the owner.
       skill.On(skill.Owner().OnMonsterDeadAction, [&skill, range, debuff](EntityBase* dead) {
         if (dead) BuffAll(skill, Around(*dead, range), debuff);
       });
     }},
    // The nearest enemy is harmed again and again.
    {"SkillAlone1065",
     [](SkillAloneBase& skill) {
       if (!skill.HasArguments(3)) return;
       float delay = skill.Float(0), range = skill.Float(1);
       int debuff = skill.Int(2);
       // The nearest enemy is looked up anew each time, so the target may change between two
       // calls. The debuff is sent even when the effect object could not be had.
       skill.Every(delay, [&skill, range, debuff] {
         EntityBase* target = skill.Nearest(range);
         if (!target) return;
         engine::Object* effect = GameLogic::Release()->MapEffect().Get("Game/SkillPrefab/SkillAlone1065_Effect");
         if (effect) effect->SetPosition(target->position());
         skill.SendBuff(*target, debuff);
       });
     }},
    // Whoever hits it is harmed.
    {"SkillAlone1066",
     [](SkillAloneBase& skill) {
       if (!skill.HasArguments(1)) return;
       int debuff = skill.Int(0);
       skill.On(skill.Owner().OnHitted, [debuff](EntityBase* source, int64_t) {
         if (source && !source->GetIsDead()) GameLogic::SendBuff(source, nullptr, debuff);
       });
     }},
    // Who is near it carries a buff.
    {"SkillAlone1067",
     [](SkillAloneBase& skill) {
       if (!skill.HasArguments(2)) return;
       float range = skill.Float(0);
       int debuff = skill.Int(1);
       // Searches every frame: whoever steps into range gets the buff in the next frame, and it is
       // sent again for as long as they stay.
       skill.EachFrame([&skill, range, debuff](float) { BuffAll(skill, Around(skill.Owner(), range), debuff); });
     }},
    {"SkillAlone1068", nullptr},
    {"SkillAlone1069", WeaponMastery},
    // Attacks may bring a meteor down, for good.
    {"SkillAlone1070",
     [](SkillAloneBase& skill) {
       int bullet = skill.Int(0), weight = skill.Int(1);
       float hitratio = skill.Float(2);
       // No undo is registered, which is why this outlasts the effect. Mind the order: the skill's
       // arguments are bullet, weight, ratio, but here the ratio comes before the weight.
       if (skill.IsUsable()) skill.Data().AddAttackMeteorite({bullet, hitratio, weight});
     }},
    // A bullet from beside it, anywhere, again and again.
    {"SkillAlone1071",
     [](SkillAloneBase& skill) {
       float delay = skill.Float(0), hitratio = skill.Float(1);
       skill.Every(delay, [&skill, hitratio] {
         Vec3 beside = GetDirection(GameLogic::Random(0.f, 360.f)) + Vec3{0, 1, 0};
         float heading = GameLogic::Random(0.f, 360.f);
         // The factor scales the height as well, so the added 1 becomes 2 above the owner's
         // position. The heading is drawn separately from the place, so the bullet may fly away
         // from the owner or across it.
         Vec3 place = skill.Owner().position() + beside * 2;
         SetAttack(skill, GameLogic::CreateBullet(&skill.Owner(), 3012, place, heading), hitratio);
       });
     }},
    // What its bullets hit lets lightning jump on.
    {"SkillAlone1072",
     [](SkillAloneBase& skill) {
       float hitratio = skill.Float(0);
       Counts<&EntityData::Modify_Light45>(skill);
       skill.On(skill.Owner().OnLight45, [&skill, hitratio](EntityBase* target) {
         // Lightning starts from the EffectMask node of the enemy that was hit. Without a body or
         // that node there is none.
         engine::Object* node = target && target->m_Body ? target->m_Body->EffectMask.get() : nullptr;
         if (!node) return;
         BulletBase* bullet = GameLogic::CreateBullet(&skill.Owner(), 3013, node->Position(), 0);
         // SetAttack hands back the bullet, so this also tests that there is one. The bullet
         // starts in the target's own body and must not strike it, or it would not get to others.
         if (SetAttack(skill, bullet, hitratio)) bullet->AddCantHit(*target);
       });
     }},
    {"SkillAlone1073", Circles<&Orbits::AddNewRotateSword, &Orbits::RemoveRotateSword>},
    // With each attack two more bullets, which leave nearly backwards and curve to the target.
    {"SkillAlone1074",
     [](SkillAloneBase& skill) {
       skill.On(skill.Owner().Event_OnAttack, [&skill] {
         EntityBase& owner = skill.Owner();
         // Drawn once for both bullets, which keeps them mirrored: with 170 and a facing of 30
         // they leave at 200 and -140.
         float aside = float(GameLogic::Random(160, 180));
         for (float offset : {aside, -aside}) {
           EntityBase* target = owner.GetHatredTarget();
           engine::Object* muzzle = owner.m_Body ? owner.m_Body->LeftBullet.get() : nullptr;
           if (!target || !muzzle) return;
           Vec3 end = target->position();
           BulletBase* bullet = GameLogic::CreateBullet(&owner, 3006, muzzle->Position(), owner.eulerAngles.y + offset);
           // The cast gives null both for a missing bullet and for one of another type, so no
           // further test is needed. The signed offset tells the bullet on which side it left.
           if (auto* curving = dynamic_cast<Bullet3006*>(bullet)) curving->SetEndPos(end, offset);
         }
       });
     }},
    {"SkillAlone1075", Trail},
    // An aimed shot from a step before it, again and again.
    {"SkillAlone1076",
     [](SkillAloneBase& skill) {
       Debugger::Log("1076 create");
       int bullet = skill.Int(0);
       float delay = skill.Float(1), hitratio = skill.Float(2);
       skill.Every(delay, [&skill, bullet, hitratio] {
         EntityBase& owner = skill.Owner();
         EntityBase* target = GameLogic::Release()->Entity().FindCanAttackRandom(owner);
         if (!target) return;
         Vec3 way = target->position() - owner.position();
         float heading = getAngle(way) + GameLogic::Random(-10.f, 10.f);
         // Goes back from the target along the heading, by the distance less 1. At distance 10
         // with no stray that is 9 back, one step before the owner. A stray of 10 degrees shifts
         // the starting point to about 1.9 from the owner, yet the path still leads through the
         // target.
         Vec3 place = target->position() + GetDirection(heading + 180) * (way.Length() - 1);
         SetAttack(skill, GameLogic::CreateBullet(&owner, bullet, {place.x, 1, place.z}, heading), hitratio);
       });
     }},
    {"SkillAlone1077", Trail},
    // Attacks may let something fall somewhere.
    {"SkillAlone1078",
     [](SkillAloneBase& skill) {
       int bullet = skill.Int(0), weight = skill.Int(1);
       float hitratio = skill.Float(2);
       skill.On(skill.Owner().Event_OnAttack, [&skill, bullet, weight, hitratio] {
         // The weight is a percentage: with 30, about three attacks in ten get past this line.
         if (GameLogic::Random(0.f, 100.f) > float(weight)) return;
         Vec3 end = With(GameLogic::RandomItem(skill.Owner(), 100), engine::Axis::Y, 0);
         // Start and end differ only in height, so it falls straight down from 21 onto the ground
         // point.
         SetAttack(skill, GameLogic::CreateSlopeBullet(&skill.Owner(), bullet, end + Vec3{0, 21, 0}, end), hitratio);
       });
     }},
    // All enemies carry a buff.
    {"SkillAlone1079",
     [](SkillAloneBase& skill) {
       int debuff = skill.Int(0);
       // Asks for the list again every second, so enemies that appear later get the buff at the
       // next turn.
       skill.Every(1, [&skill, debuff] { BuffAll(skill, GameLogic::Release()->Entity().GetEntities(), debuff); });
     }},
    {"SkillAlone1080", Trail},
    // An attribute while it has few hit points. One that is on as the effect ends stays.
    {"SkillAlone1081",
     [](SkillAloneBase& skill) {
       if (!skill.HasArguments(2, 2)) return;
       // The argument is in percent but the event reports a fraction: 30 becomes 0.3. The
       // comparison is strict, so exactly 0.3 does not count as few.
       float percent = skill.Float(0) / 100;
       constexpr int kFury = 3400007;
       Switch strength{skill, skill.Modifier(1)};
       // Shared, because the undo has to switch off the same sign that the handler switches on.
       // The attribute's switch lives in the handler alone.
       auto sign = std::make_shared<Sign>(Sign{skill, kFury});
       skill.undo.Add(skill.Owner(), [sign] { sign->Set(false); });
       skill.On(skill.Owner().OnChangeHPAction,
                [strength, sign, percent](int64_t, int64_t, float part, int64_t) mutable {
                  strength.Set(part < percent), sign->Set(part < percent);
                });
     }},
    // A buff for itself, again and again.
    {"SkillAlone1082",
     [](SkillAloneBase& skill) {
       if (!skill.HasArguments(2, 2)) return;
       float time = skill.Float(0);
       int buff = skill.Int(1);
       skill.Every(time, [&skill, buff] { GameLogic::SendBuff(&skill.Owner(), nullptr, buff); });
     }},
    // A pet's attacks may heal its owner.
    {"SkillAlone1083",
     [](SkillAloneBase& skill) {
       if (!skill.HasArguments(2, 2)) return;
       float chance = skill.Float(0), percent = skill.Float(1);
       EntityBase& pet = skill.Owner();
       // The effect works on the owner's parent, so an owner that is no pet, or has no parent, is
       // refused before anything is registered.
       if (pet.Type() != EntityType::Baby || !pet.Parent()) {
         return skill.Unusable(FormatString("entity : {0} is not a baby.", pet.m_Data->CharID));
       }
       skill.On(pet.Event_OnAttack, [&skill, chance, percent] {
         EntityBase* parent = skill.Owner().Parent();
         // The parent is fetched at each attack, as it may have died or gone since. A chance of 25
         // heals at about every fourth attack, and 0 never does, because the roll is at least 0.
         if (!parent || parent->GetIsDead() || GameLogic::Random(0.f, 100.f) >= chance) return;
         parent->m_EntityData->ExcuteAttributes(FormatString("{0} + {1}", "HPRecoverFixed%", percent));
       });
     }},
    // An attribute for a while in each new room.
    {"SkillAlone1084",
     [](SkillAloneBase& skill) {
       if (!skill.HasArguments(2, 2)) return;
       float time = skill.Float(0);
       // The undo, the room handler and the timer all hold this one switch, so it lives until the
       // last of them is gone.
       auto strength = std::make_shared<Switch>(Switch{skill, skill.Modifier(1)});
       // Takes the attribute off if the effect ends while the timer is still running.
       skill.undo.Add(skill.Owner(), [strength] { strength->Set(false); });
       skill.OnGotoNextRoom([&skill, strength, time] {
         strength->Set(true);
         engine::Sequence::Make(&skill).Wait(time).Call([strength] { strength->Set(false); });
       });
     }},
};

}  // namespace
constinit const std::span<const Effect> kEffects1061 = kList;

}  // namespace skills
