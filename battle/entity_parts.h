// What an entity consists of beside its numbers, with what the battle core asks of each part. Every function does
// nothing here: an entity goes on without a part that it lacks. The full classes of weapons/, skills/, ai/ and modes/
// derive from these, and the doors beside them make them.
#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "battle/attack_control.h"
#include "battle/body_mask.h"
#include "battle/entity_ctrl_base.h"
#include "battle/hits.h"
#include "battle/hp_changer.h"
#include "battle/hp_slider.h"
#include "battle/move_control.h"
#include "battle/pause_object.h"
#include "engine/callback.h"
#include "engine/math.h"
#include "engine/object.h"
#include "ui/doors.h"

namespace LocalSave {
struct EquipOne;
}
namespace TableTool {
struct Skill_skill;
}

// What a skill may be installed with.
struct SkillArgs {
  std::optional<float> ratio{};
  std::shared_ptr<LocalSave::EquipOne> pet;  // the worn piece that brings it
};

namespace battle {

// --- weapons/ ---

class Weapon : public engine::Live {
 public:
  const TableTool::Weapon_weapon* m_Data = nullptr;
  virtual void Init(EntityBase&, int /*weapon*/) {}
  virtual void UnInstall() {}
  virtual void Attack() {}
  virtual void SetTarget(EntityBase*) {}
  virtual void SetFlying(bool) {}
  virtual void SetOrder(int /*order*/) {}  // of what it shows, as its body's

  // Called by the animation as an attack goes on.
  engine::CallbackList<void()> OnAttackStartStartAction, OnAttackStartEndAction, OnAttackEndStartAction,
      OnAttackEndEndAction, OnAttackInterruptAction;
};

class Weapons {
 public:
  virtual engine::Own<Weapon> Make(int /*weapon*/) const { return engine::MakeOwn<Weapon>(); }
};

class Bullet : public PauseObject {
 public:
  engine::Ref<EntityBase> m_Entity;  // who fired it
  const TableTool::Weapon_weapon* m_Data = nullptr;
  float CritRate = 0, CritSuperRate = 0;  // as they were when it was fired
  virtual std::span<const float> GetBuffArgs() const { return {}; }
  virtual bool GetLight45() const { return false; }  // is itself such a lightning
};

// --- ai/ ---

// What an entity does by itself.
class Mind : public engine::Live {
 public:
  virtual void Init(EntityBase&) {}  // and begins
  virtual void DeInit() {}
  virtual void RemoveMove() {}                                              // ends the step that moves it
  virtual void DeadBefore() {}                                              // it is about to die
  virtual void RemoveCall(int /*id*/, engine::Vec3 /*place*/) {}            // one that it has summoned is gone
  virtual void CallOne(engine::Vec3 /*place*/, bool /*showcalleffect*/) {}  // a bullet has carried it there
};
class Behaviours {
 public:
  virtual engine::Own<Mind> Make(int /*id*/) const { return {}; }  // none: it only stands there
};

// --- skills/ ---

class Skill : public engine::Live {
 public:
  virtual void Install(EntityBase&, const TableTool::Skill_skill&, const SkillArgs&) {}
  virtual void Uninstall() {}
};

class Skills {
 public:
  virtual engine::Own<Skill> Make(int /*skill*/) const { return engine::MakeOwn<Skill>(); }
  virtual engine::Own<Buffs> MakeBuffs() const { return engine::MakeOwn<Buffs>(); }  // of one entity
};

// The hero's strongest, which it uses at a double tap.
class SuperSkill : public ui::ShownSuperSkill {
 public:
  virtual void Init(EntityBase& hero) = 0;
  virtual void DeInit() {}
  virtual void UseSkill() = 0;  // if it is ready
};

// --- modes/: what the hero picks up ---

class Food : public PauseObject {
 public:
  int FoodID = 0;
  std::shared_ptr<LocalSave::EquipOne> equip;  // the hero takes it along,
  virtual void GetGoods(EntityBase&) {}        // else it has this at once
};

}  // namespace battle
