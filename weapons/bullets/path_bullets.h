// Bullets with a way of their own instead of one of their row.
#pragma once

#include "weapons/bullets/bullet_base.h"

// Straight to a place, also down from above.
class BulletSlopeBase : public BulletBase {
 public:
  void SetEndPos(engine::Vec3 place) { endpos = place; }

 protected:
  void OnUpdate() override;
  engine::Vec3 endpos;
};

// What the floor shows of something that comes down: where, and how far a bomb will burn; then its fire.
class BlastMark {
 public:
  void Show(const char* path, engine::Vec3 place);
  static constexpr float kFar = 99;  // to the first stone; whatever is shorter passes them
  void Reach(float length);          // each way
  void Hide();

 private:
  engine::Lease<engine::Object> object_;
};

// In an arc to a place, where the monster that threw it summons another.
class BulletCallBase : public BulletBase {
 public:
  bool bShowCallEffect = true;
  void SetEndPos(engine::Vec3 place);
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(bShowCallEffect)); }

 protected:
  void OnUpdate() override;
  void OnOverDistance() override;
  void OnDeInit() override { mark_.Hide(); }

 private:
  engine::Vec3 startpos, straightpos, endpos;
  BlastMark mark_;
};

// Thrown, with its own height and range.
class BulletParabolaBase : public BulletBase {
 public:
  float MaxHeight = 2, leastRange = 0;
  float PosOffsetMin = 0, PosOffsetMax = 0;  // lands by chance so much beyond the target
  bool onlyLanding = false;                  // hits only there
  float spin = 0;                            // of its child, degrees a frame
  float acceleration = 0;                    // a frame
  void Fields(engine::Fields& f) {
    BulletBase::Fields(f),
        f(FIELDS(MaxHeight, leastRange, PosOffsetMin, PosOffsetMax, onlyLanding, spin, acceleration));
  }
  void SetTarget(EntityBase* entity, int size = 1) override;

 protected:
  bool bFlyCantHit() const override { return onlyLanding; }
  virtual void Warn(engine::Vec3 place);  // of where it will land
  void OnInit() override { Parabola_MaxHeight = MaxHeight; }
  void UpdateBullet() override;
  void OnDeInit() override { mark_.Hide(); }

  BlastMark mark_;
};

// Its speed follows a curve.
class BulletFastSlowBase : public BulletBase {
 public:
  float alltime = 0.7f;  // seconds
  float speedratio = 4;  // so many times faster at most
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(alltime, speedratio)); }

 protected:
  void OnInit() override { time = 0; }
  void OnUpdate() override;

 private:
  float time = 0;
};

// Drifts aside by offsetposx, then flies on beside its first way. Above 0: to the left.
class BulletFlyOffsetBase : public BulletBase {
 public:
  float offsetposx = 0, speed = 0;
  void SetOffset(float x, float unitsASecond) { offsetposx = x, speed = unitsASecond; }
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(offsetposx, speed)); }

 protected:
  void OnInit() override { offsetcurrent = 0; }
  void OnUpdate() override;

 private:
  float offsetcurrent = 0;
};

// A line of fire that grows, stands and goes out.
class BulletFireLineBase : public BulletBase {
 public:
  float maxtime = 0.3f, endtime = 0.8f;  // seconds
  float MaxLength = 7;
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(maxtime, endtime, MaxLength)); }

 protected:
  void OnInit() override { OnUpdate(); }
  void OnUpdate() override;
};

// Makes its first box reach from the bullet so far ahead.
void SetBoxLength(engine::BoxCollider* box, float length);
