// What a bullet touches on its way, and what follows.
#include "battle/doors.h"
#include "battle/entity_base.h"
#include "battle/entity_call_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/layer_manager.h"
#include "battle/release_manager.h"
#include "core/game_node.h"
#include "core/heading.h"
#include "core/rebound.h"
#include "core/report.h"
#include "core/updater.h"
#include "engine/clip_player.h"
#include "engine/clock.h"
#include "engine/collider.h"
#include "engine/graphics/particle_system.h"
#include "engine/physics.h"
#include "maps/room_map.h"
#include "media/sound_manager.h"
#include "tables/config.h"
#include "tables/weapons.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Collider;
using engine::Object;
using engine::Vec3;
using Vyx::Util::Updater;
namespace Utils = Vyx::Util::Utils;

namespace {

constexpr float kEveryFrame = 0.1f;  // bullets that move less are tested less often
constexpr float kHitAgain = 1;       // seconds, in one contact
constexpr int kSideBullet = 3001;

int64_t Frame() { return engine::Clock::Get().Frame(); }

}  // namespace

void BulletBase::TriggerTest() {
  uint32_t flight = flight_;
  float step = FrameDistance();
  // A step of 0.03 gives an interval of 3, hence a test in every fourth frame; a step of 0.3 gives
  // 0, a test in each. One that stands still is also tested in each frame, since others may walk
  // into it.
  int interval = step > 0 ? engine::ToInt(double(kEveryFrame / step)) : 0;
  rebounded_ = false;
  if (Frame() - testFrame_ > interval) {
    testFrame_ = Frame();
    TriggerTest_Base(step);
  }
  // After a rebound it doesn't move in this frame: the new way must be tested before the first
  // step along it.
  if (flight != flight_ || !bMoveEnable || rebounded_) return;
  OnUpdate();
  // Turns only after the step, so the way just tested is the way it went.
  if (flight == flight_ && !ended_) Homing();
}

// Sweeps over the last step too: what has come from the side meanwhile is met.
template <class Visit>
void BulletBase::Sweep(float step, Visit&& visit) {
  engine::Physics& physics = engine::Physics::Get();
  const Object& object = GetObject();
  Vec3 at = object.Position(), way{moveX, 0, moveY};
  // At the first sweep nothing lies behind it that it has passed, and looking back could meet what
  // stands behind the shooter.
  float back = std::exchange(firstTest_, false) ? 0 : step;
  if (m_Data->Ballistic == 1) {
    if (!bMoveEnable) return;
    // A ray ignores the colliders and bBoxEnable. It looks back even at its first test, but never
    // more than 0.8.
    back = std::clamp(step, 0.f, 0.8f);
    return visit(physics.Ray(at - way.Normalized() * back, way, step + back, layers_), back);
  }
  if (!bBoxEnable) return;
  float scale = object.LocalScale().x, length = step + back;
  if (!boxes_.empty()) {
    engine::Quat rotation = object.Rotation();
    // Back along the object's own z axis, which is against the heading as long as the object is
    // turned to it.
    Vec3 behind = rotation * Vec3{0, 0, -back};
    for (engine::BoxCollider* box : boxes_) {
      Vec3 centre = object.ToWorld(box->Centre()) + behind;
      // The sweep takes half sizes: a box 2 wide at scale 1.5 gives 1.5. The visitor also gets
      // back, since distances count from the start of the sweep and not from the bullet.
      visit(physics.SweepBox(centre, box->Size() * (scale / 2), rotation, way, length, layers_), back);
    }
  } else if (sphere_) {
    Vec3 from = object.ToWorld(sphere_->Centre()) - way * back;
    visit(physics.SweepSphere(from, sphere_->Radius() * scale, way, length, layers_), back);
  } else if (capsule_) {
    Vec3 half{0, (capsule_->Height() - 1) / 2, 0}, from = object.ToWorld(capsule_->Centre()) - way * back;
    visit(physics.SweepCapsule(from + half, from - half, capsule_->Radius() * scale, way, length, layers_), back);
  }
}

