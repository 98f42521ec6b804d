// Small windows of the menu: the run that was left behind, and ways to become stronger.
#pragma once

#include "screens/battle/run_road.h"
#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"

class CheckBattleInUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ButtonCtrl> Button_Sure, Button_Refuse;
  engine::Ref<engine::Object> Text_Content;
  engine::Ref<RunRoad> Road;  // how far that run has come
  void OnInit() override;
  void OnOpen() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(Button_Sure, Button_Refuse, Text_Content, Road));
  }
};

class StrengthContent : public engine::Component {
 public:
  int ContentIndex = 0;
  engine::Ref<ButtonCtrl> ButtonCtrl_Go;
  engine::Callback<void(int)> onClick;
  void Created() override {
    ButtonCtrl_Go->onClick = {this, [this] { onClick(ContentIndex); }};
  }
  void Fields(engine::Fields& f) { f(FIELDS(ContentIndex, ButtonCtrl_Go)); }
};

class StrengthenUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> Panel;
  void OnInit() override;
  void OnOpen() override;  // shows what is there already
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Panel)); }

 private:
  void GoIndex(int index);
};
