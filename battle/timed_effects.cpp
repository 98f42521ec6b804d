/*
 * Gives effects their small behaviours through the engine's hooks. The countdowns act in Over when
 * their time ends, the moving ones do a little at each FrameStep, and the layer helper works once
 * and then removes itself.
 */
#include "battle/timed_effects.h"

#include "battle/game_logic.h"
#include "engine/collider.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/particle_system.h"

using engine::Clock;

void AutoDespawn::Over() { GameLogic::EffectCache(&GetObject()); }

void AutoDisable::ColliderEnable(bool enable) {
  if (auto* sphere = Get<engine::SphereCollider>()) sphere->SetEnabled(enable);
}
void AutoDisable::Activated() {
  Countdown::Activated();
  // Over has left the sphere disabled, so an object that is shown again needs it switched on here.
  ColliderEnable(true);
}

void AnimationScrollTexture::FrameStep() {
  auto* renderer = Get<engine::Renderer>();
  if (!renderer) return;
  // Keeps the offset between 0 and 1: 0.9 and 0.25 make 1.15, which becomes 0.15. A negative speed
  // wraps the other way, from 0.1 by -0.25 to 0.85.
  auto turn = [](float& offset, float by) { offset += by - std::floor(offset + by); };
  engine::Vec2& offset = renderer->OwnMaterial().textureOffset;
  turn(offset.x, SpeedX * Clock::Get().Delta());
  turn(offset.y, SpeedY * Clock::Get().Delta());
}

void WaveControl::FrameStep() {
  currenttime_ += Clock::Get().Delta();
  float size = currenttime_ * speed;
  if (Plane) Plane->SetLocalScale({size, 1, size});
  if (currenttime_ >= wavetime) Destroy(&GetObject());
}

void RealTimeParticle::Created() {
  if (withChildren) {
    for (auto* one : GetObject().GetAllBelow<engine::ParticleSystem>(engine::Object::Which::OnlyActive)) {
      particles_.push_back(one);
    }
  } else {
    particles_.push_back(Get<engine::ParticleSystem>());
  }
}
void RealTimeParticle::FrameStep() {
  // Steps in only at a time scale of 0, and then needs the unscaled delta, as the scaled one
  // stands still with the game.
  if (std::fabs(Clock::Get().TimeScale()) >= 1e-6f) return;
  for (auto& one : particles_) {
    if (one) one->Advance(Clock::Get().UnscaledDelta());
  }
}

void MeshLayerHelper::FirstRun() {
  if (changechild) {
    for (auto* one : GetObject().GetAllBelow<engine::MeshRenderer>()) {
      one->sorting = LayerName;
      one->order = order;
    }
  } else if (auto* own = Get<engine::MeshRenderer>()) {
    own->sorting = LayerName;
  }
  // Ends only this component; the object and its models stay.
  Destroy(this);
}
