/*
 * Carries a pooled bullet from Init, which wipes what the last flight left, to Cache, which hands
 * it back. UpdateProcess drives each frame: calls that are due come first, then a running fade or
 * hold, then UpdateBullet, which tests for hits, moves through OnUpdate and checks time and field.
 * The usual ending runs from overDistance through HitHero and DeInitDelay to Cache, and ended_
 * keeps it from running twice. Since a hit, a hook or a timed call can return the bullet in the
 * middle of a method, code that goes on afterwards compares flight_ with the number it noted
 * before. Init has to come before SetBulletAttribute, which reads the row that Init looked up.
 */
#include "weapons/bullets/bullet_base.h"

#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/layer_manager.h"
#include "battle/release_manager.h"
#include "core/chance.h"
#include "core/game_node.h"
#include "core/heading.h"
#include "core/report.h"
#include "core/updater.h"
#include "engine/collider.h"
#include "maps/room_map.h"
#include "media/sound_manager.h"
#include "tables/general.h"
#include "tables/registry.h"
#include "tables/weapons.h"
#include "weapons/bullets/bullet_line.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Object;
using engine::Vec3;
using Vyx::Util::Updater;
namespace MathVyx = Vyx::Util::MathVyx;
namespace Utils = Vyx::Util::Utils;

namespace {

constexpr float kField = 30;  // from the middle of the room, along x and z
constexpr float kNever = 1e30f;
constexpr float kThrown = 5;                 // so far, without a target
constexpr float kBigFor = 7, kBigUntil = 5;  // units of flight of the bigger bullets

float GroundDistance(Vec3 a, Vec3 b) { return With(a - b, engine::Axis::Y, 0).Length(); }

}  // namespace

// --- life ---

void BulletBase::Created() {
  Object& object = GetObject();
  for (auto& component : object.Components()) {
    auto* collider = engine::Cast<engine::Collider>(component.get());
    if (!collider) continue;
    collider->SetEnabled(false);
    // Every box is kept, because a sweep visits them all; of spheres and capsules only the first
    // is.
    if (auto* box = engine::Cast<engine::BoxCollider>(collider)) boxes_.push_back(box);
    if (auto* sphere = engine::Cast<engine::SphereCollider>(collider); sphere && !sphere_) sphere_ = sphere;
    if (auto* capsule = engine::Cast<engine::CapsuleCollider>(collider); capsule && !capsule_) capsule_ = capsule;
  }
  mHitList.reserve(4);  // in the pool, so that its first hit takes no memory in a fight
  AwakeInit();
}

void BulletBase::Warm(int id) {
  BulletID = id;
  m_Data = Tables().Weapon_weapon().GetBeanById(id);
  look.Attach(*this);
}

void BulletBase::Init(EntityBase* entity, int id) {
  // Counted up here and in Cache, so a caller that noted the number sees an end even if the object
  // already flies again.
  ++flight_;
  BulletID = id == 1010102 ? 1010101 : id;
  m_Data = Tables().Weapon_weapon().GetBeanById(BulletID);
  // Leaves before bInit is set; UpdateProcess does nothing without it.
  if (!m_Data) return void(core::Reported("BulletBase", "there is no bullet {0}", BulletID));
  m_Entity = entity;
  team_ = GameLogic::GetTeam(entity);
  mBulletTransmit = {};
  // Set already now, so that Whose() has an answer before SetBulletAttribute replaces the whole
  // struct.
  mBulletTransmit.m_Entity = entity;
  bInit = true, ended_ = holds_ = rebounded_ = tracks_ = false;
  firstTest_ = true;
  // A last flight that ended hidden has left the object on the Hide layer; this brings it back.
  if (!std::exchange(shownToHero_, true)) GetObject().SetLayerBelow(LayerManager::Get().Bullet);
  begun_ = Updater::AliveTime();
  endTime_ = kNever;
  // The row counts in milliseconds: 2500 ends the flight after 2.5 seconds. Rows without bCache
  // keep kNever.
  if (m_Data->AliveTime > 0 && m_Data->bCache()) EndAfter(float(m_Data->AliveTime) / 1000);
  testFrame_ = 0;
  currentHitRatio = mSpeedRatio = bulletscale = 1;
  catapult_ = 0;
  mHitList.clear(), touched_.clear(), later_.clear(), mArgs.clear();
  mHitWall = nullptr, mTrackTarget = nullptr, Target = nullptr;
  CurrentDistance = 0;
  bMoveEnable = true;
  layers_ = LayerManager::Get().GetBullet(m_Data->GetLayer());
  // One that hits only where it lands starts closed; ParabolaOver opens it.
  BoxEnable(!bFlyCantHit());
  Speed = m_Data->Speed;
  if (entity && entity->m_EntityData) Speed *= entity->m_EntityData->BulletSpeed;
  Distance = m_Data->Distance;
  // Without a shooter it counts as hostile to the hero, and his speed ratio applies to it.
  slowed_ = !entity || !IsFriendOf(GameLogic::Self());

  Vec3 at = GetObject().Position();
  StartPosition = With(at, engine::Axis::Y, 0);
  StartPositionY = at.y;
  bulletAngle = GetObject().Euler().y;
  // Must come before ThrowFor, which measures the way to the wall along moveX and moveY.
  UpdateMoveDirection();
  ThrowFor(kThrown);
  look.Begin(*this);
  if (m_Data->CreateSoundID != 0) SoundManager::Get().PlayBulletCreate(m_Data->CreateSoundID, at);
  // Last, so that a hook can overrule what was set above.
  OnInit();
}