// Only the nearest contact counts, and whoever stands at a wall touches it as closely as the shot does. So nothing that
// means nothing to the shot may be the nearest.
bool BulletBase::Passes(const Object& object) const {
  const LayerManager& layers = LayerManager::Get();
  int layer = object.Layer();
  if (layer == layers.Bullet2Map || layer == layers.MapOutWall) {
    if (&object == mHitWall) return true;  // it leaves that one, and another may stand beside it
    // A thrown one flies over walls, unless it can rebound; then it has to notice them.
    bool thrown = m_Data->Ballistic == 2 && !mBulletTransmit.attribute.ReboundWall.Enable();
    return thrown || !bMoveEnable || m_Data->Speed <= 0 || m_Data->bThroughWall();
  }
  if (layer == layers.BulletResist) {
    auto* shield = object.Get<EntityParentBase>();
    // Shields of its own side don't stop it, nor those without an owner component.
    return !shield || m_Data->bThroughEntity() || IsFriendOf(shield->GetEntityParent());
  }
  // Other layers are not passed. They can be the nearest contact, and TriggerExtra then does
  // nothing with them.
  if (layer != layers.Player && layer != layers.Fly) return false;
  const EntityBase* entity = EntityManager::GetEntityByChild(object);
  if (!entity) return false;
  // TriggerExtra refuses the same entities, but that would be too late: a body already hit at
  // distance 0 would hide a new one at 0.2 for as long as the two overlap.
  return entity == m_Entity || IsFriendOf(entity) ||
         std::find(mHitList.begin(), mHitList.end(), entity) != mHitList.end();
}

// A large one overlaps the wall beside its shooter: only on its way into that it has hit it. And over stones fly shots
// of whoever flies there, and those that are meant for him.
bool BulletBase::Leaves(const engine::Hit& hit) const {
  constexpr float kAlong = 0.05f;
  const LayerManager& layers = LayerManager::Get();
  int layer = hit.object->Layer();
  if (layer != layers.Bullet2Map && layer != layers.MapOutWall) return false;
  // Distance 0 means that the sweep already began inside the wall.
  if (hit.distance == 0) {
    Vec3 away = Between(engine::Convex::Sphere(GetObject().Position(), 0), hit.collider->Shape()).normal;
    if (away != Vec3{}) {
      // The normal points from the wall to the bullet. Straight into the wall the product is -1
      // and the contact counts; along the wall it is 0, and away from it positive, and the wall is
      // ignored.
      if (Dot(Vec3{moveX, 0, moveY}, away) > -kAlong) return true;
    } else if (layer == layers.Bullet2Map && m_Entity && m_Entity->GetFlying()) {
      return true;
    }
  }
  if (layer != layers.Bullet2Map || !GameLogic::Release()) return false;
  const EntityBase* hero = GameLogic::Self();
  // A hostile shot passes over the stones that the hero flies over.
  if (hero && !IsFriendOf(hero)) return GameLogic::FliesOver(*hero, *hit.collider);
  const EntityManager::List& monsters = GameLogic::Release()->Entity().GetEntities();
  // For the hero's side one monster above these stones is enough, whether or not the shot is aimed
  // at it.
  return std::any_of(monsters.begin(), monsters.end(),
                     [&](auto& one) { return one && GameLogic::FliesOver(*one, *hit.collider); });
}

