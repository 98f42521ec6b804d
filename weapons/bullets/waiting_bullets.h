// Bullets that do not begin at once, or can hit only for a moment.
#pragma once

#include "weapons/bullets/bullet_base.h"

// Hangs where it was fired, then flies.
class BulletWaitBase : public BulletBase {
 public:
  float waitTime = 0.5f;
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(waitTime)); }

 protected:
  void OnInit() override { Hold(waitTime); }
};

// Rises (or sinks) to a height first.
class BulletUpWaitBase : public BulletWaitBase {
 public:
  float upTime = 1, upHeight = 1;
  void Fields(engine::Fields& f) { BulletWaitBase::Fields(f), f(FIELDS(upTime, upHeight)); }

 protected:
  void OnInit() override { Hold(upTime + waitTime); }
  void OnHold(float time) override;
};

// Unfolds sideways, hangs, then flies and shows its trail.
class BulletFlySwordBase : public BulletBase {
 public:
  float scaleTime = 0.5f, waitTime = 0.6f;
  float buffArg = 0;  // above 0: goes with the buff that it applies
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(scaleTime, waitTime, buffArg)); }
  std::span<const float> GetBuffArgs() const override { return {&buffArg, size_t(buffArg > 0)}; }

 protected:
  void OnInit() override;
  void OnSetBulletAttribute() override { look.TrailShow(false); }
  void OnHold(float time) override;
  void OnStart() override { look.TrailShow(true); }
};

// Flies off along one of the four axes.
class BulletWaitMove4 : public BulletBase {
 public:
  float waitTime = 0.5f;
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(waitTime)); }

 protected:
  void OnInit() override;
  void OnUpdate() override;

 private:
  void Go();
  bool started_ = false;
};

// Comes back to its shooter.
class BulletWaitFly2Self : public BulletWaitBase {
 protected:
  void UpdateBullet() override;
};

// Can hit only for a moment, 0.3 s after it was fired, and ends after its time wherever it is.
class BulletWaitOverBase : public BulletBase {
 public:
  float waitTime = 0.5f;
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(waitTime)); }

 protected:
  void OnInit() override;
};

// Stays where it is and can hit for a tenth of a second, so many milliseconds later: then "hit" of its model is shown,
// and it may leave a ring of others.
class BulletHitOnceBase : public BulletBase {
 public:
  int DelayTimeEnable = 100;
  int DivideID = 0, DivideCount = 0;  // turned by chance
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(DelayTimeEnable, DivideID, DivideCount)); }

 protected:
  void OnInit() override;
  void OnUpdate() override {}

 private:
  void Open();
  void ShowHit(bool show);
};

// A flash that strikes for a moment; the lightning that light-45 arrows call down.
class BulletFlashBase : public BulletBase {
 public:
  float enabletime = 0.03f;
  void Fields(engine::Fields& f) { BulletBase::Fields(f), f(FIELDS(enabletime)); }
  bool GetLight45() const override { return true; }

 protected:
  void OnInit() override { SetBoxEnableOnce(enabletime); }
};