void BulletBase::SetBulletAttribute(const BulletTransmit& transmit) {
  mBulletTransmit = transmit;
  CritRate = transmit.CritRate, CritSuperRate = transmit.CritSuperRate;
  // After the copy, which would otherwise overwrite them, and before the counters are read from
  // the attributes.
  for (const std::string& modifier : m_Data->Attributes) mBulletTransmit.attribute.Excute(modifier);
  look.TrailShow(true);
  UpdateBulletAttribute();
  OnSetBulletAttribute();
}
void BulletBase::UpdateBulletAttribute() {
  // Count and maximum start equal; that is how the first rebound and the first eject are
  // recognised. A call in mid-flight therefore starts both counts afresh.
  mReboundWallCount = mReboundWallMaxCount = mBulletTransmit.attribute.ReboundWall.Value();
  mArrowEjectCount = mArrowEjectMaxCount = mBulletTransmit.attribute.ArrowEject.Value();
}

void BulletBase::SetArgs(std::span<const float> args) {
  mArgs.assign(args.begin(), args.end());
  OnSetArgs();
}

void BulletBase::SetLastBullet(battle::Bullet* previous) {
  mBulletLine = BulletLineCtrl::Create(*this, previous ? engine::Cast<BulletBase>(previous) : nullptr);
}

EntityBase* BulletBase::GetEntity() const { return m_Entity.get(); }
EntityBase* BulletBase::Whose() const { return mBulletTransmit.m_Entity.get(); }
bool BulletBase::IsFriendOf(const EntityBase* entity) const { return team_ == GameLogic::GetTeam(entity); }

void BulletBase::Cache() {
  // One that was handed out but never got a flight still has its pool_ and goes back too, without
  // leaving anything or calling OnDeInit.
  if (!bInit && !pool_) return;
  ++flight_;
  ended_ = true;
  if (mBulletLine) mBulletLine->Cache();
  mBulletLine = nullptr;
  // bInit is cleared before the calls, so that a Cache from inside them does not run this part
  // again.
  if (std::exchange(bInit, false)) {
    if (leaves != 0) GameLogic::CreateBullet(Whose(), leaves, With(GetObject().Position(), engine::Axis::Y, 0), 0);
    OnDeInit();
  }
  std::exchange(OnBulletCache, nullptr)();
  later_.clear();
  bBoxEnable = bMoveEnable = false;
  look.TrailShow(false);
  look.HideElements();
  // Read before m_Entity is cleared below, as the pool is told whether the hero fired it.
  EntityBase* shooter = mBulletTransmit.m_Entity.get();
  bool hero = shooter && shooter->IsSelf();
  BulletManager::Return(*this, hero);
  mBulletTransmit.m_Entity = nullptr;
}

// --- frames ---

void BulletBase::UpdateProcess() {
  // Timed calls run even for a bullet that has ended: the return after DeadDelay is one of them,
  // and would never come if ended_ were asked first.
  if (!bInit || !RunLater()) return;
  if (catapult_ > 0) return OnCatapultUpdate();
  if (ended_) return;
  // firstTest_ stays set until the first sweep, so this is asked only before the bullet has looked
  // for anything. It then goes without sound or effect.
  if (firstTest_ && BeginsBehindWalls()) return DeInitDelay(0);
  if (holds_) {
    // Cut to holdTime_, so that OnHold gets the exact end once. With a hold until 0.5 and frames
    // at 0.49 and 0.52 it gets 0.49, then 0.5; OnStart and the first UpdateBullet follow in that
    // same frame.
    float time = std::min(LifeTime(), holdTime_);
    OnHold(time);
    if (time < holdTime_) return;
    holds_ = false;
    OnStart();
  }
  UpdateBullet();
}

