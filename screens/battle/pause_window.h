// The run rests: what the hero has learned, the sound, and the way out, which gives up the run.
#pragma once

#include "engine/ui/scroll_rect.h"
#include "screens/battle/run_road.h"
#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/ui_line_ctrl.h"

class PauseUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ButtonSwitchCtrl> Button_Sound;
  engine::Ref<ButtonCtrl> Button_Continue, Button_Home;
  engine::Ref<engine::ScrollRect> mScrollRect;
  engine::Ref<UILineCtrl> mLineCtrl;
  engine::Ref<RunRoad> Road;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(Button_Sound, Button_Continue, Button_Home, mScrollRect, mLineCtrl, Road));
  }

 private:
  void ShowSkills();
  void FitPanel(float rows);
  std::vector<engine::Ref<engine::Image>> icons_;  // made so far
};
