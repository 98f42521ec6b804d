// The windows that a run asks for.
#pragma once

#include "battle/doors.h"
#include "core/ask.h"

class BattleStage : core::Answers<battle::Stage> {
  void CameraPositionZero() override;
  void ShowLoading(std::function<void()> covered, std::function<void()> lifts, std::function<void()> gone) override;
  void ChooseSkill(int kind) override;
  void ShowReborn() override;
  void SetDoubleClick(engine::Callback<void()> action) override;
};
