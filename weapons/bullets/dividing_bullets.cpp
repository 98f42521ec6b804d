/*
 * Turns one bullet into several, either where it ends or at intervals on its way. The ending kinds
 * check their settings with Complete and then create a ring through MakeRing, or a fan directly.
 * The flying kinds keep marks of time and distance for the last ring, and OnUpdate calls the
 * virtual CreateDivideBullet when one of them is exceeded. The spring sets these marks to its own
 * rhythm, while the carrier replaces the creation step and keeps hold of its bullets until it is
 * put away.
 */
#include "weapons/bullets/dividing_bullets.h"

#include "battle/entity_base.h"
#include "core/chance.h"
#include "core/game_tools.h"
#include "core/heading.h"
#include "core/report.h"
#include "core/updater.h"
#include "engine/ease.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Axis;
using engine::Vec3;
using Vyx::Util::Updater;

namespace {

// False when the template has forgotten what to make.
bool Complete(const BulletBase& bullet, int id, int count, std::string_view tag,
              std::string_view when = "OnOverDistance") {
  // The id is looked at first, so a template lacking both is reported for DivideID. A negative
  // count passes, and the loops then make nothing.
  const char* missing = id == 0 ? "DivideID" : count == 0 ? "DivideCount" : nullptr;
  return !missing || core::Reported(tag, "{0} {1} {2} == 0", bullet.Name(), when, missing);
}

}  // namespace

void MakeRing(const BulletBase& bullet, const BulletRing& ring, float height, float yaw) {
  // The height is the world's and replaces the bullet's own y; it is not added to it.
  Vec3 middle = With(bullet.GetObject().Position(), Axis::Y, height);
  for (int i = 0; i < ring.DivideCount; ++i) {
    // Four bullets from yaw 10 head for 10, 100, 190 and 280. The division is in floats, so seven
    // bullets also close the circle evenly.
    float angle = yaw + 360 / float(ring.DivideCount) * float(i);
    Vec3 from = middle + Vyx::Util::Utils::GetDirection(angle) * ring.ForwardLength;
    GameLogic::CreateBullet(bullet.Whose(), ring.DivideID, from, angle, ring.ClearAttribute);
  }
}

void BulletDivideBase::OnOverDistance() {
  if (!Complete(*this, DivideID, DivideCount, "BulletDivideBase")) return;
  MakeRing(*this, {DivideID, DivideCount, ClearAttribute}, 1, float(AngelOffset));
}

void BulletDivideRangeBase::OnOverDistance() {
  if (!Complete(*this, DivideID, DivideCount, "BulletDivideRandomBase")) return;
  // With 60, 120 and a random angle of 20 the middle lies between 80 and 100. One draw serves the
  // whole fan, so the spacing within it stays the same.
  float half = float(angle_random) / 2, middle = float(angle_min + angle_max) / 2 + GameLogic::Random(-half, half);
  Vec3 from = With(GetObject().Position(), Axis::Y, 1);
  for (int i = 0; i < DivideCount; ++i) {
    // A lone bullet takes the middle of the fan.
    float angle = DivideCount == 1 ? 0 : Vyx::Util::Utils::GetBulletAngle(i, DivideCount, float(angle_max - angle_min));
    GameLogic::CreateBullet(Whose(), DivideID, from, middle + angle, ClearAttribute);
  }
}

// --- on the way ---

void BulletFlyDivideBase::OnInit() { updatetime = Updater::AliveTime(), updatedistance = 0; }

