/*
 * Sizes and places the hit boxes of bullets that fill an area. OnInit sets up the box and the
 * drawn line; later updates work out their reach from LifeTime, a curve or the nearest wall, and
 * beams and growing boxes hand the same length to both. Bullets that land or burst clear
 * bMoveEnable and leave the rest to timers set with After or to their own update, until they end.
 */
#include "weapons/bullets/area_bullets.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/layer_manager.h"
#include "core/heading.h"
#include "engine/collider.h"
#include "engine/physics.h"
#include "maps/room_map.h"
#include "media/sound_manager.h"
#include "tables/characters.h"
#include "tables/config.h"
#include "tables/registry.h"
#include "tables/weapons.h"
#include "weapons/bullets/bullet_manager.h"
#include "weapons/red_lines.h"

using engine::Axis;
using engine::Vec3;

namespace {

const engine::Curve& Curve(int row) { return Tables().Curve_curve().GetCurve(row); }

}  // namespace

BeamLineCtrl* BeamLineCtrl::Find(const BulletBase& bullet) {
  engine::Object* model = bullet.look.Model();
  return model ? model->GetBelow<BeamLineCtrl>() : nullptr;
}
void BeamLineCtrl::Reach(const BulletBase& bullet, float length) {
  Vec3 from = bullet.GetObject().Position();
  UpdateLine(from, from + Vyx::Util::Utils::GetDirection(bullet.bulletAngle) * length);
}
void BeamLineCtrl::SetWidth(float share) {
  if (line_) line_->width = share;
}
void BeamLineCtrl::SetAlpha(float alpha) {
  if (line_) line_->startColour.a = line_->endColour.a = alpha;
}

void BeamLineCtrl::Paint(bool danger) {
  constexpr float kWidth = 0.5f, kOurWidth = 0.17f, kOurMarks = 0.5f, kOurAlpha = 0.55f;
  if (!line_) return;
  line_->startWidth = line_->endWidth = danger ? kWidth : kOurWidth;
  line_->core = danger ? 0.45f : 0.2f;
  line_->startColour.a = line_->endColour.a = danger ? 1 : kOurAlpha;  // several pets cross the whole room with theirs
  line_->sorting = danger ? "Hit" : "BulletEffect";
  line_->order = danger ? 0 : -14;
  for (auto& mark : {startMark_, endMark_}) {
    if (mark) mark->SetLocalScale(Vec3{1, 1, 1} * (danger ? 1 : kOurMarks));
  }
}

// --- beams ---

void BulletBeamBase::OnInit() {
  line_ = BeamLineCtrl::Find(*this);
  range_ = length;
  CheckBulletLength();
  UpdateLineWidth();
}
// Has to come after OnInit, which sets the range back to length. Without a shooter the attack
// stays as it was.
void BulletBeamBase::InitData(float range, float hitratio) {
  range_ = range;
  if (EntityBase* shooter = GetEntity()) {
    mBulletTransmit.SetAttack(engine::ToLong(float(shooter->m_EntityData->GetAttackBase()) * hitratio));
  }
  CheckBulletLength();
}
void BulletBeamBase::OnUpdate() {
  if (turn != 0) {
    bulletAngle += turn;
    UpdateMoveDirection();
  }
  CheckBulletLength();
  UpdateLineWidth();
}
void BulletBeamBase::CheckBulletLength() {
  constexpr float kLongest = 100;
  const LayerManager& layers = LayerManager::Get();
  Vec3 from = GetObject().Position(), way = Vyx::Util::Utils::GetDirection(bulletAngle);
  float reach = range_;
  // A range above 0 is taken as it is, and no wall shortens it. Otherwise a ray looks for outer
  // walls, and for stones unless the bullet passes through walls; with no hit the beam is 100
  // long.
  if (reach <= 0) {
    bool over = m_Data->bThroughInsideWall() || m_Data->bThroughWall();
    uint32_t walls = 1u << layers.MapOutWall | (over ? 0 : 1u << layers.Stone);
    auto hits = engine::Physics::Get().Ray(from, way, kLongest, walls);
    reach = hits.empty() ? kLongest : hits[0].distance;
  }
  SetBoxLength(Box(), reach);
  if (line_) line_->Reach(*this, reach);
}
void BulletBeamBase::UpdateLineWidth() {
  constexpr float kTime = 0.2f;
  // Widens over the first 0.2 s and narrows over the last. With an AliveTime of 1000 ms the share
  // is 0.5 at 0.1 s, 1 at 0.5 s and 0.5 again at 0.9 s. The box keeps its width.
  float time = LifeTime(), left = float(m_Data->AliveTime) / 1000 - time;
  if (line_) line_->SetWidth(std::clamp(std::min(time, left) / kTime, 0.f, 1.f));
}

// --- sweeps and growing boxes ---

