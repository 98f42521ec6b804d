/*
 * Keeps one velocity for an entity, sets it from stick reports and applies it in fixed steps.
 * OnMoveStart, OnMoving and OnMoveEnd drop reports for a dead entity or from another stick;
 * MoveStart and MoveEnd switch the move and its animation. moving_ says that a move runs, touched_
 * that its stick is still held, so a pause clears only the first. Init has to come before the
 * rest, which uses the owner that it stores.
 */
#include "battle/move_control.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/heading.h"
#include "engine/clock.h"
#include "engine/physics.h"
#include "media/sound_manager.h"
#include "ui/scroll_circle.h"

using engine::Object;
using engine::Vec3;

namespace {

// Height for each unit of z: a step of 0.5 rises 0.4. A step of -0.5 sinks 0.4 from a height of 1,
// but only 0.3 from a height of 0.3.
constexpr float kBridgeSlope = 0.8f;

bool IsMine(const JoyData& data) { return data.name == "MoveJoy"; }

// Whatever was raised on a bridge stands on the ground again. Only the first child, the hero, looks after itself.
void Ground(const Object& parent) {
  for (size_t i = 1; i < parent.Children().size(); ++i) {
    Object& one = *parent.Children()[i];
    if (Vec3 at = one.Position(); at.y != 0) one.SetPosition({at.x, 0, at.z});
  }
}

}  // namespace

void MoveControl::Init(EntityBase& entity) {
  m_Entity = &entity;
  entity.m_EntityData->attribute.OnMoveSpeedUpdate.Add({this, &MoveControl::OnMoveSpeedUpdate});
  OnInit();
}

// The first report of a held stick starts the move: its start alone says no direction yet.
void MoveControl::RegisterJoyEvent() {
  if (!listening_.Empty() || m_Entity->Type() != EntityType::Hero) return;
  listening_.Subscribe(ScrollCircle::On_JoyTouching, {this, &MoveControl::OnMoving});
  listening_.Subscribe(ScrollCircle::On_JoyTouchEnd, {this, &MoveControl::OnMoveEnd});
}

// --- what a stick says ---

void MoveControl::AIMoveStart(const JoyData& data) {
  // Repeated starts are dropped, or the move and animation events would go out again.
  if (!moving_) OnMoveStart(data);
}
void MoveControl::AIMoving(const JoyData& data) {
  // Unlike OnMoving itself, this can't start a move.
  if (moving_) OnMoving(data);
}
void MoveControl::AIMoveEnd(const JoyData& data) {
  if (moving_) OnMoveEnd(data);
}

void MoveControl::OnMoveStart(const JoyData& data) {
  if (!m_Entity->GetIsDead() && IsMine(data)) MoveStart(data.action);
}
void MoveControl::OnMoving(const JoyData& data) {
  if (m_Entity->GetIsDead() || !IsMine(data)) return;
  if (!moving_) OnMoveStart(data);
  // MoveEnd clears moving_, so this report moves nothing. After the attack the next report starts
  // the move anew.
  if (moving_ && m_Entity->m_AttackCtrl && m_Entity->m_AttackCtrl->GetAttacking()) MoveEnd();
  if (moving_) Moving(data);
}
void MoveControl::OnMoveEnd(const JoyData& data) {
  if (m_Entity->GetIsDead() || !IsMine(data)) return;
  // Cleared here and not in MoveEnd: it has to outlast a pause, or SetMoving could not take the
  // move up again.
  touched_ = false;
  m_Entity->OnMoveEvent(false);
  MoveEnd();
  if (m_Entity->IsSelf()) SoundManager::Get().StopWalk();
  m_Entity->m_AniCtrl->SetTouchMoveJoy(false);
  // MoveEnd clears the velocity only if a move was running; here it goes in any case.
  ResetRigidBody();
  MoveEndVirtual();
}
void MoveControl::SetMoving(bool moving) {
  if (!touched_ || moving == moving_) return;
  // MoveStart sets no velocity: that waits for the next stick report or change of speed.
  moving ? MoveStart("Run") : MoveEnd();
}

