// Bullets that do not so much fly as fill a place: beams, sweeps, areas that grow.
#pragma once

#include "battle/line_ctrl.h"
#include "weapons/bullets/path_bullets.h"

// On the model of a beam.
class BeamLineCtrl : public LineCtrl {
 public:
  static BeamLineCtrl* Find(const BulletBase& bullet);  // of its model, if that has one
  void Reach(const BulletBase& bullet, float length);   // from it so far ahead
  void SetWidth(float share);                           // of the width that it is drawn with
  void SetAlpha(float alpha);
  void Paint(bool danger);  // the hero's own are thin, and lie under what is dangerous
  void Fields(engine::Fields& f) {
    f("Fire Beam", line_)("FireBeamStart", startMark_, engine::Need::Optional)("FireBeamEnd", endMark_,
                                                                               engine::Need::Optional);
  }
};

// From its shooter to the first wall.
class BulletBeamBase : public BulletBase {
 public:
  float turn = 0;                              // degrees a frame
  float length = 0;                            // 0: to the first wall
  void InitData(float range, float hitratio);  // of the shooter's base attack
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(turn, length)); }

 protected:
  void OnInit() override;
  void OnUpdate() override;

 private:
  void CheckBulletLength();
  void UpdateLineWidth();
  engine::Ref<BeamLineCtrl> line_;
  float range_ = 0;
};

// Its box runs ahead and hits what it passes.
class BulletSweepBase : public BulletBase {
 public:
  float playtime = 0.25f, centerz = 11.8f;  // seconds, and how far
  float endtime = 0;                        // seconds until it ends; 0: with the sweep
  int sides = 0;                            // a bullet that leaves its far end to both sides when it has gone
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(playtime, centerz, endtime, sides)); }

 protected:
  void OnInit() override;
  void OnUpdate() override;
  void OnDeInit() override;
};

// Its box grows ahead by a curve; whoever stands in it is hit again and again.
class BulletGrowBase : public BulletBase {
 public:
  float MaxLength = 20, maxtime = 1;
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(MaxLength, maxtime)); }

 protected:
  void OnInit() override;
  void UpdateBullet() override;

 private:
  void UpdateBox();
  engine::Ref<BeamLineCtrl> line_;
};

// A line that flashes up and fades; it hits a little later.
class BulletFadeBase : public BulletBase {
 public:
  float time = 1;     // seconds
  float length = 20;  // as its box
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(time, length)); }

 protected:
  void OnInit() override;
  void OnUpdate() override;

 private:
  engine::Ref<BeamLineCtrl> line_;
};

// A bar between two balls that draw apart while it flies.
class BulletBarBase : public BulletBase {
 public:
  float maxWidth = 2, maxtime = 1;  // units, seconds
  float spin = 0;                   // degrees a frame
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(maxWidth, maxtime, spin)); }

 protected:
  void OnInit() override { SetBoxX(0); }
  void OnUpdate() override;

 private:
  void SetBoxX(float x);
  engine::Ref<engine::Object> line_, left_, right_;
};

// Thrown; burns where it lands.
class BulletPatchBase : public BulletParabolaBase {
 public:
  engine::Ref<engine::Object> fire;
  void Fields(engine::Fields& f) { BulletParabolaBase::Fields(f), f("fire", fire, engine::Need::Optional); }

 protected:
  void OnInit() override;
  void ParabolaOver() override;
};

// Thrown; bursts into a cross of fire. Its two boxes are the arms.
class BulletCrossBase : public BulletParabolaBase {
 public:
  float BombTime = 0.3f, MaxColliderSize = 11;
  int effect = 1005015;
  void Fields(engine::Fields& f) { BulletParabolaBase::Fields(f), f(FIELDS(BombTime, MaxColliderSize, effect)); }
  void overDistance() override;

 protected:
  void OnInit() override;
  void UpdateBullet() override;
  void Warn(engine::Vec3 place) override;

 private:
  void SetReach(float length);  // of its fire, from end to end
  float burst_ = -1;            // when, in its life
};

// Lies in its cell and waits, then bursts. Whoever looks for a safe way knows where it lies.
class BulletBombRun : public BulletCrossBase {
 public:
  float DelayTime = 1;  // seconds
  void Fields(engine::Fields& f) { BulletCrossBase::Fields(f), f(FIELDS(DelayTime)); }

 protected:
  int64_t DamageTo(const EntityBase& target) const override;
  void OnInit() override;
  void OnOverDistance() override;
};

// Falls faster and faster to a place, waits there, and sends a line of fire each way. The floor shows all that first.
class BulletBombDodge : public BulletBase {
 public:
  float DelayTime = 1;
  int DivideID = 3035;
  void SetEndPos(engine::Vec3 endpos);  // right after it was made
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(DelayTime, DivideID)); }

 protected:
  void OnInit() override;
  void OnUpdate() override;
  void OnOverDistance() override;
  void OnDeInit() override { mark_.Hide(); }

 private:
  engine::Vec3 endpos_;
  BlastMark mark_;
  float height_ = 0, addspeed_ = 1;
};
