// Small components that templates put on effects: how long they stay, and a little movement.
#pragma once

#include <memory>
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
  // Words that fly up: one picture a language, simplified and traditional Chinese, English for all others.
  engine::Ref<engine::ParticleSystem> ParticleSystem_LevelUp;
  std::vector<std::shared_ptr<engine::Sprite>> texture2Ds;

  void Activated() override;
  static void Fields(engine::Fields<AutoDespawn>& f);

 protected:
  void Over() override;
};

class AutoDestroy : public Countdown {
 public:
  AutoDestroy() : Countdown(1) {}
  void SetDestroyTime(float value) { SetSeconds(value), Start(); }
  static void Fields(engine::Fields<AutoDestroy>& f) { f("DestroyTime", &AutoDestroy::seconds); }

 protected:
  void Over() override { Destroy(&GetObject()); }
};

// Its sphere can be touched for that time.
class AutoDisable : public Countdown {
 public:
  AutoDisable() : Countdown(1) {}
  void ColliderEnable(bool enable);
  void Activated() override;
  static void Fields(engine::Fields<AutoDisable>& f) { f("DisableTime", &AutoDisable::seconds); }

 protected:
  void Over() override { ColliderEnable(false); }
};

// --- movement ---

// The picture of its renderer runs over it.
class AnimationScrollTexture : public engine::Component {
 public:
  float SpeedX = 0.25f, SpeedY = 0.25f;  // pictures a second
  void FrameStep() override;
  static void Fields(engine::Fields<AnimationScrollTexture>& f) {
    f("SpeedX", &AnimationScrollTexture::SpeedX)("SpeedY", &AnimationScrollTexture::SpeedY);
  }
};

// A ring on the floor that grows until it is gone.
class WaveControl : public engine::Component {
 public:
  engine::Ref<engine::Object> Plane;
  float speed = 5;     // units a second
  float wavetime = 2;  // seconds
  void FrameStep() override;
  static void Fields(engine::Fields<WaveControl>& f) {
    f("Plane", &WaveControl::Plane)("speed", &WaveControl::speed)("wavetime", &WaveControl::wavetime);
  }

 private:
  float currenttime_ = 0;
};

// Its particles move on while the game stands still.
class RealTimeParticle : public engine::Component {
 public:
  bool withChildren = true;
  void Created() override;
  void FrameStep() override;
  static void Fields(engine::Fields<RealTimeParticle>& f) { f("withChildren", &RealTimeParticle::withChildren); }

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
  static void Fields(engine::Fields<MeshLayerHelper>& f) {
    f("LayerName", &MeshLayerHelper::LayerName)("order", &MeshLayerHelper::order)("changechild",
                                                                                  &MeshLayerHelper::changechild);
  }
};