void BulletSweepBase::OnInit() { OnUpdate(); }
void BulletSweepBase::OnUpdate() {
  float time = LifeTime();
  if (time >= (endtime > 0 ? endtime : playtime)) return overDistance();
  // With the defaults the box is 5.9 ahead after 0.125 s if no wall is nearer. When endtime is
  // longer than playtime, it waits at the far end.
  float ahead = UntilWall(std::min(time / playtime, 1.f) * centerz);
  if (engine::BoxCollider* box = Box()) box->SetCentre(With(box->Centre(), Axis::Z, ahead));
  if (look.Child()) look.Child()->SetLocalPosition({0, 0, ahead});
}
void BulletSweepBase::OnDeInit() {
  if (sides == 0) return;
  Vec3 end = GetObject().Position() + Vec3{moveX, 0, moveY} * UntilWall(centerz);
  for (float side : {90.f, -90.f}) GameLogic::CreateBullet(Whose(), sides, end, bulletAngle + side);
}

void BulletGrowBase::UpdateBullet() {
  BulletBase::UpdateBullet();
  // The base's update may have ended the bullet in this very frame, and then its box is left
  // alone.
  if (GetInit() && !Ended()) UpdateBox();
}
void BulletGrowBase::OnInit() {
  line_ = BeamLineCtrl::Find(*this);
  if (line_) line_->SetWidth(1);
  UpdateBox();
}
void BulletGrowBase::UpdateBox() {
  float length = UntilWall(Curve(100019).At(std::min(LifeTime() / maxtime, 1.f)) * MaxLength);
  SetBoxLength(Box(), length);
  if (line_) line_->Reach(*this, length);
  mHitList.clear();
}

void BulletFadeBase::OnInit() {
  constexpr float kHits = 0.2f;
  line_ = BeamLineCtrl::Find(*this);
  float reach = UntilWall(length);
  SetBoxLength(Box(), reach);
  if (line_) line_->SetWidth(1), line_->Reach(*this, reach);
  BoxEnable(false);
  // With time at 1 the box wakes after 0.2 s, while the line shows from the start.
  After(time * kHits, {this, [this] { BoxEnable(true); }});
  OnUpdate();
}
void BulletFadeBase::OnUpdate() {
  if (line_) line_->SetAlpha(Curve(100024).At(LifeTime() / time));
}

void BulletBarBase::OnUpdate() {
  BulletBase::OnUpdate();
  if (!GetInit() || Ended()) return;
  // At half of maxtime with a maxWidth of 2, x is 1: the box is 1.4 wide, balls included, and
  // these stand at -0.5 and 0.5.
  SetBoxX(LifeTime() / maxtime * maxWidth);
  if (spin != 0) GetObject().SetEuler({0, GetObject().Euler().y + spin, 0});
}
void BulletBarBase::SetBoxX(float x) {
  constexpr float kBalls = 0.4f;
  x = std::min(x, maxWidth);
  if (engine::BoxCollider* box = Box()) box->SetSize(With(box->Size(), Axis::X, x + kBalls));
  engine::Object* child = look.Child();
  if (!child) return;
  if (!line_) line_ = child->Find("line"), left_ = child->Find("left"), right_ = child->Find("right");
  if (line_) line_->SetLocalScale(With(line_->LocalScale(), Axis::X, x / 2));
  if (left_) left_->SetLocalPosition({-x / 2, 0, 0});
  if (right_) right_->SetLocalPosition({x / 2, 0, 0});
}

// --- what lands ---

void BulletPatchBase::OnInit() {
  BulletParabolaBase::OnInit();
  if (fire) fire->SetActive(false);
}
void BulletPatchBase::ParabolaOver() {
  constexpr float kDiesDown = 0.4f;
  float time = float(m_Data->AliveTime) / 1000;
  GetObject().SetRotation({});
  GetObject().SetPosition(With(GetObject().Position(), Axis::Y, 0));
  bMoveEnable = false;
  look.BulletModelShow(false);
  if (fire) fire->SetActive(true);
  BoxEnable(true);
  // Both times count from the landing. With an AliveTime of 3000 ms the box goes off after 2.6 s
  // and the bullet ends at 3 s, so the last flames hit nobody.
  After(time - kDiesDown, {this, [this] { BoxEnable(false); }});
  EndAfter(time);
}

// --- bombs ---

constexpr const char *kWarns = "Game/PrevEffect/prev_cross", *kBurns = "Game/PrevEffect/blast_cross";

