/*
 * Steers bullets by changing bulletAngle frame by frame. After a change, UpdateMoveDirection has
 * to run before the next move, since the step follows the stored direction and not the angle. The
 * following bullet and Bullet3006 limit both the turn in one frame and the sum of turns, measured
 * by Turned. The weaving bullet keeps its heading and swings around a straight line that it
 * carries along separately.
 */
#include "weapons/bullets/steered_bullets.h"

#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/heading.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tables/weapons.h"

using engine::Vec3;
namespace MathVyx = Vyx::Util::MathVyx;
namespace Utils = Vyx::Util::Utils;

namespace {

float Turned(float from, float to) {
  // Takes the shorter way round: from 350 to 10 is 20 degrees, not 340.
  float way = to - from;
  return std::min({std::fabs(way), std::fabs(way + 360), std::fabs(way - 360)});
}

}  // namespace

void BulletTurnBase::OnUpdate() {
  // Moves first, so a turn shows from the next frame on. At -1.1 degrees a full circle takes about
  // 327 frames.
  OnMove(FrameDistance(), GameLogic::RoomScaleZ);
  bulletAngle += RotateAngle;
  UpdateMoveDirection();
  if (Distance <= CurrentDistance) overDistance();
}

void BulletFollowBase::OnUpdate() {
  float time = LifeTime();
  // Between the two times the bullet neither moves nor turns. With equal times, as by default, it
  // does not hover.
  if (time >= move1time && time < waittime) return;
  if (time >= waittime) Turn();
  Step(FrameDistance(), GameLogic::RoomScaleZ);
}
void BulletFollowBase::Turn() {
  EntityBase* shooter = GetEntity();
  if (whom == Whom::Shooters) {
    // The shooter's target is read anew in each call, so this kind changes over when the shooter
    // does. The nearest one is searched for once, and that search is used up even if the shooter
    // is gone.
    follows_ = shooter ? shooter->GetHatredTarget() : nullptr;
  } else if (!std::exchange(found_, true) && shooter) {
    follows_ = GameLogic::Release()->Entity().GetNearEntity(*this, false);
  }
  // The sum is checked before turning, so the last turn may go beyond it: with a limit of 90 and 2
  // a frame, 89 can still become 91.
  if (!follows_ || follows_->GetIsDead() || (maxangle > 0 && turned_ >= maxangle)) return;
  float before = bulletAngle;
  float wanted = Utils::getAngle(follows_->position() - GetObject().Position());
  bulletAngle = MathVyx::MoveTowardsAngle(before, wanted, perangle);
  turned_ += Turned(before, bulletAngle);
  UpdateMoveDirection();
}

void Bullet3006::SetEndPos(Vec3 place, float offsetangle) {
  constexpr float kMore = 60;
  endpos = place;
  // An offset of 30 to either side allows 90 degrees in all. OnInit sets the limit to 0, so this
  // must be called after it or the bullet flies straight.
  maxangle = std::fabs(offsetangle) + kMore;
}
void Bullet3006::OnUpdate() {
  // Starts from -1, so the first frames may turn by 0, 1, 2 and 3 degrees, and the bend tightens.
  perangle += 1;
  if (currentrotateangle < maxangle) {
    float before = bulletAngle, wanted = Utils::getAngle(endpos - GetObject().Position());
    bulletAngle = MathVyx::MoveTowardsAngle(before, wanted, perangle);
    currentrotateangle += Turned(before, bulletAngle);
    // Once it points at the place it stops steering for good, or it would circle back after
    // passing.
    if (bulletAngle == wanted) maxangle = 0;
    UpdateMoveDirection();
  }
  Step(FrameDistance(), GameLogic::RoomScaleZ);
}

void BulletReturnBase::HitWall() {
  returns_ = true;
  PassWalls();
  mHitList.clear();
  PlayEffect(1008001);
  EntityBase* shooter = GetEntity();
  float more = shooter ? shooter->m_EntityData->attribute.WeaponRoundBackAttackPercent.Value() : 0;
  // A value of 0.2 passes on a ratio of 1.2; without a shooter or a bonus the attack stays as it
  // is.
  if (more > 0) mBulletTransmit.AddAttackRatio(1 + more);
}
void BulletReturnBase::OnUpdate() {
  constexpr float kCaught = 2;
  EntityBase* shooter = GetEntity();
  // Aims again in each frame, as the shooter may walk on meanwhile.
  if (returns_ && shooter) bulletAngle = Utils::getAngle(shooter->position() - GetObject().Position());
  UpdateMoveDirection();
  OnMove(FrameDistance());
  if (engine::Object* child = look.Child()) {
    roll_ += m_Data->RotateSpeed;
    rolls ? child->SetLocalEuler({roll_, 0, 0}) : child->SetLocalEuler({0, roll_, 0});
  }
  if (!returns_) return;
  // Being within 2 units counts as caught. A bullet whose shooter is gone ends here too, having
  // nobody to reach.
  if (!shooter || (shooter->position() - GetObject().Position()).Length() < kCaught) overDistance();
}

void BulletWeaveBase::OnInit() {
  straightpos = GetObject().Position();
  if (!turns) GetObject().SetLocalRotation({});
}
void BulletWeaveBase::OnSetArgs() {
  if (mArgs.empty()) return;
  // An argument replaces the template's swing time and width as well as the curve.
  onetime = 2.4f, movedis = 2.5f;
  curveId = engine::ToInt(double(mArgs[0]));
}
void BulletWeaveBase::OnUpdate() {
  // The remainder repeats the curve: with a swing of 1 second, 2.25 seconds reads it at 0.25.
  // onetime must not be 0.
  float step = FrameDistance(), part = std::fmod(LifeTime(), onetime) / onetime;
  float aside = Tables().Curve_curve().GetCurve(curveId).At(part) * movedis;
  straightpos += Vec3{moveX, 0, moveY * GameLogic::RoomScaleZ} * step;
  // The swing is added to the straight place, not to the last position, so it cannot pile up. The
  // range likewise counts only the straight way.
  GetObject().SetPosition(straightpos + Vec3{-moveY, 0, moveX} * aside);
  CurrentDistance += step;
  if (Distance <= CurrentDistance) overDistance();
}