void BulletBase::TriggerTest_Base(float step) {
  engine::Ref<Collider> nearest;
  float least = std::numeric_limits<float>::max();
  Sweep(step, [&](const engine::Hits& hits, float back) {
    for (const engine::Hit& hit : hits) {
      if (!hit.object || Passes(*hit.object) || Leaves(hit)) continue;
      // Rows that hit repeatedly note each contact; nearest then only tells that there was one.
      if (m_Data->bMoreHit()) TriggerUpdateList(*hit.collider);
      // Measured from where the bullet is now, forwards or backwards. With back 0.3, a hit at 0.1
      // is 0.2 behind it and one at 0.4 is 0.1 ahead, so the second wins.
      float distance = std::fabs(hit.distance - back);
      if (distance > least) continue;
      least = distance;
      nearest = hit.collider;
      raycastPoint = hit.point;
    }
  });
  if (!nearest) return;
  if (m_Data->bMoreHit()) {
    TriggerListCheck();
  } else {
    // Only after the sweep, as a hit may end the flight and reset what the sweep reads.
    TriggerEnter1(*nearest);
  }
}

// --- those that hit again and again ---

void BulletBase::TriggerUpdateList(Collider& collider) {
  Object* object = &collider.GetObject();
  // Sought by object, so several boxes that touch it in one sweep make a single contact.
  auto known = std::find_if(touched_.begin(), touched_.end(), [&](auto& one) { return one.target == object; });
  // The -1 marks a contact without a previous frame, so its first check hits at once.
  if (known == touched_.end()) known = touched_.insert(known, {object, {}, -1, 0, 0});
  known->collider = &collider;
  known->frame = Frame();
}

void BulletBase::TriggerListCheck() {
  uint32_t flight = flight_;
  // By index and with the flight compared each time, because a hit can clear the list.
  for (size_t i = 0; i < touched_.size() && flight == flight_; ++i) {
    if (!touched_[i].GetCanHit(Frame())) continue;
    if (Collider* collider = touched_[i].collider.get()) TriggerEnter1(*collider);
  }
}

bool BulletBase::TriggerData::GetCanHit(int64_t now) {
  if (frame != now) return false;
  // A contact goes on only if it was also there in the frame before. After a gap of even one frame
  // it is new and hits at once.
  bool goesOn = std::exchange(lastFrame, now) == now - 1;
  if (!goesOn) return hitTime = Updater::AliveTime(), true;
  if (Updater::AliveTime() - hitTime <= kHitAgain) return false;
  // Moved on by the full second and not to the present time, so that late frames don't add up.
  // After a hit at 10.0, one that comes at 11.02 is booked as 11.0, and the next is due after
  // 12.0.
  return hitTime += kHitAgain, true;
}

// --- walls ---

// Stones and hedges tremble when they are hit; the room's own walls stand firm.
static void ShakeObstacle(Object& shots) {
  Object* obstacle = shots.Parent();
  // An object without a parent or such a child simply plays nothing.
  Object* picture = obstacle ? obstacle->Find("child/good") : nullptr;
  if (auto* clips = picture ? picture->Get<engine::ClipPlayer>() : nullptr) clips->Play("Hit");
  Object* loose = picture ? picture->Find("On/Loose") : nullptr;
  if (loose) loose->Get<engine::ParticleSystem>()->Play();
}

void BulletBase::TriggerEnter1(Collider& collider) {
  const LayerManager& layers = LayerManager::Get();
  int layer = collider.GetObject().Layer();
  if (layer == layers.Bullet2Map || layer == layers.MapOutWall) {
    if (m_Data->bThroughWall()) return;
    ShakeObstacle(collider.GetObject());
    return mBulletTransmit.attribute.ReboundWall.Enable() ? ExcuteReboundWall(collider) : EndAtWall();
  }
  // A shield ends it like the end of its range, with sound and effect, and nobody is hurt.
  if (layer == layers.BulletResist) return overDistance();
  TriggerExtra(collider);
}

void BulletBase::EndAtWall() {
  // Kept outside the virtual HitWall, so that the sound is heard whatever an override does.
  if (m_Data->HitWallSoundID != 0) {
    SoundManager::Get().PlayBulletHitWall(m_Data->HitWallSoundID, GetObject().Position());
  }
  HitWall();
}

