// Bullets that turn: on circles, after somebody, toward a place, back to their shooter, or from side to side.
#pragma once

#include "weapons/bullets/bullet_base.h"

// On a circle.
class BulletTurnBase : public BulletBase {
 public:
  float RotateAngle = -1.1f;  // degrees a frame; below 0 to the left
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(RotateAngle)); }

 protected:
  void OnUpdate() override;
};

// Flies straight, may hover, then turns after one target; it never looks for another.
class BulletFollowBase : public BulletBase {
 public:
  enum class Whom { Nearest, Shooters };  // the nearest enemy, or whom its shooter fights
  friend constexpr const char* EnumNames(Whom) { return "Nearest|Shooters"; }
  Whom whom = Whom::Nearest;
  float move1time = 0.6f, waittime = 0.6f;  // seconds from the start: it flies until the first, hovers until the second
  float perangle = 2;                       // most degrees a frame,
  float maxangle = 0;                       // and in all; 0: any
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(whom, move1time, waittime, perangle, maxangle)); }

 protected:
  void OnInit() override { found_ = false, follows_ = nullptr, turned_ = 0; }
  void OnArrowEject(EntityBase& next) override { follows_ = &next; }
  void OnUpdate() override;

 private:
  void Turn();
  engine::Lease<EntityBase> follows_;
  float turned_ = 0;
  bool found_ = false;
};

// Bends more and more toward a place, and flies on past it.
class Bullet3006 : public BulletBase {
 public:
  void SetEndPos(engine::Vec3 place, float offsetangle);

 protected:
  void OnInit() override { perangle = -1, currentrotateangle = maxangle = 0; }
  void OnUpdate() override;

 private:
  engine::Vec3 endpos;
  float perangle = 0, currentrotateangle = 0, maxangle = 0;
};

// Comes back to its shooter from the first wall, and hits all again on its way.
class BulletReturnBase : public BulletBase {
 public:
  bool rolls = false;  // spins about its own axis, not the upright one
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(rolls)); }

 protected:
  void OnInit() override { returns_ = false, roll_ = 0; }
  void HitWall() override;
  void OnUpdate() override;

 private:
  bool returns_ = false;
  float roll_ = 0;
};

// Weaves around a straight line. With an argument: widely, by that row of the curves.
class BulletWeaveBase : public BulletBase {
 public:
  float onetime = 1, movedis = 0.6f;  // seconds of one swing, and its width
  int curveId = 100011;
  bool turns = true;  // to its heading
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(onetime, movedis, curveId, turns)); }

 protected:
  void AwakeInit() override { bFlyRotate = turns; }
  void OnInit() override;
  void OnSetArgs() override;
  void OnUpdate() override;

 private:
  engine::Vec3 straightpos;
};
