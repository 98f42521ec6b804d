// What skills put into the room. The components stand on the objects "Game/SkillPrefab/SkillAlone…"; what they do there
// is in skill_objects.cpp.
//
//   SkillAloneAttrGoodBase   strikes or marks whoever runs into it: swords that circle, flames left by the dead
//   SkillAloneGoodCtrlBase   lies on the floor for a time and keeps its buffs on all that stand in it: trails
//   SkillCreateBase          works by itself for a time: clouds
#pragma once

#include <vector>

#include "battle/pause_object.h"
#include "core/undo.h"
#include "engine/physics.h"

class EntityBase;
class SkillAloneBase;

// Entities of the other side that touch its triggers.
class SkillAloneAttrGoodBase : public engine::Component {
 public:
  engine::Ref<EntityBase> m_Entity;  // whose it is
  std::vector<float> args;

  // Begins its work for that entity. One that stays goes along into the next rooms; the others return to their pool
  // when the hero leaves. Added again, an object keeps owner and arguments as long as that owner exists: then false.
  static bool Add(EntityBase& entity, engine::Object& o, bool bGotoRoomDeInit, std::span<const float> args);

  void TriggerBegin(const engine::Contact& contact) override;

 protected:
  virtual void TriggerEnter(EntityBase& entity) { Attack(entity, 1); }
  void Attack(EntityBase& entity, float hitratio);
  void AttackByArg(EntityBase& entity) { Attack(entity, Arg(0, 1)); }
  float Arg(size_t i, float otherwise = 0) const { return i < args.size() ? args[i] : otherwise; }
};

class SkillAloneGoodCtrlBase : public PauseObject {
 public:
  void Init(EntityBase& entity, const std::vector<int>& debuffs, float seconds);
  void DeInit();  // back to its pool
  void TriggerBegin(const engine::Contact& contact) override;
  void TriggerEnd(const engine::Contact& contact) override;

 protected:
  void UpdateProcess() override;
  virtual bool CanHitEntity(const EntityBase&) const { return true; }

 private:
  engine::Ref<EntityBase> m_Entity;
  const std::vector<int>* debuffs_ = nullptr;  // of a row
  float endTime_ = 0;
  std::vector<engine::Ref<EntityBase>> mList;  // who stands in it, once for each collider
};

class SkillCreateBase : public engine::Component {
 public:
  void Init(EntityBase& entity, SkillAloneBase& skill);  // reads the skill's arguments
  void Deinit();                                         // its time is over, or the room is left

 protected:
  virtual float OnInit(SkillAloneBase& skill) = 0;  // answers how long it stays
  engine::Ref<EntityBase> m_Entity;
  core::Undo undo_;
};

void AddSkillObjects(engine::Classes& classes);