void BulletBase::HitWall() {
  if (!bMoveEnable) return;
  // Rows with bCache stay at the wall until their time is over; one that also moves is reported.
  if (m_Data->bCache()) {
    if (m_Data->Speed > 0) core::Reported("BulletBase", "飞行子弹{0} 使用了 1击中不回收子弹！！！", BulletID);
    return;
  }
  if (m_Data->Ballistic == 2) return;  // flies over it
  bMoveEnable = false;
  ShowDeadEffect();
  OnHitWall();
  // At a wall the row's DeadDelay doesn't count: it goes back at once, so effect and hook must
  // come first.
  DeInitDelay(0);
}

// Whoever stands at a wall shoots out of it: that is no bounce, which would send the shot out of the room.
static bool LeavesWall(Vec3 place, float heading, float bounced) {
  const RoomMap& map = GameLogic::Map();
  Vec3 middle =
      (map.GetWorldPosition(Cell{0, 0}) + map.GetWorldPosition(Cell{map.Width() - 1, map.Height() - 1})) * 0.5f;
  // The change of direction points to the side the shot is thrown back to. At the east wall, 10
  // from the middle, a shot going east turns by (-2, 0): the product is -20, a true bounce. One
  // coming in from behind that wall turns by (2, 0): +20, so it is let through.
  Vec3 turn = Utils::GetDirection(bounced) - Utils::GetDirection(heading), out = place - middle;
  return turn.x * out.x + turn.z * out.z > 0;
}

void BulletBase::ExcuteReboundWall(Collider& wall) {
  if (mHitWall == &wall.GetObject()) return;
  float bounced = Utils::ExcuteReboundWallSkill(bulletAngle, GetObject().Position(), wall);
  if (wall.GetObject().Layer() == LayerManager::Get().MapOutWall &&
      LeavesWall(GetObject().Position(), bulletAngle, bounced)) {
    // Remembered without using up a rebound, so that Passes ignores this wall from now on.
    mHitWall = &wall.GetObject();
    return;
  }
  // With 2 rebounds, the first changes the speed, the second uses up the count, and the third wall
  // ends the flight.
  if (mReboundWallCount <= 0) return EndAtWall();
  if (m_Entity && m_Entity->IsSelf()) currentHitRatio *= GameConfig::GetReboundHit();
  if (mReboundWallCount == mReboundWallMaxCount) Speed *= GameConfig::GetReboundSpeed();
  --mReboundWallCount;
  // After a bounce it may hit again those it has already hit, and those excluded when it was
  // fired.
  mHitList.clear();
  mHitWall = &wall.GetObject();
  bulletAngle = bounced;
  // A ray finds the wall up to a step ahead, so the bullet is put on the contact before it turns.
  if (m_Data->Ballistic == 1) GetObject().SetPosition(raycastPoint);
  rebounded_ = true;
  UpdateMoveDirection();
}

// --- entities ---

void BulletBase::TriggerExtra(Collider& collider) {
  const LayerManager& layers = LayerManager::Get();
  const Object& object = collider.GetObject();
  if (object.Layer() != layers.Player && object.Layer() != layers.Fly) return;
  EntityBase* entity = EntityManager::GetEntityByChild(object);
  if (!entity || m_Entity == entity || IsFriendOf(entity)) return;
  if (std::find(mHitList.begin(), mHitList.end(), entity) != mHitList.end()) return;
  bool eject = mBulletTransmit.attribute.ArrowEject.Enable(), through = mBulletTransmit.mThroughEnemy > 0;
  // Emptied before this entity is added: it can't be hit twice in a row, but the shot may jump
  // from A to B and back to A.
  if (eject) mHitList.clear();
  // Rows that hit repeatedly are kept in rhythm by GetCanHit instead.
  if (!m_Data->bMoreHit()) mHitList.push_back(entity);
  if (!entity->GetHittedData(*this).GetCanHitted()) {
    // Nothing is lost by the entity, yet the bullet is stopped in it unless it passes through.
    if (!m_Data->bThroughEntity() && !through) HitHero(entity);
    return;
  }

  uint32_t flight = flight_;
  // Debuffs or the hit may destroy the entity; the reference tells so before it is used again.
  engine::Ref<EntityBase> target = entity;
  float damage = -float(DamageTo(*entity));
  // Negative is a loss, and it is at least 1: a ratio of 0.5 on 40 gives -20, a ratio of 0.25 on 2
  // still gives -1.
  int hit = std::min(engine::ToInt(double(currentHitRatio * damage)), -1);
  mBulletTransmit.AddDebuffsToTarget(*entity);
  if (target) GameLogic::SendHit_Bullet(entity, GetEntity(), hit, HitType::Normal, {m_Data, this});
  if (!target || flight != flight_) return;
  bool ejected = eject && ExcuteArrowEject(*entity);
  // After the hit was sent, so the ratio counts from the next body on.
  if (through) currentHitRatio *= mBulletTransmit.mThroughRatio;
  OnHitEvent(*entity, bulletAngle);
  if (flight == flight_ && !through && !ejected) HitHero(target.get());
}

