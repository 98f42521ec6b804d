// Which chest shall it be? Each says what it costs and when the next free one comes.
#pragma once

#include "save/timed_boxes.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

class BoxChooseButtonCtrl : public engine::Component {
 public:
  int chooseType = LocalSave::BoxChoose_DiamondNormal;
  engine::Ref<Label> Text_Get, Text_FreeGet, Text_FreeTime;
  engine::Ref<GoldTextCtrl> mGoldCtrl;
  engine::Ref<ButtonCtrl> mButton;

  void Init(LocalSave::TimeBoxType type);

  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(chooseType, Text_Get, Text_FreeGet, Text_FreeTime, mGoldCtrl, mButton)); }

 private:
  void Show(bool free, bool waits);
  int64_t localtime_ = 0, needtime_ = 0;  // when the wait began, and how long it is
  int64_t left_ = -1;                     // seconds, as they are shown
};

class BoxChooseUICtrl : public MediatorCtrlBase {
 public:
  void OnOpen() override;
};