// Whoever is large and stands at the outer wall may shoot from behind it.
bool BulletBase::BeginsBehindWalls() const {
  constexpr float kWall = 0.3f;
  // Those that stand still or pass through walls may begin out there.
  if (m_Data->Speed <= 0 || m_Data->Ballistic > 2 || m_Data->bThroughWall()) return false;
  // Outside, the distance is negative: at -0.2 the bullet still flies, at -0.5 it is ended.
  return GameLogic::Map().ToOuterWall(GetObject().Position(), {}) < -kWall;
}

void BulletBase::UpdateBullet() {
  uint32_t flight = flight_;
  HideFromHero();
  EntityBase* hero = GameLogic::Self();
  if (slowed_ && hero && hero->m_EntityData) mSpeedRatio = hero->m_EntityData->GetBulletSpeedRatio(*this);
  // Before the test, because the sweep takes its size from the object's scale and the damage from
  // bulletscale.
  UpdateScale();
  TriggerTest();
  // The test also moves the bullet, so by now it may have ended, or gone back and begun another
  // flight.
  if (flight != flight_ || ended_) return;
  look.Follow();
  Vec3 at = GetObject().Position();
  bool outside = std::fabs(at.x) > kField || std::fabs(at.z) > kField;
  bool runs = outside && GameLogic::Release() && GameLogic::Release()->Game().roomState == RoomState::Runing;
  // Leaving the field ends it only while the room is running; the time limit holds in any state.
  if (runs || Updater::AliveTime() >= endTime_) overDistance();
}

// A challenge hides monsters, and what they fire, from a hero who is not close.
void BulletBase::HideFromHero() {
  const battle::ChallengeRules& rules = BattleModuleData::Get().Rules();
  EntityBase* hero = GameLogic::Self();
  if (!rules.MonsterHide || !hero || m_Entity == hero) return;
  bool near = GroundDistance(GetObject().Position(), hero->position()) <= rules.MonsterHideRange;
  // The layer is changed only when the bullet crosses the range, not in every frame.
  if (near == shownToHero_) return;
  shownToHero_ = near;
  GetObject().SetLayerBelow(near ? LayerManager::Get().Bullet : LayerManager::Get().Hide);
}

// Those of one skill begin large, and hit for as much more.
void BulletBase::UpdateScale() {
  EntityBase* shooter = GetEntity();
  // The growth is over at 5 units, but the scale is set until 7, so that a long step from 4.9 to
  // 6.9 still brings it back to exactly 1. At 0 units it is 1.5, at 2.5 it is 1.25.
  if (CurrentDistance > kBigFor || !shooter || !shooter->m_EntityData->GetBulletScale()) return;
  bulletscale = 1 + 0.5f * std::max(0.f, kBigUntil - CurrentDistance) / kBigUntil;
  GetObject().SetLocalScale(Vec3{1, 1, 1} * bulletscale);
}

bool BulletBase::RunLater() {
  uint32_t flight = flight_;
  float now = Updater::AliveTime();
  // Calls run in the order they were added, not by their time. After an erase the next one slides
  // into place i, so i stays.
  for (size_t i = 0; i < later_.size();) {
    if (later_[i].at > now) {
      ++i;
      continue;
    }
    // Taken out of the list before it runs: the call may add others through After, or end the
    // flight, which clears the list under it.
    auto call = std::move(later_[i].call);
    later_.erase(later_.begin() + long(i));
    call();
    // The list now belongs to no flight or to the next one, so the loop must not touch it again.
    if (flight != flight_) return false;
  }
  return true;
}
void BulletBase::After(float seconds, engine::Callback<void()> call) {
  later_.push_back({Updater::AliveTime() + seconds, std::move(call)});
}
void BulletBase::Hold(float seconds) { holds_ = true, holdTime_ = LifeTime() + seconds; }
float BulletBase::LifeTime() const { return Updater::AliveTime() - begun_; }
void BulletBase::EndAfter(float seconds) { endTime_ = Updater::AliveTime() + seconds; }

// --- what it touches ---

