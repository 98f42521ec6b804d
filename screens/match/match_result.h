// How a match against another player has ended: who won, with how much gold, or what broke it off.
#pragma once

#include "modes/match/match_mode.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/tap_to_close.h"

class GameOverMatchDefenceTimeCtrl : public MediatorCtrlBase {
 public:
  engine::Ref<Label> Text_Result, Text_Left;
  engine::Ref<engine::Text> Text_Me_Name, Text_Me_Score, Text_Other_Name, Text_Other_Score;
  engine::Ref<TapToCloseCtrl> mCloseCtrl;

  void OnInit() override;
  void OnOpen() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(Text_Result, Text_Left, Text_Me_Name, Text_Me_Score, Text_Other_Name, Text_Other_Score, mCloseCtrl));
  }
};
