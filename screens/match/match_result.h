// How a match against another player has ended.
#pragma once

#include "ui/mediator_ctrl_base.h"
#include "ui/tap_to_close.h"

class GameOverMatchDefenceTimeCtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Text> Text_Result;
  engine::Ref<TapToCloseCtrl> mCloseCtrl;

  void OnInit() override;
  void OnOpen() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f("Text_Result", Text_Result)("mCloseCtrl", mCloseCtrl);
  }
};
