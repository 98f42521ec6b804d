// Small components that templates put on effects: how long they stay, and a little movement.
#pragma once

#include <string>
#include <vector>

#include "core/countdown.h"
#include "engine/assets.h"

namespace engine {
class MeshRenderer;
class ParticleSystem;
class Renderer;
}  // namespace engine

// --- a time that runs anew at each showing ---

// Goes back to the effects' pool.
class AutoDespawn : public Countdown {
 public:
  AutoDespawn() : Countdown(2) {}
  void SetDespawnTime(float value) { SetSeconds(value); }
  void Fields(engine::Fields& f) { f("DespawnTime", seconds); }

 protected:
  void Over() override;
};

class AutoDestroy : public Countdown {
 public:
  AutoDestroy() : Countdown(1) {}
  void SetDestroyTime(float value) { SetSeconds(value), Start(); }
  void Fields(engine::Fields& f) { f("DestroyTime", seconds); }

 protected:
  void Over() override { Destroy(&GetObject()); }
};

// Its sphere can be touched for that time.
class AutoDisable : public Countdown {
 public:
  AutoDisable() : Countdown(1) {}
  void ColliderEnable(bool enable);
  void Activated() override;
  void Fields(engine::Fields& f) { f("DisableTime", seconds); }

 protected:
  void Over() override { ColliderEnable(false); }
};

// --- movement ---

// The picture of its renderer runs over it.
class AnimationScrollTexture : public engine::Component {
 public:
  float SpeedX = 0.25f, SpeedY = 0.25f;  // pictures a second
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(SpeedX, SpeedY)); }
};

// A ring on the floor that grows until it is gone.
class WaveControl : public engine::Component {
 public:
  engine::Ref<engine::Object> Plane;
  float speed = 5;     // units a second
  float wavetime = 2;  // seconds
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(Plane, speed, wavetime)); }

 private:
  float currenttime_ = 0;
};

// Its particles move on while the game stands still.
class RealTimeParticle : public engine::Component {
 public:
  bool withChildren = true;
  void Created() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(withChildren)); }

 private:
  std::vector<engine::Ref<engine::ParticleSystem>> particles_;
};

// Puts models into another layer of the picture, once.
class MeshLayerHelper : public engine::Component {
 public:
  std::string LayerName = "Hit";
  int order = 0;             // only with the next
  bool changechild = false;  // everything below too
  void FirstRun() override;
  void Fields(engine::Fields& f) { f(FIELDS(LayerName, order, changechild)); }
};
