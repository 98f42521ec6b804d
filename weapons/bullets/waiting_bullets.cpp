/*
 * Runs the delays of bullets that wait before they fly or strike. OnInit sets the delay in one of
 * two ways: through Hold, with OnHold shaping the bullet by the time that has passed, or through
 * After, which calls back into the same bullet. Where the hit box is switched off first, the
 * callback opens it.
 */
#include "weapons/bullets/waiting_bullets.h"

#include "battle/entity_base.h"
#include "core/chance.h"
#include "core/heading.h"
#include "engine/ease.h"
#include "weapons/bullets/dividing_bullets.h"

using engine::Axis;
using engine::Eased;
using engine::Vec3;

// An upTime of 0 skips the division and puts the bullet at upHeight at once. With upTime 1 and
// waitTime 0.5, part reaches 1 after 1 s and the height then stays.
void BulletUpWaitBase::OnHold(float time) {
  float part = upTime > 0 ? std::min(time / upTime, 1.f) : 1;
  float height = engine::Lerp(StartPositionY, upHeight, Eased(engine::Ease::OutQuad, part));
  GetObject().SetPosition(With(GetObject().Position(), Axis::Y, height));
}

void BulletFlySwordBase::OnInit() {
  Hold(scaleTime + waitTime);
  // Sets the width for time 0 now, so the sword is not seen at full width before it unfolds.
  OnHold(0);
}
void BulletFlySwordBase::OnHold(float time) {
  float part = scaleTime > 0 ? std::min(time / scaleTime, 1.f) : 1;
  GetObject().SetLocalScale({Eased(engine::Ease::OutQuad, part), 1, 1});
}

void BulletWaitMove4::OnInit() {
  started_ = false;
  BoxEnable(false);
  After(waitTime, {this, &BulletWaitMove4::Go});
}
void BulletWaitMove4::Go() {
  started_ = true;
  BoxEnable(true);
  // The upper bound is exclusive, so this gives 0, 90, 180 or 270.
  bulletAngle = 90 * float(GameLogic::Random(0, 4));
  GetObject().SetEuler({0, bulletAngle, 0});
  UpdateMoveDirection();
}
void BulletWaitMove4::OnUpdate() {
  if (started_) BulletBase::OnUpdate();
}

void BulletWaitFly2Self::UpdateBullet() {
  constexpr float kNear = 0.5f;
  BulletBase::UpdateBullet();
  // The base update may have ended the bullet, so this is asked again before steering.
  if (!GetInit() || Ended()) return;
  EntityBase* shooter = GetEntity();
  if (!shooter) return overDistance();
  Vec3 way = With(shooter->position() - GetObject().Position(), Axis::Y, 0);
  bulletAngle = Vyx::Util::Utils::getAngle(way);
  UpdateMoveDirection();
  if (way.Length() < kNear) overDistance();
}

void BulletWaitOverBase::OnInit() {
  SetBoxEnableOnce(0.3f);
  After(waitTime, {this, [this] { overDistance(); }});
}

void BulletHitOnceBase::ShowHit(bool show) {
  if (engine::Object* hit = look.Model() ? look.Model()->Find("hit") : nullptr) hit->SetActive(show);
}
void BulletHitOnceBase::OnInit() {
  ShowHit(false);
  BoxEnable(false);
  After(float(DelayTimeEnable) / 1000, {this, &BulletHitOnceBase::Open});
}
void BulletHitOnceBase::Open() {
  constexpr float kOpen = 0.1f;
  ShowHit(true);
  BoxEnable(true);
  After(kOpen, {this, [this] { BoxEnable(false); }});
  if (DivideCount > 0) MakeRing(*this, {DivideID, DivideCount}, 0.5f, GameLogic::Random(0.f, 360.f));
}
