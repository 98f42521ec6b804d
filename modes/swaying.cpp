/*
 * Bends a room's decorations like a damped spring. Each frame Wind adds up the bodies moving
 * nearby, FrameStep drives one shared angle towards the result, and each child gets that angle
 * plus an idle swing of its own. Created has to store the rest rotations first: turns start from
 * those, so they do not pile up.
 */
#include "modes/swaying.h"

#include <algorithm>
#include <cmath>

#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/clock.h"

using engine::Vec3;

void Swaying::Created() {
  for (auto& child : GetObject().Children()) rest_.push_back(child->LocalRotation());
}

float Swaying::Wind() const {
  if (!GameLogic::Release()) return 0;
  const Vec3 here = GetObject().Position();
  float wind = 0;
  // Air is drawn along behind a body, and pushed aside in front of it.
  auto add = [&](const EntityBase* one) {
    constexpr float kWalks = 0.5f, kDrawn = 0.6f;
    if (!one || one->GetIsDead() || !one->m_MoveCtrl) return;
    Vec3 way = one->m_MoveCtrl->MoveDirection();
    float x = here.x - one->position().x, z = here.z - one->position().z;
    float away = std::sqrt(x * x + z * z), speed = std::sqrt(way.x * way.x + way.z * way.z);
    if (away >= reach || speed < kWalks) return;
    // At 0.4 of a reach of 1.6 the weight is 0.75. Somebody running right gives 0.75 * (0.6 + 0.4)
    // = 0.75 to what is on their right, and 0.75 * (0.6 - 0.4) = 0.15 to what is on their left.
    wind += (1 - away / reach) * (kDrawn * way.x / speed + (1 - kDrawn) * (x < 0 ? -1 : 1));
  };
  add(GameLogic::Self());
  for (auto& one : GameLogic::Release()->Entity().GetEntities()) add(one.get());
  return std::clamp(wind, -1.f, 1.f);
}

void Swaying::FrameStep() {
  constexpr float kTurn = 6.2831853f;
  const float delta = engine::Clock::Get().Delta();
  if (delta <= 0) return;
  // The speed changes before the angle uses it; the other order would make the spring less stable.
  speed_ += ((Wind() * push - angle_) * stiffness - speed_ * drag) * delta;
  angle_ += speed_ * delta;
  time_ += delta;
  auto& children = GetObject().Children();
  for (size_t i = 0; i < std::min(children.size(), rest_.size()); ++i) {
    float own = idle * std::sin(kTurn * (time_ / period + 0.3f * float(i)));  // no two keep the same time
    children[i]->SetLocalRotation(rest_[i] * engine::Quat::Euler({0, 0, -angle_ - own}));
  }
}
