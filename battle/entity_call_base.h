// Entities that belong to another one: summoned monsters, parts of bosses, pets.
#pragma once

#include "battle/entity_base.h"

class EntityCallBase : public EntityBase {
 public:
  void SetParent(EntityBase* parent) { m_Parent = parent; }
  EntityBase* Parent() const override { return m_Parent.get(); }

 private:
  engine::Ref<EntityBase> m_Parent;
};

// A pet of the hero. It takes over what its owner has for all pets.
class EntityBabyBase : public EntityCallBase {
 public:
  void UpdateAttributes();
  void UpdateSkillIds();
  bool SetHitted(const HittedData&) override { return false; }  // nothing moves a pet

 private:
  void RemoveAlreadyAddAttributes();
};