void BulletBase::PassWalls() { layers_ = LayerManager::Get().GetBullet(TableTool::BulletLayer::eNone); }
void BulletBase::BoxEnable(bool enable) { bBoxEnable = enable; }
void BulletBase::SetBoxEnableOnce(float seconds) {
  constexpr float kOpen = 0.03f;
  BoxEnable(false);
  After(seconds, engine::Bound(this, [this] {
          BoxEnable(true);
          // Timed from the moment it really opened. A slow frame therefore can't swallow the
          // opening: the update that follows in this frame still finds the box open.
          After(kOpen, {this, [this] { BoxEnable(false); }});
        }));
}
void BulletBase::SetRadius(float radius) {
  if (sphere_) sphere_->SetRadius(radius);
  if (capsule_) capsule_->SetRadius(radius);
}

// --- flight ---

void BulletBase::UpdateMoveDirection() {
  moveX = MathVyx::Sin(bulletAngle), moveY = MathVyx::Cos(bulletAngle);
  // Only moveY is stretched, never bulletAngle, so repeated calls don't add up.
  if (bZScale()) moveY *= GameLogic::RoomScaleZ;
  if (!bFlyRotate) return;
  // Taken from the stretched direction, so that the object points where it really flies.
  float yaw = Utils::getAngle(moveX, moveY);
  engine::Quat now = GetObject().Rotation();
  // An upright object gets a plain turn; a tilted one keeps its tilt and changes only its yaw.
  if (now.x == 0 && now.z == 0) {
    GetObject().SetRotation(engine::Quat::AngleAxis(yaw, {0, 1, 0}));
  } else {
    GetObject().SetEuler(With(now.ToEuler(), engine::Axis::Y, yaw));
  }
}

float BulletBase::FrameDistance() const { return Speed * mSpeedRatio * Updater::delta(); }

void BulletBase::OnMove(float dis, float depth) {
  GetObject().SetPosition(GetObject().Position() + Vec3{moveX * dis, 0, moveY * depth * dis});
  // Grows by dis even where moveY or depth lengthens the way over the ground, so the range doesn't
  // depend on the heading.
  CurrentDistance += dis;
}
void BulletBase::Step(float dis, float depth) {
  OnMove(dis, depth);
  if (Distance <= CurrentDistance) overDistance();
}

void BulletBase::OnUpdate() {
  float step = FrameDistance();
  if (m_Data->Ballistic == 0 || m_Data->Ballistic == 1) return Step(step);
  if (m_Data->Ballistic != 2 && m_Data->Ballistic != 3) return;
  OnMove(step);
  // The share of the way flown, which picks the height from the curve: 2.5 of 5 units gives 0.5.
  // ThrowFor keeps the divisor at 0.01 or more.
  float part = CurrentDistance / PosFromStart2Target;
  BulletManager& pool = GameLogic::Release()->Bullet();
  float height = m_Data->Ballistic == 2 ? pool.Parabola().At(part) * Parabola_MaxHeight
                                        : pool.Horizontal().At(part) * StartPositionY;
  GetObject().SetPosition(With(GetObject().Position(), engine::Axis::Y, height));
  if (part < 1) return;
  if (m_Data->Ballistic == 3) return overDistance();
  PlayDeadSound();
  ParabolaOver();
}

void BulletBase::SetTarget(EntityBase* entity, int size) {
  if (entity) {
    Target = entity;
    TargetPosition = entity->position();
    const RoomMap& map = GameLogic::Map();
    const auto& free = map.GetRoundEmpty(TargetPosition, size);
    // If no cell around is free, it aims at the entity's own place.
    if (!free.empty()) TargetPosition = map.GetWorldPosition(free[size_t(GameLogic::Random(0, int(free.size())))]);
    ThrowFor((TargetPosition - StartPosition).Length());
  }
  // It leaves from where it stands. All that are thrown share the curve.
  if (m_Data->Ballistic == 2)
    GameLogic::Release()->Bullet().Parabola().MoveKey(0, 0, StartPositionY / Parabola_MaxHeight);
}

float BulletBase::UntilWall(float length) const {
  // Negative if it stands outside; that counts as no way at all.
  float free = GameLogic::Map().ToOuterWall(GetObject().Position(), {moveX, 0, moveY});
  return std::min(std::max(free, 0.f), length);
}
void BulletBase::ThrowFor(float distance) {
  constexpr float kBefore = 0.5f, kLeast = 1;
  // It lands half a unit before the outer wall, but flies at least 1 if the target is that far.
  // For a distance of 5 with the wall at 3 this gives 2.5, with the wall at 1.2 it gives 1, and
  // with no wall near it stays 5. A distance of 0 becomes 0.01.
  PosFromStart2Target = std::max(std::min(distance, std::max(UntilWall(distance + kBefore) - kBefore, kLeast)), 0.01f);
}

