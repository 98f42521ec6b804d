// A bullet in its flight, and the base of those that fly in their own way.
//
// A pool hands it out (bullet_manager.h). Init begins a flight by the numbers of its row, SetBulletAttribute gives it
// the shooter's. Each frame it looks for what its way touches, then moves on. It ends once: at a wall, in a body, at
// the end of its range or time; after the row's DeadDelay it goes back to its pool.
//
// A bullet is no body in physics: the colliders of its template only say how large it is, and it finds its hits by
// sweeping that shape along its way (bullet_hits.cpp). The first kind found of box, sphere and capsule counts.
//
// Special ones override the hooks that they need. What they begin for a time runs on the bullet's own clock (After,
// Hold) and ends with the flight.
#pragma once

#include <span>
#include <vector>

#include "battle/entity_parts.h"
#include "engine/callback.h"
#include "weapons/bullets/bullet_look.h"
#include "weapons/bullets/bullet_transmit.h"

namespace engine {
class BoxCollider;
class CapsuleCollider;
class Collider;
class SphereCollider;
struct Hit;
}  // namespace engine
class BulletLineCtrl;
class BulletManager;

class BulletBase : public battle::Bullet {
 public:
  // --- for whoever fires it, in this order ---
  void Init(EntityBase* entity, int BulletID);  // from where it stands and looks now; the shooter may be none
  void SetBulletAttribute(const BulletTransmit& transmit);
  void UpdateBulletAttribute();                              // after a change of mBulletTransmit.attribute
  virtual void SetTarget(EntityBase* entity, int size = 1);  // thrown ones land at most so many cells beside it
  void SetArgs(std::span<const float> args);
  void SetLastBullet(battle::Bullet* previous);  // a skill may join the two by a line
  void AddCantHit(EntityBase& entity) { mHitList.push_back(&entity); }
  void SetRadius(float radius);
  engine::Callback<void()> OnBulletCache;  // called once, when it goes back

  int BulletID = 0;
  BulletTransmit mBulletTransmit;
  bool GetInit() const { return bInit; }  // from Init until it goes back
  bool Ended() const { return ended_; }   // it only waits to go back
  EntityBase* GetEntity() const;          // the shooter, while it exists
  EntityBase* Whose() const;  // the shooter, or its last numbers: for all that this one leaves or turns into
  bool IsFriendOf(const EntityBase* entity) const;  // also when the shooter has gone

  // --- the flight; whoever fires it may change it ---
  float bulletAngle = 0;       // heading
  void UpdateMoveDirection();  // after a change of it
  float Speed = 0, Distance = 0, CurrentDistance = 0;
  float PosFromStart2Target = 5, Parabola_MaxHeight = 2;  // how far and how high a thrown one flies
  void ThrowFor(float distance);                          // so far, or until before the outer wall
  float currentHitRatio = 1;                              // of the next hit
  bool bMoveEnable = true, bFlyRotate = true;             // it moves; its object turns to its heading
  engine::Lease<EntityBase> Target;
  engine::Vec3 TargetPosition;
  virtual void BoxEnable(bool enable);   // whether it can hit
  void SetBoxEnableOnce(float seconds);  // only for a moment, in so many seconds

  // --- its end ---
  virtual void overDistance();       // with sound and effect
  void HitHero(EntityBase* entity);  // in a body, or none
  void DeInitDelay(float milliseconds);
  void DeInit() { Cache(); }
  void Cache();     // back to its pool at once
  void Catapult();  // springs off a wall: shrinks and fades

  BulletLook look;
  void PlayEffect(int fxId);  // where it is

  int leaves = 0;  // a bullet that lies on the floor when it has gone

  void Created() final;
  void Fields(engine::Fields& f) { f(FIELDS(bFlyRotate, leaves)); }

 protected:
  // --- hooks, in the order of a flight ---
  virtual void AwakeInit() {}  // once for each object
  virtual void OnInit() {}
  virtual void OnSetBulletAttribute() {}
  virtual void OnSetArgs() {}
  virtual void UpdateBullet();  // each frame: hits, movement, limits
  virtual void OnUpdate();      // the movement alone; here by the row's Ballistic
  virtual void ParabolaOver();  // a thrown one lands
  virtual void HitWall();       // touches a wall that it neither passes nor bounces off
  virtual void OnHitWall() {}   // and ends there
  virtual void OnHitHero(EntityBase* /*entity*/) {}
  virtual void OnArrowEject(EntityBase& /*next*/) {}
  virtual void OnOverDistance() {}
  virtual void OnDeInit() {}  // its pool takes it back
  virtual void OnCatapult(float /*alpha*/) {}
  virtual void OnThroughTrailShow(bool /*show*/) {}
  virtual void OnTrailShow(bool /*show*/) {}
  virtual engine::Object& GetTrailAttParent() { return GetObject(); }
  friend class BulletLook;
  // --- what it is ---
  virtual bool bFlyCantHit() const { return false; }  // hits only where it lands
  virtual int64_t DamageTo(const EntityBase& /*target*/) const { return mBulletTransmit.Damage(bulletscale); }
  virtual bool bZScale() const { return false; }  // faster along z, by as much as rooms are deeper than their plans

