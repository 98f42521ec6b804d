// The hero has died: for a few seconds the player may buy it another life. The first one of a run is free.
#pragma once

#include "screens/battle/run_road.h"
#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"

class BattleRebornUICtrl : public MediatorCtrlBase {
 public:
  std::vector<int> skillIDList;  // one that the hero lacks comes with the new life; the first two more rarely
  engine::Ref<engine::Text> Text_Time, Text_Free, rebornTime, rebornText;
  engine::Ref<GoldTextCtrl> mDiamondCtrl;
  engine::Ref<ButtonCtrl> Button_Buy, Button_Close, Button_Shadow;
  engine::Ref<engine::Image> skillIcon;
  engine::Ref<RunRoad> Road;
  engine::Ref<engine::Text> Text_Boss;  // how near it was
  engine::Ref<engine::Object> Film;     // that is the price in a run for a wanted boss

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(skillIDList, Text_Time, Text_Free, rebornTime, rebornText, mDiamondCtrl,
                                          Button_Buy, Button_Close, Button_Shadow, skillIcon, Text_Boss, Film, Road));
  }

  static int64_t Price(int revive);  // of the first, second, third … of a run

 private:
  void InitReBornSkill();
  void CountDown();
  void Buy();
  void Revive();
  void GiveUp();

  int64_t needdiamond_ = 0;
  int skillid_ = 0;
  bool bDealed_ = true;  // the offer was answered
  engine::Ref<engine::Sequence> countdown_;
};
