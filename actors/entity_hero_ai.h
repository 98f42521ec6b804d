// A hero that plays by itself: it runs about in short bursts, stops to attack, and runs on when its shot has left.
#pragma once

#include "battle/doors.h"
#include "battle/entity_base.h"
#include "maps/cells.h"
#include "ui/joy_data.h"

class EntityHeroAI : public EntityBase {
 public:
  void OnInitBefore() override { SetEntityType(EntityType::Soldier); }
  void OnInit() override;
  void StartInit() override;
  void UpdateProcess(float delta) override;
  void UpdateFixed() override { m_MoveCtrl->UpdateProgress(); }
  void OnDeInitLogic() override;

 private:
  void UpdateMove();
  void RandomMove();
  void CheckEdgeReached();
  void RandomJoyAngle();
  void OnAttackStartEnd();

  engine::Own<battle::Mind> m_AIBase_;
  JoyData mJoyData_;
  float mMoveStartAngle_ = 0, mMoveTime_ = 0, mNextMoveMaxTime_ = 0;  // where to, since when, for how long
  float mJoyTurnAngle_ = 0, mJoyTime_ = 0, mJoyTurnMaxTime_ = 0;      // the turn of each frame, likewise
  Cell last_, mPrevV_;                                                // of the room; where it was a frame ago
  bool bAttack_ = false;
};
