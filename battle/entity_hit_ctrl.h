// The colliders of an entity: its own (a box, a sphere or a capsule), and one each that walls, stones and water push.
#pragma once

#include <string_view>

#include "engine/collider.h"

class EntityBase;

class EntityHitCtrl : public engine::Live {
 public:
  static constexpr std::string_view Entity2MapOutWall = "Entity2MapOutWall", Entity2Stone = "Entity2Stone",
                                    Entity2Water = "Entity2Water";

  void Init(EntityBase& entity);
  void RemoveColliders();  // those for obstacles

  void SetCollider(bool enable);  // all of them
  bool GetColliderEnable() const { return enable_; }
  void SetFlyOne(std::string_view name, bool fly);  // passes over that kind of obstacle
  void SetTrigger(bool value);                      // touched without pushing, while asked for more often than not
  bool GetTrigger() const;
  bool GetColliderTrigger() const { return capsule_ && capsule_->Trigger(); }

  // Both multiply on what came before; the second scales the colliders for obstacles too, by this factor alone.
  void SetBodyScale(float scale);
  void SetCollidersScale(float scale);
  float GetColliderHeight() const { return capsule_ ? capsule_->Height() : 0; }
  float GetCollidersSize() const { return capsule_ ? capsule_->Radius() : 0; }

 private:
  template <class F>
  void EachOwn(F&& call) const;
  engine::Collider* Copy(engine::Object& object) const;

  engine::Ref<engine::BoxCollider> box_;
  engine::Ref<engine::SphereCollider> sphere_;
  engine::Ref<engine::CapsuleCollider> capsule_;
  engine::Vec3 boxSize_;  // as the template has them
  float sphereRadius_ = 0, capsuleRadius_ = 0;
  float scale_ = 1;
  bool enable_ = true;
  int triggerCount_ = 0;
  engine::Ref<engine::Object> obstacles_[3];  // each with a copy of the own collider, flat on the ground
};
