// Entities that act by themselves, and most of them for another one: monsters, summoned ones, companions, pets.
#pragma once

#include <optional>

#include "battle/entity_base.h"
#include "core/undo.h"

namespace TableTool {
struct Character_Baby;
}
class EntityManager;

class EntityCallBase : public EntityBase {
 public:
  void SetParent(EntityBase* parent) { m_Parent = parent; }
  EntityBase* Parent() const override { return m_Parent.get(); }
  battle::Mind* GetAI() const { return m_AIBase.get(); }

  void OnCreateModel() override;
  void StartInit() override;
  void UpdateProcess(float delta) override;
  void UpdateFixed() override;
  void RemoveMove() override;
  void OnDeadBefore() override;
  void OnDeInitLogic() override;

 protected:
  // What the families differ in as they begin.
  struct Family {
    void (EntityManager::*list)(EntityBase&);  // where the battle finds them
    std::optional<float> facing{};             // none: they turn to the front by themselves
    bool touchable = false, bar = false;
  };
  void Begin(const Family& family);  // from OnInit: makes the controls

 private:
  engine::Ref<EntityBase> m_Parent;
  engine::Own<battle::Mind> m_AIBase;
};

// One that goes with its parent from room to room.
class EntityCompanion : public EntityCallBase {
 public:
  void OnInit() override;
  void OnDeInitLogic() override;
  virtual void OnGotoNextRoom() = 0;

 private:
  core::Undo following_;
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
  void TouchedBy(EntityBase& entity);            // strikes it if it is an enemy, and is used up

  void OnInit() override;
  void StartInit() override;
  void UpdateProcess(float delta) override;
  void OnDeInitLogic() override;
  void OnGotoNextRoom() override;

 private:
  float endTime_ = 0;  // game time; 0: none
  bool leavesWithRoom_ = false;
};

// On a child of a helper that strikes whatever enters the trigger beside it: the helper's own collider stays off.
class EntityTouch : public engine::Component {
 public:
  void TriggerBegin(const engine::Contact& contact) override;
};

// Stands where it was placed, acts by its behaviour alone and cannot be touched.
class EntityTowerBase : public EntityCallBase {
 public:
  void OnInit() override;
  void UpdateProcess(float delta) override { EntityBase::UpdateProcess(delta); }
  void UpdateFixed() override {}
  int64_t GetBossHP() const override { return m_EntityData->MaxHP; }
};

// On loose objects of an entity, as its shield: says whose they are.
class EntityParentBase : public engine::Component {
 public:
  void SetEntityParent(EntityBase* entity) { m_Entity = entity; }
  EntityBase* GetEntityParent() const { return m_Entity.get(); }

 private:
  engine::Ref<EntityBase> m_Entity;
};
