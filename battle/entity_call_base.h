// Entities that act by themselves, and most of them for another one: monsters, summoned ones, companions, pets.
#pragma once

#include "battle/entity_base.h"

namespace TableTool {
struct Character_Baby;
}

class EntityCallBase : public EntityBase {
 public:
  void SetParent(EntityBase* parent) { m_Parent = parent; }
  EntityBase* Parent() const override { return m_Parent.get(); }
  AIBase* GetAI() const { return m_AIBase.get(); }

  void OnCreateModel() override;
  void RemoveMove() override;
  void OnDeadBefore() override;
  void OnDeInitLogic() override;

 private:
  engine::Ref<EntityBase> m_Parent;
  engine::Own<AIBase> m_AIBase;
};

// One that goes with its parent from room to room.
class EntityCompanion : public EntityCallBase {
 public:
  void OnInit() override;
  void UpdateProcess(float delta) override;
  void UpdateFixed() override;
  void OnDeInitLogic() override;
  virtual void OnGotoNextRoom() = 0;
};

// A pet of the hero. It takes over what its owner has for all pets. Its parent is set before Init.
class EntityBabyBase : public EntityCompanion {
 public:
  const TableTool::Character_Baby* m_BabyData = nullptr;

  void UpdateAttributes();
  void UpdateSkillIds();
  void OnInit() override;
  void OnGotoNextRoom() override;
  bool SetHitted(const HittedData&) override { return false; }  // nothing moves a pet

 private:
  void RemoveAlreadyAddAttributes();
};

// A small helper that skills raise: it cannot be hurt and goes when its time is over or the room is left.
class EntityPartBodyBase : public EntityCompanion {
 public:
  void SetAliveTime(float seconds) { endTime_ = Vyx::Util::Updater::AliveTime() + seconds; }
  engine::Callback<void(int id)> OnRemoveEvent;  // once, as it goes

  void OnInit() override;
  void StartInit() override;
  void UpdateProcess(float delta) override;
  void OnDeInitLogic() override;
  void OnGotoNextRoom() override;

 private:
  float endTime_ = 0;  // game time; 0: none
  bool leavesWithRoom_ = false;
};

// On loose objects of an entity, as its shield: says whose they are.
class EntityParentBase : public engine::Component {
 public:
  void SetEntityParent(EntityBase* entity) { m_Entity = entity; }
  EntityBase* GetEntityParent() const { return m_Entity.get(); }
  bool IsSelf(const EntityBase* entity) const { return m_Entity && m_Entity == entity; }

 private:
  engine::Ref<EntityBase> m_Entity;
};
