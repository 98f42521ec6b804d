// Small components on the effects and areas that single monsters use.
#pragma once

#include <string>
#include <vector>

#include "engine/callback.h"
#include "engine/object.h"

namespace engine {
class MeshRenderer;
}
class EntityBase;

// Particles that rise from the body of a strengthened monster.
class StrenghEffectCtrl : public engine::Component {
 public:
  static engine::Object* Show(EntityBase& entity);  // the effect, on its body, which looks so too
  void InitMesh(EntityBase& entity);
};

// An area of an attack that moves with its monster: tells who runs into it.
class EntityMove1007Ctrl : public engine::Component {
 public:
  engine::Callback<void(const engine::Contact&)> CollisionEnterAction;
  void CollisionBegin(const engine::Contact& contact) override { CollisionEnterAction(contact); }
};

// Where a boss lands.
class BossJumpHit5005 : public engine::Component {
 public:
  engine::Ref<EntityBase> m_Entity;
  std::vector<float> args;  // the share of its attack that it deals

  void TriggerEnter(EntityBase& entity);
  void TriggerBegin(const engine::Contact& contact) override;
};

// The base below a monster, which takes on its colours.
class Entity3097BaseCtrl : public engine::Component {
 public:
  engine::Ref<engine::MeshRenderer> mesh;

  void SetTexture(const std::string& name);  // stays what it is when there is none
  void Fields(engine::Fields& f);
};
