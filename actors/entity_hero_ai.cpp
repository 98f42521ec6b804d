/*
 * Runs a hero without a player, in short dashes with stands between them. UpdateMove steers by a
 * made-up stick until the dash's time is over, then stops and sets bAttack_. The weapon's
 * callback, OnAttackStartEnd, starts the next dash, so the two take turns. RandomMove chooses
 * heading and duration, and RandomJoyAngle bends the path.
 */
#include "actors/entity_hero_ai.h"

#include "ai/ai_hero_attack_control.h"
#include "ai/classes.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/chance.h"
#include "core/math_vyx.h"
#include "core/updater.h"
#include "maps/room_map.h"
#include "tables/characters.h"

using GameLogic::Random;
using Vyx::Util::Updater;

namespace {

struct Range {
  float from, to;
};

// Headings that lead away from the edges of the room that a cell lies at.
Range Away(Cell at, Cell last) {
  bool far = at.y == 0, near = at.y == last.y;
  if (at.x == 0) return far ? Range{90, 180} : near ? Range{0, 90} : Range{0, 180};
  if (at.x == last.x) return far ? Range{180, 270} : near ? Range{270, 360} : Range{180, 360};
  // Heading 0 leads to row 0 and 90 to higher columns. The near edge starts at -90 so that its
  // range stays in one piece across 0.
  return near ? Range{-90, 90} : far ? Range{90, 270} : Range{0, 360};
}

}  // namespace

void EntityHeroAI::OnInit() {
  GameLogic::Release()->Entity().Add(*this);
  m_MoveCtrl = engine::MakeOwn<MoveControl>();
  m_MoveCtrl->Init(*this);
  m_AttackCtrl = engine::MakeOwn<AIHeroAttackControl>();
  m_AttackCtrl->Init(*this);
  m_EntityData->HittedInterval = 0.5f;
  m_AttackCtrl->SetRotate(0);
  mJoyData_.name = "MoveJoy";
  mJoyData_.action = "Run";
}

void EntityHeroAI::StartInit() {
  InitWeapon(m_Data->WeaponID);
  Cell size{GameLogic::Map().Width(), GameLogic::Map().Height()};
  // Must be known before RandomMove, which compares the hero's cell with it.
  last_ = {size.x - 1, size.y - 1};
  RandomMove();
  m_Weapon->OnAttackStartEndAction = {this, &EntityHeroAI::OnAttackStartEnd};
  m_AIBase_ = MakeHeroMind();
  if (m_AIBase_) m_AIBase_->Init(*this);
}

void EntityHeroAI::OnDeInitLogic() {
  // Emptied before DeInit, so a second call finds nothing to end.
  if (auto ai = std::exchange(m_AIBase_, nullptr)) ai->DeInit();
}

void EntityHeroAI::UpdateProcess(float delta) {
  EntityBase::UpdateProcess(delta);
  if (GetIsDead()) return;
  m_AttackCtrl->UpdateProgress();
  UpdateMove();
}

void EntityHeroAI::UpdateMove() {
  if (Updater::AliveTime() - mMoveTime_ > mNextMoveMaxTime_) {
    if (!std::exchange(bAttack_, true)) m_MoveCtrl->OnMoveEnd();  // stands, and may attack
    return;
  }
  CheckEdgeReached();
  RandomJoyAngle();
  // Added at each update, so a turn adds up: 3 degrees over six updates bend the path by 18.
  mMoveStartAngle_ += mJoyTurnAngle_;
  mJoyData_.UpdateDirectionByAngle(mMoveStartAngle_);
  m_MoveCtrl->OnMoving(mJoyData_);
}

void EntityHeroAI::OnAttackStartEnd() {
  m_MoveCtrl->OnMoveStart(mJoyData_);
  RandomMove();
  bAttack_ = false;
}

// A new direction, and a new run when the last one is over.
void EntityHeroAI::RandomMove() {
  float now = Updater::AliveTime();
  // When an edge calls for a new heading in mid-dash, time is left and the duration stays as it
  // was.
  if (mNextMoveMaxTime_ - (now - mMoveTime_) <= 0) {
    mMoveTime_ = now;
    // About four dashes in five are short.
    mNextMoveMaxTime_ = Random(0, 100) < 80 ? Random(0.3f, 0.6f) : Random(0.6f, 1.f);
  }
  Range range = Away(GameLogic::Map().GetRoomXY(position()), last_);
  mMoveStartAngle_ = Random(range.from, range.to);
}

void EntityHeroAI::CheckEdgeReached() {
  Cell now = GameLogic::Map().GetRoomXY(position()), before = std::exchange(mPrevV_, now);
  // True only on entering an edge cell: from column 1 to 0, but not from 0 to 0. Otherwise a hero
  // beside a wall would change its heading at each update.
  auto reached = [](int from, int to, int last) { return (from >= 1 && to == 0) || (from < last && to == last); };
  if (reached(before.x, now.x, last_.x) || reached(before.y, now.y, last_.y)) RandomMove();
}

// It never runs quite straight.
void EntityHeroAI::RandomJoyAngle() {
  float now = Updater::AliveTime();
  if (now - mJoyTime_ <= mJoyTurnMaxTime_) return;
  mJoyTime_ = now;
  // About seven times in ten it goes straight for up to half a second.
  if (Random(0, 100) <= 69) {
    mJoyTurnAngle_ = 0;
    mJoyTurnMaxTime_ = Random(0.f, 0.5f);
    return;
  }
  bool sharp = Random(0, 100) > 59;
  mJoyTurnAngle_ = sharp ? Random(2.f, 4.f) : Random(0.5f, 1.5f);
  // Sharper turns are held for less time, which limits how far they bend the path.
  mJoyTurnMaxTime_ = Random(0.f, sharp ? 0.15f : 0.2f);
  mJoyTurnAngle_ *= float(Vyx::Util::MathVyx::RandomSymbol());
}