void BulletCrossBase::Warn(Vec3 place) {
  mark_.Show(kWarns, place);
  mark_.Reach(MaxColliderSize / 2);
}
void BulletCrossBase::OnInit() {
  BulletParabolaBase::OnInit();
  burst_ = -1;
  BoxEnable(false);
  SetReach(0);
}
// The first call only starts the burst, and later ones do nothing. The end comes from
// UpdateBullet, which names the base's overDistance, because a plain call would land here again
// and return.
void BulletCrossBase::overDistance() {
  if (burst_ >= 0) return;
  burst_ = LifeTime();
  bMoveEnable = false;
  PlayEffect(effect);
  // Without a rotation the two boxes lie along the x and z axes, whichever way the bomb was
  // thrown.
  GetObject().SetRotation({});
  if (look.Child()) look.Child()->SetActive(false);
  look.ShadowShow(false);
  BoxEnable(true);
  mark_.Show(kBurns, GetObject().Position());
}
void BulletCrossBase::UpdateBullet() {
  BulletParabolaBase::UpdateBullet();
  if (burst_ < 0 || !GetInit() || Ended()) return;
  // Half of BombTime gives 0.5: with the default size of 11 the arms are 5.5 from end to end, and
  // the mark reaches 2.75 from the middle.
  float part = (LifeTime() - burst_) / BombTime;
  SetReach(part * MaxColliderSize);
  mark_.Reach(part * MaxColliderSize / 2);
  if (part < 1) return;
  mark_.Hide();
  BulletParabolaBase::overDistance();
}

void BulletCrossBase::SetReach(float length) {
  if (BoxCount() != 2) return;
  Box(0)->SetSize({length, 1, 1});
  Box(1)->SetSize({1, 1, length});
}

void BulletBombRun::OnInit() {
  constexpr int kReach = 5;
  BulletCrossBase::OnInit();
  // OnOverDistance hands back the place by the bomb's position, so the bomb must not be moved in
  // between.
  GameLogic::Map().BombRun().BombRun_Use(GetObject().Position(), kReach);
  After(DelayTime, {this, &BulletBombRun::overDistance});
}
// Monsters there are as weak everywhere. Heroes have grown: they feel a fifth of what spikes do, as in the first
// chapter.
int64_t BulletBombRun::DamageTo(const EntityBase& target) const {
  const int64_t damage = BulletCrossBase::DamageTo(target);
  // A hero takes at least a fifth of the trap's hit: with a hit of 400, a damage of 30 becomes 80,
  // while 100 stays 100.
  return target.IsSelf() ? std::max(damage, GameConfig::MapGood().GetTrapHit() / 5) : damage;
}
void BulletBombRun::OnOverDistance() { GameLogic::Map().BombRun().BombRun_Cache(GetObject().Position()); }

void BulletBombDodge::OnInit() {
  // Without a call of SetEndPos it falls straight down.
  endpos_ = With(GetObject().Position(), Axis::Y, 0);
  height_ = GetObject().Position().y;
  addspeed_ = 1;
  BoxEnable(false);
}
void BulletBombDodge::SetEndPos(Vec3 endpos) {
  endpos_ = endpos;
  mark_.Show(kWarns, endpos);
  mark_.Reach(BlastMark::kFar);
}
void BulletBombDodge::OnUpdate() {
  constexpr float kFaster = 1.05f, kSmallest = 0.3f, kLanded = 0.1f;
  if (!bMoveEnable) return;
  addspeed_ *= kFaster;
  Vec3 way = endpos_ - GetObject().Position();
  // The step is capped at what is left, so it cannot overshoot. The factor grows by 5 % a frame,
  // to about 1.63 after ten.
  float left = way.Length(), step = std::min(FrameDistance() * addspeed_, left);
  if (left > 0) GetObject().SetPosition(GetObject().Position() + way * (step / left));
  // The shadow grows from 0.3 at the starting height through 0.65 halfway to 1 on the floor. A
  // start below 1 counts as 1, which also avoids a division by zero.
  look.ScaleShadow(kSmallest + (1 - kSmallest) * (1 - GetObject().Position().y / std::max(height_, 1.f)));
  if (left - step > kLanded) return;
  // Also keeps later frames from getting here and setting a second timer.
  bMoveEnable = false;
  After(DelayTime, {this, &BulletBombDodge::overDistance});
}
void BulletBombDodge::OnOverDistance() {
  constexpr int kBurst = 1005015, kBlastSound = 2301003;
  PlayEffect(kBurst);
  SoundManager::Get().PlayBulletDead(kBlastSound, GetObject().Position());
  if (look.Child()) look.Child()->SetActive(false);
  mark_.Hide();
  Vec3 from = With(GetObject().Position(), Axis::Y, 0);
  for (int i = 0; i < 4; ++i) {
    BulletBase* line = GameLogic::CreateBullet(Whose(), DivideID, from, float(i) * 90, true);
    // The lines go out at 0, 90, 180 and 270 degrees; if one cannot be made, the rest are not
    // tried.
    if (!line) return;
    line->SetTarget(nullptr);
    line->mBulletTransmit.SetAttack(mBulletTransmit.attack);
  }
}
