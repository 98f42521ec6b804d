/*
 * Moves bullets along ways worked out here and shows on the floor where some of them come down.
 * The slope, call and fast-slow bullets replace the base update with their own step, while the
 * offset bullet adds a sideways drift after it. The parabola leaves the flight to the base, giving
 * it a range and a height. BlastMark holds one floor effect for its owner, which hides it again in
 * OnDeInit.
 */
#include "weapons/bullets/path_bullets.h"

#include "battle/entity_call_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/chance.h"
#include "core/updater.h"
#include "engine/collider.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tables/weapons.h"
#include "weapons/bullets/bullet_manager.h"
#include "weapons/red_lines.h"

using engine::Axis;
using engine::Vec3;
using Vyx::Util::Updater;

namespace {

constexpr float kArrived = 0.1f;

const engine::Curve& Curve(int row) { return Tables().Curve_curve().GetCurve(row); }

// Returns the goal itself once the step reaches it, so nothing overshoots. From 10 units away a
// step of 3 covers three tenths of the way.
Vec3 Towards(Vec3 from, Vec3 to, float step) {
  Vec3 way = to - from;
  float length = way.Length();
  return length <= step || length == 0 ? to : from + way * (step / length);
}

}  // namespace

void SetBoxLength(engine::BoxCollider* box, float length) {
  if (!box) return;
  box->SetSize(With(box->Size(), Axis::Z, length));
  // The centre moves with the size so that the near end stays at the bullet: a length of 7 puts it
  // at 3.5.
  box->SetCentre(With(box->Centre(), Axis::Z, length / 2));
}

void BulletSlopeBase::OnUpdate() {
  Vec3 at = Towards(GetObject().Position(), endpos, FrameDistance());
  GetObject().SetPosition(at);
  if ((endpos - at).Length() < kArrived) overDistance();
}

void BulletCallBase::SetEndPos(Vec3 place) {
  // The way is measured from where the bullet is now, so it must be in place before this call.
  startpos = straightpos = GetObject().Position();
  endpos = place;
  mark_.Show("Game/PrevEffect/prev_circle", place);
}
void BulletCallBase::OnUpdate() {
  constexpr float kHeight = 2;
  // The straight way is kept apart from the arc, so the added height never enters the next step.
  // After 2 of 8 units the curve is read at 0.25 and its value doubled. A way of no length counts
  // as complete, with no height.
  straightpos = Towards(straightpos, endpos, FrameDistance());
  float whole = (endpos - startpos).Length();
  float part = whole > 0 ? (straightpos - startpos).Length() / whole : 1;
  float height = whole > 0 ? Curve(100002).At(part) * kHeight : 0;
  Vec3 at = straightpos + Vec3{0, height, 0};
  GetObject().SetPosition(at);
  // The raised place is compared, so the curve has to come back down near 0 at its end for the
  // bullet to arrive.
  if ((endpos - at).Length() < kArrived) overDistance();
}
void BulletCallBase::OnOverDistance() {
  EntityBase* shooter = GetEntity();
  // Nobody is summoned when the shooter is gone, is of another kind or has no AI.
  auto* monster = shooter ? engine::Cast<EntityCallBase>(shooter) : nullptr;
  if (monster && monster->GetAI()) monster->GetAI()->CallOne(endpos, bShowCallEffect);
}

void BlastMark::Show(const char* path, Vec3 place) {
  // Gives back the earlier effect first, so one BlastMark never holds two.
  Hide();
  object_ = GameLogic::EffectGet(path);
  if (object_) object_->SetPosition(With(place, Axis::Y, 0));
}
void BlastMark::Reach(float length) {
  constexpr float kFire = 0.4f;
  if (!object_) return;
  for (auto* line : object_->GetAllBelow<BulletRedLineCtrl>()) {
    line->UpdateLine(length < kFar, kFire, length);
  }
}
void BlastMark::Hide() { GameLogic::EffectCache(std::exchange(object_, {}).get()); }

void BulletParabolaBase::SetTarget(EntityBase* entity, int size) {
  BulletBase::SetTarget(entity, size);
  // The upper bound is lifted to PosOffsetMin if it is set lower. A target 3 units away with no
  // offset and a leastRange of 5 gives a throw of 5.
  float distance = PosFromStart2Target + GameLogic::Random(PosOffsetMin, std::max(PosOffsetMin, PosOffsetMax));
  ThrowFor(std::max(distance, leastRange));
  // Bullets friendly to GameLogic::Self() fly without a warning.
  if (IsFriendOf(GameLogic::Self())) return;
  Warn(GetObject().Position() + Vec3{moveX, 0, moveY} * (m_Data->Ballistic == 2 ? PosFromStart2Target : 0));
}
void BulletParabolaBase::Warn(Vec3 place) {
  if (onlyLanding) mark_.Show("Game/PrevEffect/prev_circle", place);
}
void BulletParabolaBase::UpdateBullet() {
  BulletBase::UpdateBullet();
  if (!GetInit() || Ended() || !bMoveEnable) return;
  Speed += acceleration;
  if (spin != 0 && look.Child()) look.Child()->SetLocalEuler({0, 0, look.Child()->LocalEuler().z + spin});
}

void BulletFastSlowBase::OnUpdate() {
  time += Updater::delta();
  float step = FrameDistance();
  // The curve adds to the normal step: a value of 0.5 with a ratio of 4 makes it three times as
  // long, and 0 leaves it as it is.
  step += step * speedratio * Curve(100006).At(time / alltime);
  UpdateMoveDirection();
  Step(step, GameLogic::RoomScaleZ);
}

void BulletFlyOffsetBase::OnUpdate() {
  BulletBase::OnUpdate();
  float left = std::fabs(offsetposx) - offsetcurrent;
  if (left <= 0 || !GetInit()) return;
  // The last step is cut to what is left, so the drift stops exactly at offsetposx. Progress is
  // counted without a sign; the side is chosen below.
  float step = std::min(std::fabs(speed) * Updater::delta(), left);
  offsetcurrent += step;
  float side = offsetposx >= 0 ? step : -step;
  GetObject().SetPosition(GetObject().Position() + Vec3{-moveY, 0, moveX} * side);
}

void BulletFireLineBase::OnUpdate() {
  float time = LifeTime();
  // With the default values the box is 3.5 long after 0.15 seconds, 7 from 0.3 on, and 0 from 0.8
  // on. The base update is not called, so the line does not travel.
  SetBoxLength(Box(), time < endtime ? MaxLength * std::min(time / maxtime, 1.f) : 0);
}
