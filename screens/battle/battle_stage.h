// The windows that a run asks for, and what the sticks ask of a run.
#pragma once

#include "battle/doors.h"
#include "core/ask.h"
#include "ui/doors.h"

class BattleStage : core::Answers<battle::Stage>, core::Answers<ui::Battle> {
  void CameraPositionZero() override;
  void ShowLoading(std::function<void()> covered, std::function<void()> lifts, std::function<void()> gone) override;
  void ChooseSkill(int kind) override;
  bool ChoiceWaits() const override;
  void ShowReborn() override;
  void SetDoubleClick(engine::Callback<void()> action) override;
  bool HasSelf() const override;
  void PlayTouchEffect(std::string_view path, engine::Vec3 at) override;
};
