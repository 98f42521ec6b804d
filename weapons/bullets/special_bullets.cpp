/*
 * Holds the behaviour of bullets that differ from the rest in small ways: random throws, dives,
 * falls, late starts, rebounds and closing clips. Most of it hangs on the base's hooks, with
 * OnInit putting back what an earlier flight changed, such as alpha or the pose of a clip. The
 * dive and fall bullets replace the base update and therefore decide themselves when they are
 * over. The two Ctrl components at the end only animate: they add up their own time and derive the
 * look from it in each FrameStep.
 */
#include "weapons/bullets/special_bullets.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/updater.h"
#include "engine/clip_player.h"
#include "engine/clock.h"
#include "engine/graphics/sprite_renderer.h"

using engine::Axis;
using engine::Object;
using engine::Vec2;
using engine::Vec3;

namespace {

float Between(Vec2 bounds) { return GameLogic::Random(bounds.x, bounds.y); }

void SetAlpha(Object* parent, float alpha) {
  if (!parent) return;
  for (auto* sprite : parent->GetAllBelow<engine::SpriteRenderer>()) sprite->colour.a = alpha;
}

}  // namespace

void BulletFlingBase::OnInit() {
  // Multiplies what is there, so Speed must hold its plain value again before each start.
  Speed *= Between(speedRatio);
  // The parabola's own OnInit is not called, so peak takes the place of MaxHeight.
  Parabola_MaxHeight = Between(peak);
  float distance = Between(range);
  EntityBase* shooter = GetEntity();
  EntityBase* target = aimed && shooter ? GameLogic::FindTarget(*shooter) : nullptr;
  // With a target 5 units away, a range of 3 to 7 becomes 8 to 12. Without one the range counts
  // from the bullet alone.
  if (target) distance += (target->position() - shooter->position()).Length();
  ThrowFor(distance);
  float size = Between(scale);
  GetObject().SetLocalScale(Vec3{1, 1, 1} * size);
  look.UpdateTrailWidthScale(size);
}

void BulletDiveBase::OnUpdate() {
  constexpr float kFurthest = 100;
  float step = Speed * Vyx::Util::Updater::delta();
  Vec3 at = GetObject().Position() + GetObject().Forward() * step;
  GetObject().SetPosition(at);
  CurrentDistance += step;
  // The distance limit ends a bullet that flies level or upward and would never get below the
  // floor.
  if (at.y < 0 || CurrentDistance > kFurthest) overDistance();
}

void BulletFallBase::OnUpdate() {
  Vec3 at = GetObject().Position() - Vec3{0, FrameDistance(), 0};
  GetObject().SetPosition(at);
  // The height is not cut at the floor: from 0.2 with a step of 0.5 the bullet ends at -0.3.
  if (at.y <= 0) overDistance();
}

void BulletLateBase::OnInit() {
  if (ahead != 0) OnMove(ahead);
  Fade();
}
void BulletLateBase::OnUpdate() {
  Fade();
  if (LifeTime() > delay) BulletBase::OnUpdate();
}
void BulletLateBase::Fade() {
  // The window runs past the delay so that a later frame can still set the full alpha. With a
  // delay of 1, alpha is 0.5 at half a second and 1 from one second to one and a half; then the
  // sprites are left alone. A delay of 0 goes straight to 1 without dividing.
  if (fadesIn && LifeTime() <= delay * 1.5f) SetAlpha(look.Child(), delay > 0 ? std::min(LifeTime() / delay, 1.f) : 1);
}

void Bullet8003::HitWall() {
  if (!bMoveEnable) return;
  PlayEffect(1408003);
  Catapult();
}
// OnInit passes 1 here, which makes a bullet visible again after it has faded.
void Bullet8003::OnCatapult(float alpha) { SetAlpha(look.Child(), alpha); }
Object& Bullet8003::GetTrailAttParent() {
  Object* node = look.Child() ? look.Child()->FindDeep("trailattparent") : nullptr;
  return node ? *node : GetObject();
}

void Bullet1001::AwakeInit() {
  ani_ = GetObject().GetBelow<engine::ClipPlayer>();
  wave_ = GetObject().Find("wave"), dilie_ = GetObject().Find("dilie");
  // The pose is stored once, before any clip has moved the object; OnInit returns to it for each
  // flight.
  if (ani_) startPos = ani_->GetObject().LocalPosition(), startrota = ani_->GetObject().LocalRotation();
}
void Bullet1001::OnInit() {
  if (dilie_) dilie_->SetActive(false);
  if (!ani_) return;
  ani_->GetObject().SetLocalPosition(startPos);
  ani_->GetObject().SetLocalRotation(startrota);
  // The player stays off until Play switches it on at an end or a hit.
  ani_->SetEnabled(false);
}
void Bullet1001::Play(const char* suffix) {
  if (!ani_) return;
  ani_->SetEnabled(true);
  ani_->Play(ClassName + suffix);
}
void Bullet1001::OnOverDistance() {
  Play("");
  if (dilie_) dilie_->SetActive(true);
}
void Bullet1001::OnDeInit() {
  if (ani_) ani_->SetEnabled(false);
}
void Bullet1001::BoxEnable(bool enable) {
  BulletBase::BoxEnable(enable);
  // The wave follows the box, so whoever switches the box also switches what is seen of it.
  if (wave_) wave_->SetActive(enable);
}

// --- parts of what bullets look like ---

void Bullet1021_01Ctrl::FrameStep() {
  constexpr float kHeight = 15, kGrows = 0.3f;
  if (!child) return;
  time_ += engine::Clock::Get().Delta();
  // Below downtime the share is held at 0 and the child hangs at 15. At 1.3 seconds it is halfway,
  // at 7.5, and at 1.4 it is down and hidden. alltime must be greater than downtime, as their
  // difference divides.
  float fallen = std::clamp((time_ - downtime) / (alltime - downtime), 0.f, 1.f);
  child->SetActive(fallen < 1);
  child->SetLocalPosition({0, 0, (1 - fallen) * kHeight});
  child->SetLocalScale(Vec3{1, 1, 1} * std::min(time_ / kGrows, 1.f));
}

void Bullet1083Ctrl::FrameStep() {
  constexpr float kUp = 0.1f, kStands = 0.2f, kGone = 0.2f;
  time_ += engine::Clock::Get().Delta();
  if (hit) hit->SetActive(time_ >= kUp);
  // The bolt reaches full height at 0.1 seconds, stands until 0.3 and is gone at 0.5; at 0.4 it
  // has half its width.
  float thin = std::clamp((time_ - kUp - kStands) / kGone, 0.f, 1.f);
  if (lightning) lightning->SetLocalScale({1 - thin, std::min(time_ / kUp, 1.f), 1});
}
