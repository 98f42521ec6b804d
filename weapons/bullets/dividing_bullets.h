// Bullets that make others: at their end, or on their way. All headings are the world's unless said otherwise.
#pragma once

#include "weapons/bullets/path_bullets.h"

struct BulletRing {
  int DivideID = 0, DivideCount = 0;
  bool ClearAttribute = true;  // they have nothing of what the shooter's skills add
  float ForwardLength = 0;     // how far from the middle they begin
};
// Evenly around the bullet, from `yaw` on, at that height. Nothing when there is none to make.
void MakeRing(const BulletBase& bullet, const BulletRing& ring, float height, float yaw);

// At its end, also at a wall: a ring.
class BulletDivideBase : public BulletBase {
 public:
  int DivideID = 0, DivideCount = 0;
  int AngelOffset = 0;
  bool ClearAttribute = true;
  bool atWalls = true;
  void Fields(engine::Fields& f) {
    BulletBase::Fields(f), f(FIELDS(DivideID, DivideCount, AngelOffset, ClearAttribute, atWalls));
  }

 protected:
  void OnOverDistance() override;
  void OnHitWall() override {
    if (atWalls) OnOverDistance();
  }
};

// A fan from angle_min to angle_max, all of it turned by up to half of angle_random.
class BulletDivideRangeBase : public BulletBase {
 public:
  int DivideID = 0, DivideCount = 0;
  int angle_min = 0, angle_max = 0, angle_random = 0;
  bool ClearAttribute = true;
  void Fields(engine::Fields& f) {
    BulletBase::Fields(f), f(FIELDS(DivideID, DivideCount, angle_min, angle_max, angle_random, ClearAttribute));
  }

 protected:
  void OnOverDistance() override;
  void OnHitWall() override { OnOverDistance(); }
};

// A ring again and again while it flies, every so many seconds or units.
class BulletFlyDivideBase : public BulletBase {
 public:
  int DivideID = 0, DivideCount = 0;
  int AngelOffset = 0;
  bool DependBulletAngle = false;  // from its own heading on
  bool randomTurn = false;         // from anywhere on
  bool ClearAttribute = true;
  float DivideTime = 0, DivideDistance = 0;
  float height = 1;  // below 0: its own
  void Fields(engine::Fields& f) {
    BulletBase::Fields(f), f(FIELDS(DivideID, DivideCount, AngelOffset, DependBulletAngle, randomTurn, ClearAttribute,
                                    DivideTime, DivideDistance, height));
  }

 protected:
  void OnInit() override;
  void OnUpdate() override;
  virtual void CreateDivideBullet();
  float updatetime = 0, updatedistance = 0;  // of the last one
};

// Rises, then spits out rings where it stands, until its time is over.
class BulletSpringBase : public BulletFlyDivideBase {
 public:
  float upTime = 1, upHeight = 0.8f;
  float alltime = 3.9f;  // from then on
  void Fields(engine::Fields& f) { BulletFlyDivideBase::Fields(f), f(FIELDS(upTime, upHeight, alltime)); }

 protected:
  void OnInit() override { Hold(upTime); }
  void OnHold(float time) override;
  void OnStart() override;
};

// Its rings fly along with it; a cross on the floor says when the next one comes.
class BulletCarrierBase : public BulletFlyDivideBase {
 public:
  engine::Ref<engine::Object> lines;
  void Fields(engine::Fields& f) { BulletFlyDivideBase::Fields(f), f("lines", lines, engine::Need::Optional); }

 protected:
  void AwakeInit() override { bFlyRotate = false; }
  void OnInit() override;
  void OnUpdate() override;
  void CreateDivideBullet() override;
  void OnDeInit() override;

 private:
  std::vector<engine::Lease<BulletBase>> bullets_;
};

// Falls to a place, its shadow growing, and bursts into a ring.
class BulletSlopeCreateBase : public BulletSlopeBase {
 public:
  int DivideID = 0, DivideCount = 0;
  int AngelOffset = 0;
  float Height = 0.3f, ForwardLength = 0;
  void Fields(engine::Fields& f) {
    BulletSlopeBase::Fields(f), f(FIELDS(DivideID, DivideCount, AngelOffset, Height, ForwardLength));
  }

 protected:
  void OnUpdate() override;
  void OnOverDistance() override;
};
