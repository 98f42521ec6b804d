// Effects 1001 to 1020, and the families that later ones belong to: clouds and trails.
#include "battle/entity_call_base.h"
#include "battle/timed_effects.h"
#include "core/game_tools.h"
#include "engine/graphics/particle_system.h"
#include "skills/effects.h"
#include "skills/skill_objects.h"
#include "tables/skills.h"

using engine::Object;
using engine::Vec3;

namespace skills {

void Clouds(SkillAloneBase& skill) {
  // Shared by the handlers below, which run long after this function has returned.
  auto clouds = std::make_shared<std::vector<engine::Lease<SkillCreateBase>>>();
  auto clear = [clouds] {
    // The list is emptied before the clouds are, so a second clearing, at the next door or at the
    // end of the effect, finds nothing to do twice.
    for (auto& cloud : std::exchange(*clouds, {})) {
      if (cloud) cloud->Deinit();
    }
  };
  skill.undo.Add(clear);
  skill.OnGotoNextRoom(clear);
  skill.On(skill.Owner().OnMonsterDeadAction, [&skill, clouds](EntityBase* dead) {
    Object* object = dead ? skill.Prefab() : nullptr;
    auto* cloud = object ? object->Get<SkillCreateBase>() : nullptr;
    if (!cloud) return;
    object->SetPosition(dead->position());
    cloud->Init(skill.Owner(), skill);
    // A cloud that has ended by itself leaves an empty lease behind. These are dropped here, or
    // the list would grow with each kill.
    std::erase_if(*clouds, [](auto& one) { return !one; });
    clouds->push_back(cloud);
  });
}

// What lies there stays for its time, also when the effect has ended; the end of the room clears it away.
void Trail(SkillAloneBase& skill) {
  // What the handlers below share: the distance between two drops, how long each lies, the way
  // walked since the last one, and the objects still out.
  struct Walk {
    float distance, life, walked = 0;
    engine::Lease<Object> tail{};  // follows the owner through the air
    std::vector<engine::Lease<SkillAloneGoodCtrlBase>> drops{};
  };
  auto walk = std::make_shared<Walk>(Walk{skill.Float(0), skill.Float(1)});
  if (Object* tail = skill.Prefab(std::to_string(skill.ClassID) + "Effect")) {
    tail->SetParent(GameNode::m_PoolParent);
    // Its own despawning is off while it follows the owner, or it would vanish in the middle of
    // the effect. The undo below switches it on again.
    if (auto* despawn = tail->Get<AutoDespawn>()) despawn->SetEnabled(false);
    tail->SetActive(false);
    walk->tail = tail;
    skill.undo.Add([walk] {
      Object* last = walk->tail.get();
      if (!last) return;
      // A hidden tail has nothing left to fade and goes back at once.
      if (!last->ActiveSelf()) return GameLogic::EffectCache(last);
      auto& despawn = last->GetOrAdd<AutoDespawn>();  // its particles fade first
      despawn.SetDespawnTime(5);
      despawn.SetEnabled(true);
    });
  }
  skill.OnGotoNextRoom([&skill, walk] {
    if (Object* tail = walk->tail.get()) {
      // Moved while the owner changes rooms, then hidden and emptied, so that no particles of the
      // old room appear in the new one.
      tail->SetPosition(skill.Owner().position());
      tail->SetActive(false);
      if (auto* particles = tail->GetBelow<engine::ParticleSystem>()) particles->Clear();
    }
    for (auto& drop : std::exchange(walk->drops, {})) {
      if (drop) drop->DeInit();
    }
  });
  skill.On(skill.Owner().Event_PositionBy, [&skill, walk](Vec3 way) {
    Vec3 place = skill.Owner().position();
    if (Object* tail = walk->tail.get()) {
      tail->SetActive(true);
      tail->SetPosition(place);
    }
    walk->walked += way.Length();
    if (walk->walked < walk->distance) return;
    // The rest carries over: with a distance of 2 and steps of 0.75, the third step reaches 2.25,
    // leaves a drop and keeps 0.25. One move leaves one drop at most; after a leap of 5 the
    // remaining 3 count for the next move.
    walk->walked -= walk->distance;
    Object* object = skill.Prefab();
    auto* drop = object ? object->Get<SkillAloneGoodCtrlBase>() : nullptr;
    if (!drop) return;
    object->SetParent(GameNode::m_PoolParent);
    object->SetPosition(place);
    drop->Init(skill.Owner(), skill.m_Data->DeBuffs, walk->life);
    std::erase_if(walk->drops, [](auto& one) { return !one; });
    walk->drops.push_back(drop);
  });
}

// All shields of an owner are spent together, and each shows its own bubble as long as hits are left.
void ShieldCount(SkillAloneBase& skill) {
  int64_t count = skill.Long(0);
  // The handler and the undo each hold a copy of this function. The shared pointer makes both
  // speak of the same bubble, so the undo can take away what the handler has shown.
  auto show = [&skill, bubble = std::make_shared<engine::Lease<Object>>()](int64_t left) {
    if (left > 0 && !*bubble) {
      // Without a body no bubble is made, and the next report of a count above 0 tries again.
      Object* made = skill.Owner().m_Body ? skill.Prefab("1038") : nullptr;
      if (made) GameTools::SetParentNormal(*made, *skill.Owner().m_Body->EffectMask);
      *bubble = made;
    }
    if (left == 0) GameLogic::EffectCache(std::exchange(*bubble, nullptr).get());
  };
  skill.undo.Add(skill.Owner(), [show] { show(0); });
  // The handler is in place before the count goes up below, so a report of the new count already
  // reaches it.
  skill.On(skill.Owner().Shield_CountAction, show);
  skill.undo.Add(skill.Owner(), [&skill, count] { skill.Data().AddShieldCount(-count); });
  skill.Data().AddShieldCount(count);
}

void ShieldValue(SkillAloneBase& skill) { skill.Change("AddShieldValue", skill.Long(0)); }

void Switch::Set(bool value) {
  // Only a real change gets through, so repeated calls do not pile up: with a value of 30, on, on
  // and off add 30 once and take 30 once.
  if (std::exchange(on, value) == value) return;
  skill.Data().ExcuteAttributes(change.goodType, value ? change.value : engine::Times(change.value, -1));
}

void Sign::Set(bool on) {
  // The lease itself is the state, not a flag. If the effect could not be made, or has gone, the
  // next call with true tries again.
  if (on == bool(shown)) return;
  if (on) {
    shown = AttachEffect(skill.Owner(), effect);  // not one of the room's, which end at its door
  } else {
    GameLogic::EffectCache(shown.get());
  }
}

Object* HangOnBody(SkillAloneBase& skill) {
  // The object is asked for only if there is a body to hang it on; callers must expect null.
  Object* object = skill.Owner().m_Body ? skill.Prefab() : nullptr;
  if (object) GameTools::SetParentNormal(*object, *skill.Owner().m_Body->EffectMask);
  return object;
}

Object* CirclingObject(SkillAloneBase& skill) {
  // The skill's first entry names the object; the second and third go to the object as its
  // numbers.
  float args[] = {skill.Float(1), float(skill.Int(2))};
  Object* object = skill.IsUsable() ? skill.Prefab(skill.Text(0)) : nullptr;
  if (object) SkillAloneAttrGoodBase::Add(skill.Owner(), *object, false, args);
  return object;
}

namespace {

// An effect without a rule still needs its entry: MakeEffect gives nothing for an unlisted number,
// while a listed one gets an object that works from its row alone. Rules that change the owner
// register their undo along with the change; one without an undo, such as 1001, lasts beyond the
// effect.
constexpr Effect kList[] = {
    // The owner's pets learn a skill, for good.
    {"SkillAlone1001",
     [](SkillAloneBase& skill) {
       int id = skill.Int(0);
       // A row with 0 or less here teaches nothing.
       if (id > 0) skill.Data().AddBabyLearnSkillId(id);
     }},
    // Each dodge brings a buff.
    {"SkillAlone1002",
     [](SkillAloneBase& skill) {
       int buff = skill.Int(0);
       skill.On(skill.Owner().OnMiss, [&skill, buff] { skill.SendBuff(skill.Owner(), buff); });
     }},
    {"SkillAlone1003", Clouds},
    // Each dodge fires four ways.
    {"SkillAlone1004",
     [](SkillAloneBase& skill) {
       skill.On(skill.Owner().OnMiss, [&skill] {
         for (float heading : {0.f, 90.f, 180.f, 270.f}) skill.Shoot(3010, heading);
       });
     }},
    {"SkillAlone1005", ShieldCount},
    // More attack for missing hit points.
    {"SkillAlone1006",
     [](SkillAloneBase& skill) {
       float ratio = skill.OwnFloat(0);
       // The undo keeps its own copy of the ratio, so it takes back exactly what was added.
       skill.undo.Add(skill.Owner(), [&skill, ratio] { skill.Data().Modify_HP2Attack(-ratio); });
       skill.Data().Modify_HP2Attack(ratio);
     }},
    {"SkillAlone1007", Counts<&EntityData::Modify_FlyStone>},
    {"SkillAlone1008", Counts<&EntityData::Modify_FlyWater>},
    {"SkillAlone1009", Counts<&EntityData::Modify_BulletThroughCount>},
    // A kill, or a hit, heals so many ten-thousandths.
    {"SkillAlone1010", [](SkillAloneBase& skill) { skill.Change("KillVampire%", skill.OwnLong(0)); }},
    {"SkillAlone1011", [](SkillAloneBase& skill) { skill.Change("HitVampire%", skill.OwnLong(0)); }},
    {"SkillAlone1012", Clouds},
    {"SkillAlone1013", Trail},
    {"SkillAlone1014", Trail},
    // Walls that circle around it and stop bullets.
    {"SkillAlone1015",
     [](SkillAloneBase& skill) {
       Object* walls = skill.Prefab();
       if (!walls) return;
       // Each wall below the object is told its owner, before the whole ring starts to circle.
       for (auto* wall : walls->GetAllBelow<EntityParentBase>()) wall->SetEntityParent(&skill.Owner());
       skill.undo.Add(skill.Owner(), [&skill, walls] { skill.Owner().m_Orbits.RemoveRotateShield(walls); });
       skill.Owner().m_Orbits.AddNewRotateShield(*walls);
     }},
    {"SkillAlone1016", Circles<&Orbits::AddNewRotateAttribute, &Orbits::RemoveRotateAttribute>},
    {"SkillAlone1017", nullptr},
    {"SkillAlone1018", nullptr},
    {"SkillAlone1019", nullptr},
    {"SkillAlone1020", Weapon<8004>},
};

}  // namespace
// Set at compile time, so the map in classes.cpp can read it however early it is built. The list
// itself is visible only in this file; others reach it through this span.
constinit const std::span<const Effect> kEffects1001 = kList;

}  // namespace skills
