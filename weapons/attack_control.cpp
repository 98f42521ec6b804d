#include "weapons/attack_control.h"

#include "battle/doors.h"
#include "battle/entity_base.h"
#include "core/heading.h"
#include "core/updater.h"

using Vyx::Util::Updater;
namespace MathVyx = Vyx::Util::MathVyx;
namespace Utils = Vyx::Util::Utils;

void AttackControl::RotateHero(float angle) {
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

// Compared as they are: a turn over 360 is over when it has arrived.
bool AttackControl::RotateOver() {
  if (std::fabs(updateangley_ - rotateAngle_) >= 1) return false;
  updateangley_ = Utils::getAngle(direction_);
  Show();
  return true;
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
  Show();
}

// The model turns, the object stays as it is: what moves it and pushes it knows no headings.
void AttackControl::Show() {
  if (!m_Entity->Child) return;
  m_Entity->Child->SetLocalEuler({0, updateangley_, 0});
  m_Entity->eulerAngles = m_Entity->Child->Euler();
}