  // --- for them ---
  void After(float seconds, engine::Callback<void()> call);
  void Hold(float seconds);               // until then it does nothing at all but
  virtual void OnHold(float /*time*/) {}  // this, with the seconds since its beginning; at last this:
  virtual void OnStart() {}
  float LifeTime() const;        // seconds since Init
  void EndAfter(float seconds);  // from now on; replaces the row's AliveTime
  void PassWalls();              // for the rest of its flight
  float FrameDistance() const;   // of this frame
  // Along its heading, and so much deeper into the room; Step also ends it after Distance.
  void OnMove(float dis, float depth = 1);
  void Step(float dis, float depth = 1);
  float UntilWall(float length) const;               // so far along its heading, but not through the outer wall
  void OnHitEvent(EntityBase& entity, float angle);  // what the shooter's skills add to a hit
  engine::BoxCollider* Box(size_t index = 0) const { return index < boxes_.size() ? boxes_[index] : nullptr; }
  size_t BoxCount() const { return boxes_.size(); }

  bool bInit = false, bBoxEnable = true;
  std::vector<engine::Ref<EntityBase>> mHitList;  // not to be hit, or not again
  std::vector<float> mArgs;
  engine::Vec3 StartPosition;
  float StartPositionY = 0;
  float moveX = 0, moveY = 1;  // its heading; moveY is that along z
  int mReboundWallCount = 0, mReboundWallMaxCount = 0;
  int mArrowEjectCount = 0, mArrowEjectMaxCount = 0;

 private:
  struct Later {
    float at;
    engine::Callback<void()> call;
  };
  // One that has touched a thing, of those that hit again and again.
  struct TriggerData {
    engine::Ref<engine::Object> target;
    engine::Ref<engine::Collider> collider;
    int64_t lastFrame, frame;  // of the last look, and of the last contact
    float hitTime;
    bool GetCanHit(int64_t now);
  };
  void Warm(int id);  // once: what it will need in flight
  void UpdateProcess() final;
  bool BeginsBehindWalls() const;
  bool RunLater();  // false: that has ended this flight
  void HideFromHero();
  void UpdateScale();
  void Homing();
  void OnCatapultUpdate();
  void PlayDeadSound();
  void ShowDeadEffect();

  // bullet_hits.cpp
  void TriggerTest();
  void TriggerTest_Base(float step);
  template <class Visit>
  void Sweep(float step, Visit&& visit);
  bool Passes(const engine::Object& object) const;
  bool Leaves(const engine::Hit& wall) const;
  void TriggerEnter1(engine::Collider& collider);
  void TriggerExtra(engine::Collider& collider);
  void TriggerUpdateList(engine::Collider& collider);
  void TriggerListCheck();
  void ExcuteReboundWall(engine::Collider& wall);
  void EndAtWall();
  bool ExcuteArrowEject(EntityBase& entity);
  void HitCreate2(EntityBase& entity, float angle);
  void HitSputter(EntityBase& entity, float angle);

  std::vector<engine::BoxCollider*> boxes_;
  engine::SphereCollider* sphere_ = nullptr;
  engine::CapsuleCollider* capsule_ = nullptr;
  friend class BulletManager;
  engine::Ref<BulletManager> pool_;  // that has handed it out
  engine::Ref<BulletLineCtrl> mBulletLine;
  std::vector<Later> later_;
  std::vector<TriggerData> touched_;
  engine::Ref<engine::Object> mHitWall;  // of the last rebound
  engine::Vec3 raycastPoint;
  engine::Lease<EntityBase> mTrackTarget;
  uint32_t flight_ = 0;  // another number for every flight, also after its end
  uint32_t layers_ = 0;
  int64_t testFrame_ = 0;
  float begun_ = 0, holdTime_ = 0, endTime_ = 0;
  float mSpeedRatio = 1, bulletscale = 1;
  float catapult_ = 0;  // how much of it is still seen; 0: it flies
  bool holds_ = false, ended_ = false, firstTest_ = true, rebounded_ = false, tracks_ = false, slowed_ = false;
  int team_ = 0;  // the shooter's
  bool shownToHero_ = true;
};