// --- a move ---

void MoveControl::MoveStart(std::string_view action) {
  moving_ = touched_ = true;
  m_Entity->OnMoveEvent(true);
  m_Entity->m_AniCtrl->SendEvent(action);
  if (m_Entity->IsSelf()) {
    if (GameLogic::Release()) GameLogic::Release()->Game().SetRunning();
    SoundManager::Get().PlayWalk();
  }
  m_Entity->m_AniCtrl->SetTouchMoveJoy(true);
  MoveStartVirtual();
}
void MoveControl::Moving(const JoyData& data) {
  m_JoyData = data;
  // The turn comes before the speed, which may be worked out from the current angle.
  if (m_Entity->m_AttackCtrl) m_Entity->m_AttackCtrl->RotateHero(data.angle);
  OnMoveSpeedUpdate();
  MovingVirtual(data);
}
void MoveControl::MoveEnd() {
  // A second call ends here, so Idle and the attack's callback go out once for each move.
  if (!std::exchange(moving_, false)) return;
  m_Entity->m_AniCtrl->SendEvent("Idle");
  if (m_Entity->m_AttackCtrl) m_Entity->m_AttackCtrl->MoveEndCallBack();
  ResetRigidBody();
}

// The hero goes where the stick points. The others go where they look, while they turn there.
void MoveControl::OnMoveSpeedUpdate() {
  // This also runs when the speed attribute changes, so a held move takes on the new speed without
  // a new report.
  if (!touched_ || !moving_ || m_Entity->m_State != EntityState::Normal) return;
  Vec3 way = m_JoyData.MoveDirection();
  // Only the direction comes from the angle; the length of the way is kept and still scales the
  // speed.
  if (!m_Entity->IsSelf() && m_Entity->m_AttackCtrl && m_JoyData._moveDirection == Vec3{}) {
    way = Vyx::Util::Utils::GetDirection(m_Entity->m_AttackCtrl->GetCurrentAngle()) * way.Length();
  }
  velocity_ = way * m_Entity->m_EntityData->GetSpeed();
}

// --- steps ---

void MoveControl::UpdateProgress() {
  if (m_Entity->GetIsDead()) return;
  // The push replaces the velocity in each step while this state lasts, with or without a stick.
  if (m_Entity->m_State == EntityState::Hitted) velocity_ = m_Entity->GetHittedDirection() * m_Entity->HittedV;
  if (!GameLogic::Release() || velocity_ == Vec3{}) return;
  Vec3 step = velocity_ * engine::Clock::Get().Delta();
  BodyMask* body = m_Entity->m_Body.get();
  if (body && body->GetObject().tag == "Monster") {
    step.y = 0;
  } else {
    // Up a bridge, and down again, but not into the ground when it is entered from above.
    if (OnBridge()) step.y = std::max(kBridgeSlope * step.z, std::min(0.f, -m_Entity->position().y));
    if (Object* parent = m_Entity->GetObject().Parent()) Ground(*parent);
  }
  m_Entity->SelfMoveBy(step);
  if (body) body->SetOrder();
}

// Five rays go down from 10 units above, one at the centre and four 0.3 to the sides. One tagged
// hit is enough, so an entity whose centre is just past the edge still counts as on the bridge.
bool MoveControl::OnBridge() const {
  constexpr float kAbove = 10, kDown = 100, kAround = 0.3f;
  uint32_t map = engine::Layers::Get().Mask({"Map"});
  Vec3 from = m_Entity->position() + Vec3{0, kAbove, 0};
  for (Vec3 beside : {Vec3{}, Vec3{-kAround, 0, 0}, Vec3{kAround, 0, 0}, Vec3{0, 0, -kAround}, Vec3{0, 0, kAround}}) {
    for (const engine::Hit& hit : engine::Physics::Get().Ray(from + beside, {0, -1, 0}, kDown, map)) {
      if (hit.object && hit.object->tag == "Map_Brage") return true;
    }
  }
  return false;
}
