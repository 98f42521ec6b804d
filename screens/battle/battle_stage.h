// The windows that a run asks for.
#pragma once

#include "battle/doors.h"

class BattleStage : core::Answers<battle::Stage> {
  void ChooseSkill(int kind) override;
  void ShowReborn() override;
};
