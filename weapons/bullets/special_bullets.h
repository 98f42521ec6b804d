// What single bullets do differently.
#pragma once

#include "weapons/bullets/path_bullets.h"

namespace engine {
class ClipPlayer;
class SpriteRenderer;
}  // namespace engine

// Flung anywhere: speed, height, range and size by chance between the two numbers.
class BulletFlingBase : public BulletParabolaBase {
 public:
  engine::Vec2 speedRatio{1, 1}, peak{2, 2}, range{3, 7}, scale{1, 1};
  bool aimed = false;  // the range is counted from the shooter's target on
  void Fields(engine::Fields& f) { BulletParabolaBase::Fields(f), f(FIELDS(speedRatio, peak, range, scale, aimed)); }

 protected:
  void OnInit() override;
};

// Along its own axis, also down, until it is below the floor.
class BulletDiveBase : public BulletBase {
 protected:
  void OnUpdate() override;
};

// Straight down.
class BulletFallBase : public BulletBase {
 protected:
  void OnUpdate() override;
};

// Begins ahead of its muzzle, and may wait there, or appear slowly.
class BulletLateBase : public BulletBase {
 public:
  float ahead = 0, delay = 0;
  bool fadesIn = false;
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(ahead, delay, fadesIn)); }

 protected:
  void OnInit() override;
  void OnUpdate() override;

 private:
  void Fade();
};

// Its trail is longer while it passes through enemies.
class Bullet8002 : public BulletBase {
 protected:
  void OnThroughTrailShow(bool show) override { look.SetTrailTime(show ? 2 : 1); }
};

// Springs off a wall and fades.
class Bullet8003 : public Bullet8002 {
 protected:
  void HitWall() override;
  void OnCatapult(float alpha) override;
  void OnInit() override { OnCatapult(1); }
  engine::Object& GetTrailAttParent() override;
};

// Plays a clip where it ends: ClassName, or ClassName_Wall at a wall and in a body. Its wave is seen while it can hit.
class Bullet1001 : public BulletBase {
 public:
  std::string ClassName;
  void BoxEnable(bool enable) override;
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(ClassName)); }

 protected:
  void AwakeInit() override;
  void OnInit() override;
  void OnHitWall() override { Play("_Wall"); }
  void OnHitHero(EntityBase*) override { Play("_Wall"); }
  void OnOverDistance() override;
  void OnDeInit() override;

 private:
  void Play(const char* suffix);
  engine::Ref<engine::ClipPlayer> ani_;
  engine::Ref<engine::Object> wave_, dilie_;
  engine::Vec3 startPos;
  engine::Quat startrota;
};

// --- parts of what bullets look like; each showing begins anew ---

// Hangs high above its object, grows, then falls on it.
class Bullet1021_01Ctrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child;
  float alltime = 1.4f, downtime = 1.2f;  // seconds until it lands, and until it falls
  void Activated() override { time_ = 0, FrameStep(); }
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(child, alltime, downtime)); }

 private:
  float time_ = 0;
};

// Lightning: shoots up, strikes, thins out.
class Bullet1083Ctrl : public engine::Component {
 public:
  engine::Ref<engine::Object> lightning, hit;
  void Activated() override { time_ = 0, FrameStep(); }
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(lightning, hit)); }

 private:
  float time_ = 0;
};
