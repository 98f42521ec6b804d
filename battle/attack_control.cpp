/*
 * Turns an entity towards a wanted heading and begins its attacks. RotateHero sets the wanted
 * angle, UpdateProgress brings the present one nearer by the entity's turning speed, and Show puts
 * it on the model. LookAlong lays a second angle over that for a glance, which leaves the heading
 * alone. A press of the attack stick asks for the wind-up, gives the weapon its target, turns the
 * hero and stops its movement.
 */
#include "battle/attack_control.h"

#include "battle/doors.h"
#include "battle/entity_base.h"
#include "core/ask.h"
#include "core/heading.h"
#include "core/updater.h"
#include "ui/scroll_circle.h"

using Vyx::Util::Updater;
namespace MathVyx = Vyx::Util::MathVyx;
namespace Utils = Vyx::Util::Utils;

void AttackControl::RotateHero(float angle) {
  // fmod keeps the sign: 450 becomes 90, but -90 stays -90.
  rotateAngle_ = std::fmod(angle, 360.f);
  direction_ = Utils::GetDirection(angle);
}
void AttackControl::RotateHero(const EntityBase& toward) {
  RotateHero(Utils::getAngle(toward.position() - m_Entity->position()));
}
void AttackControl::SetRotate(float angle) {
  direction_ = Utils::GetDirection(angle);
  updateangley_ = rotateAngle_ = angle;
  Show();
}

void AttackControl::RotateUpdate(const EntityBase* target) {
  if (!target || target->GetIsDead() || (m_Entity->m_MoveCtrl && m_Entity->m_MoveCtrl->GetMoving())) return;
  m_JoyData.UpdateDirectionByAngle(Utils::getAngle(target->position() - m_Entity->position()));
  RotateHero(m_JoyData.angle);
}

// Compared as they are: a turn over 360 is over when it has arrived.
bool AttackControl::RotateOver() {
  if (std::fabs(updateangley_ - rotateAngle_) >= 1) return false;
  updateangley_ = Utils::getAngle(direction_);
  Show();
  return true;
}

void AttackControl::RegisterJoyEvent() {
  if (!listening_.Empty() || m_Entity->Type() != EntityType::Hero) return;
  listening_.Subscribe(ScrollCircle::On_JoyTouchStart, {this, &AttackControl::OnMoveStart});
}

void AttackControl::OnMoveStart(const JoyData& data) {
  // Sticks share one event, so the name tells them apart.
  if (data.name != m_JoyData.name) return;
  m_Entity->m_AniCtrl->SendEvent("AttackPrev");
  if (m_Entity->m_Weapon) m_Entity->m_Weapon->SetTarget(m_Entity->GetHatredTarget());
  RotateHero(data.angle);
  if (m_Entity->m_MoveCtrl) m_Entity->m_MoveCtrl->SetMoving(false);
}

bool AttackControl::GetAttacking() const {
  const AnimatorBase& body = *m_Entity->m_AniCtrl;
  return body.IsCurrentState("AttackPrev") || body.IsCurrentState("AttackEnd");
}

void AttackControl::UpdateProgress() {
  if (!canRotate_ || m_Entity->GetIsDead() || m_Entity->m_EntityData->IsDizzy()) return;
  if (core::Ask<battle::Guide>().NeedShowBossInfo()) return;
  float speed = float(m_Entity->m_EntityData->attribute.RotateSpeed.Value());
  updateangley_ = MathVyx::MoveTowardsAngle(updateangley_, rotateAngle_, Updater::delta() * speed);
  if (glances_) Glance(Updater::delta() * speed);
  Show();
}

// Who aims looks at whom it will hit. Its heading, which weapons go by, follows with the shot.
void AttackControl::LookAlong(float angle) {
  // A new glance starts from the present heading; shown_ may still hold the angle of an earlier
  // one.
  if (!std::exchange(glances_, true)) shown_ = updateangley_;
  looks_ = true, look_ = angle;
}
void AttackControl::Glance(float step) {
  // A request holds for one frame: without a new LookAlong the shown angle goes back towards the
  // wanted heading, and the glance ends only when both angles have arrived there.
  bool back = !std::exchange(looks_, false);
  shown_ = MathVyx::MoveTowardsAngle(shown_, back ? rotateAngle_ : look_, step);
  if (back && updateangley_ == rotateAngle_ && shown_ == rotateAngle_) glances_ = false;
}

// The model turns, the object stays as it is: what moves it and pushes it knows no headings.
void AttackControl::Show() {
  if (!m_Entity->Child) return;
  m_Entity->Child->SetLocalEuler({0, updateangley_, 0});
  // Read between the two turns, so that eulerAngles carries the heading and not the glance.
  m_Entity->eulerAngles = m_Entity->Child->Euler();
  if (glances_) m_Entity->Child->SetLocalEuler({0, shown_, 0});
}