// At most one ring a frame; those that a long frame has missed follow.
void BulletFlyDivideBase::OnUpdate() {
  BulletBase::OnUpdate();
  // The base update may have ended the bullet, and an ended one must not make another ring.
  if (!GetInit() || Ended()) return;
  if (DivideTime > 0 && Updater::AliveTime() - updatetime > DivideTime) {
    // The mark moves on by one interval instead of jumping to now, so the remainder counts. With
    // an interval of 0.5 and 1.2 seconds gone, 0.7 is left, and the next frame makes another ring.
    updatetime += DivideTime;
    CreateDivideBullet();
  } else if (DivideDistance > 0 && CurrentDistance - updatedistance >= DivideDistance) {
    updatedistance += DivideDistance;
    CreateDivideBullet();
  }
}
void BulletFlyDivideBase::CreateDivideBullet() {
  if (!Complete(*this, DivideID, DivideCount, "BulletFlyDivideBase", "CreateDivideBullet")) return;
  float yaw = float(AngelOffset) + (DependBulletAngle ? bulletAngle : 0);
  if (randomTurn) yaw += GameLogic::Random(0.f, 360.f);
  MakeRing(*this, {DivideID, DivideCount, ClearAttribute}, height < 0 ? GetObject().Position().y : height, yaw);
}

void BulletSpringBase::OnHold(float time) {
  // The share is capped at 1, so the bullet stays at upHeight if the hold runs longer. From the
  // floor to 0.8, half the time gives an eased 0.75 and a height of 0.6.
  float part = Eased(engine::Ease::OutQuad, std::min(time / upTime, 1.f));
  GetObject().SetPosition(With(GetObject().Position(), Axis::Y, engine::Lerp(StartPositionY, upHeight, part)));
}
void BulletSpringBase::OnStart() {
  float ahead = GameLogic::Random(0.f, 0.5f);
  // Setting the mark back brings the first ring forward, and the end moves by the same amount.
  // With 0.3 ahead and an interval of 1, the first ring is due after 0.7 seconds and the end comes
  // after 3.6 instead of 3.9.
  updatetime = Updater::AliveTime() - ahead;
  EndAfter(alltime - ahead);
}

void BulletCarrierBase::OnInit() {
  BulletFlyDivideBase::OnInit();
  // Starts with an empty list and a hidden cross, whatever an earlier flight left behind.
  OnDeInit();
  if (lines) lines->SetRotation({});  // wherever it flies
}
void BulletCarrierBase::OnUpdate() {
  BulletFlyDivideBase::OnUpdate();
  // Runs after the base has moved the mark. With a DivideDistance of 4 the cross shows from 2
  // units after the last ring and goes out in the frame that makes the next.
  if (lines) lines->SetActive(CurrentDistance - updatedistance > DivideDistance / 2);
}
void BulletCarrierBase::CreateDivideBullet() {
  for (int i = 0; i < DivideCount; ++i) {
    BulletBase* bullet = GameLogic::CreateBullet(Whose(), DivideID, {}, 360 / float(DivideCount) * float(i));
    if (!bullet) return;
    // The heading is taken before the bullet gets its new parent and put back afterwards, so the
    // ring keeps its directions.
    engine::Quat rotation = bullet->GetObject().Rotation();
    GameTools::SetParentNormal(bullet->GetObject(), GetObject());
    bullet->GetObject().SetRotation(rotation);
    bullets_.push_back(bullet);
  }
}
void BulletCarrierBase::OnDeInit() {
  // The list is emptied before anything is put away. A bullet that no longer hangs below this
  // carrier is left alone.
  for (auto& bullet : std::exchange(bullets_, {})) {
    if (bullet && bullet->GetObject().IsBelow(GetObject())) bullet->Cache();
  }
  if (lines) lines->SetActive(false);
}

void BulletSlopeCreateBase::OnUpdate() {
  BulletSlopeBase::OnUpdate();
  // The shadow grows from 0.3 at the start through 0.65 at half height to 1 on the floor. A start
  // at or below 0 counts as already down, which also avoids dividing by zero.
  float left = StartPositionY > 0 ? GetObject().Position().y / StartPositionY : 0;
  look.ScaleShadow(0.3f + 0.7f * (1 - left));
}
void BulletSlopeCreateBase::OnOverDistance() {
  if (!Complete(*this, DivideID, DivideCount, "BulletDivideBase")) return;
  MakeRing(*this, {DivideID, DivideCount, true, ForwardLength}, Height, float(AngelOffset));
}
