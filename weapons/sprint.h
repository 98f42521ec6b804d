// The owner darts forward as its attack winds up. It ends where the wind-up ends, and at walls.
#pragma once

#include "core/undo.h"
#include "engine/live.h"
#include "engine/math.h"
#include "weapons/shot_pattern.h"

class EntityBase;

class Sprint : public engine::Live {
 public:
  void Init(EntityBase& owner, const shot::Dash& dash) { m_Entity = &owner, dash_ = &dash; }
  void Start();  // the wind-up begins
  void Stop();

 private:
  void OnUpdate(float delta);
  void SideShots(float way);

  engine::Ref<EntityBase> m_Entity;
  const shot::Dash* dash_ = nullptr;
  engine::Vec3 way_;
  float startTime_ = 0, done_ = 0;  // done: the part of the way, 0 to 1
  float sinceShot_ = 0;             // cells
  core::Undo running_;
};
