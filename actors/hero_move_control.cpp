/*
 * Passes the start, course and end of a stick's pull on to the hero, and shows, moves and hides
 * the mark meanwhile; a hero without a mark moves all the same.
 */
#include "actors/hero_move_control.h"

#include "actors/entity_hero.h"
#include "battle/doors.h"
#include "battle/game_logic.h"
#include "core/ask.h"

using engine::Vec3;

// The cast is unchecked: this control must belong to an EntityHero.
EntityHero& MoveControlHero::Hero() const { return static_cast<EntityHero&>(*m_Entity); }

void MoveControlHero::OnInit() {
  footDirection_ = Hero().FootDirection ? Hero().FootDirection->Find("Direction") : nullptr;
  if (footDirection_) footDirection_->SetActive(false);
}
void MoveControlHero::MoveStartVirtual() {
  if (footDirection_) footDirection_->SetActive(true);
  core::Ask<battle::Room>().PlayerMove();
  Hero().DoMoveStart();
}
void MoveControlHero::MovingVirtual(const JoyData& data) {
  constexpr float kFullPull = 60;  // of the stick
  Vec3 way = data.direction;
  way.z /= GameLogic::RoomScaleZ;
  way.y = 0;
  if (footDirection_) {
    // A pull of 30 sets the mark half as far out as one of 60.
    footDirection_->SetLocalPosition(way * (data.length / kFullPull));
    footDirection_->SetLocalEuler({0, data.angle, 0});
  }
  Hero().DoMoving(data);
}
void MoveControlHero::MoveEndVirtual() {
  if (footDirection_) footDirection_->SetActive(false);
  Hero().DoMoveEnd();
}