bool BulletBase::ExcuteArrowEject(EntityBase& entity) {
  if (mArrowEjectCount <= 0) return false;
  EntityBase* next = GameLogic::Release()->Entity().FindArrowEject(entity);
  // With nobody to jump to, the caller ends the flight in this body.
  if (!next) return false;
  OnArrowEject(*next);
  float ratio = GameConfig::GetArrowEject();
  currentHitRatio *= ratio;
  mBulletTransmit.mThunderRatio *= ratio;
  // Only the first jump changes the speed, while the hit ratio changes with each.
  if (mArrowEjectCount == mArrowEjectMaxCount) Speed *= ratio;
  --mArrowEjectCount;
  Vec3 from = entity.position();
  // Set to the middle of the body at its own height, so that the heading to the next one is exact.
  GetObject().SetPosition({from.x, GetObject().Position().y, from.z});
  bulletAngle = Utils::getAngle(next->position() - from);
  UpdateMoveDirection();
  return true;
}

void BulletBase::OnHitEvent(EntityBase& entity, float angle) {
  HitCreate2(entity, angle);
  HitSputter(entity, angle);
}

void BulletBase::HitCreate2(EntityBase& entity, float angle) {
  if (mBulletTransmit.mHitCreate2 < 1) return;
  Vec3 from = With(entity.position(), engine::Axis::Y, 1);
  // To the left and right of the shot: a heading of 30 gives -60 and 120.
  for (float side : {-90.f, 90.f}) {
    BulletBase* bullet = GameLogic::CreateBullet(Whose(), kSideBullet, from, angle + side);
    if (!bullet) return;
    // They begin inside this body and would hit it at once.
    bullet->AddCantHit(entity);
    bullet->mBulletTransmit.AddAttackRatio(mBulletTransmit.mHitCreate2Percent);
  }
}

void BulletBase::HitSputter(EntityBase& entity, float angle) {
  constexpr float kShare = 0.5f, kRange = 4, kHalfAngle = 90;
  if (mBulletTransmit.mHitSputter < 1) return;
  // Cleared before the hits, so it happens once until new attributes are given, even if the shot
  // goes on to other bodies.
  mBulletTransmit.mHitSputter = 0;
  if (Object* effect = GameLogic::EffectGet("Effect/Attributes/Bullet_Crescent")) {
    effect->SetParent(GameNode::m_PoolParent);
    effect->SetPosition(entity.position());
    effect->SetEuler({0, angle, 0});
  }
  // Half the damage, without the ratio from rebounds and jumps: 100 gives -50 for each neighbour.
  int64_t hit = engine::ToLong(-double(kShare * float(mBulletTransmit.Damage(bulletscale))));
  // A hit may ask for neighbours itself.
  auto around = GameLogic::Release()->Entity().GetSectorEntities(entity, kRange, angle, kHalfAngle, true);
  for (auto& one : around) GameLogic::SendHit_Skill(one.get(), hit);
}