void BulletBase::ParabolaOver() {
  if (!bFlyCantHit()) return overDistance();
  constexpr float kHitsFor = 0.1f;
  BoxEnable(true);
  // Stops OnUpdate, which would land it again in the next frame; the hit test goes on.
  bMoveEnable = false;
  look.TrailShow(false);
  look.ShadowShow(false);
  ShowDeadEffect();
  if (look.Child()) look.Child()->SetActive(false);
  // Not overDistance, as the sound and the effect have already been given.
  After(kHitsFor, {this, [this] { HitHero(nullptr); }});
}

void BulletBase::Homing() {
  EntityBase* shooter = GetEntity();
  if (!shooter || !mBulletTransmit.attribute.ArrowTrack.Enable()) return;
  // It looks for a target once in a flight. When that one is dead or gone, it flies on in its last
  // heading.
  if (!std::exchange(tracks_, true)) mTrackTarget = GameLogic::Release()->Entity().FindTargetExclude(nullptr);
  if (!mTrackTarget || mTrackTarget->GetIsDead()) return;
  bulletAngle = Utils::getAngle(mTrackTarget->position() - GetObject().Position());
  UpdateMoveDirection();
}

// --- the end of a flight ---

void BulletBase::PlayDeadSound() {
  if (m_Data->DeadSoundID != 0) SoundManager::Get().PlayBulletDead(m_Data->DeadSoundID, GetObject().Position());
}
void BulletBase::ShowDeadEffect() {
  int id = m_Data->DeadEffectID;
  if (id == 0) return;
  if (!Tables().Fx_fx().GetBeanById(id)) {
    core::Reported("BulletBase", "PlayEffect[{0}] is null.", id);
  } else if (Object* effect = GameLogic::MapEffect(id)) {
    // Not under the bullet, which may go back to its pool in this very frame.
    effect->SetParent(GameNode::m_PoolParent);
    effect->SetPosition(GetObject().Position());
    effect->SetRotation(GetObject().Rotation());
  }
}
void BulletBase::PlayEffect(int fxId) {
  engine::Vec3 place = GetObject().Position();
  EntityBase* shooter = GetEntity();
  shooter ? shooter->PlayEffect(fxId, place) : GameLogic::PlayEffect(fxId, place);
}

void BulletBase::overDistance() {
  if (ended_) return;
  PlayDeadSound();
  OnOverDistance();
  ShowDeadEffect();
  // Last, as it returns the bullet at once when DeadDelay is 0.
  HitHero(nullptr);
}

void BulletBase::HitHero(EntityBase* entity) {
  if (ended_) return;
  look.ResetChild();
  OnHitHero(entity);
  // It then hangs on the body and moves with it while DeadDelay runs.
  if (Object* node = entity && m_Data->DeadNode != 0 ? entity->GetKetNode(m_Data->DeadNode) : nullptr) {
    GetObject().SetParent(node);
    GetObject().SetLocalPosition({});
  }
  // A row that passes through bodies only had its hook called; the flight goes on. Without an
  // entity it ends in any case.
  if (entity && m_Data->bThroughEntity()) return;
  BoxEnable(false);
  bMoveEnable = false;
  look.TrailShow(false);
  look.ShadowShow(false);
  DeInitDelay(float(m_Data->DeadDelay));
}

void BulletBase::DeInitDelay(float milliseconds) {
  look.TrailShow(false);
  // Set before the wait, so that it neither moves nor hits while its effects fade.
  ended_ = true;
  if (milliseconds <= 0) return Cache();
  After(milliseconds / 1000, {this, &BulletBase::DeInit});
}

void BulletBase::Catapult() {
  catapult_ = 1;
  bMoveEnable = false;
  BoxEnable(false);
}
void BulletBase::OnCatapultUpdate() {
  // From 1 down to 0.4 at 4 a second takes 0.15 seconds; by then the scale has shrunk to 1 - 0.6 *
  // 0.15 = 0.91.
  constexpr float kFading = 4, kShrinking = 0.6f, kGone = 0.4f;  // a second
  catapult_ -= kFading * Updater::delta();
  GetObject().SetLocalScale(Vec3{1, 1, 1} * (1 - (1 - catapult_) * (kShrinking / kFading)));
  bool gone = catapult_ < kGone;
  // The last call gets 0, so that a hook can fade its picture out fully.
  OnCatapult(gone ? 0 : catapult_);
  if (gone) Cache();
}
