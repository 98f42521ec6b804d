// What has just been given lies here until the player takes it: it is the player's already.
#pragma once

#include "screens/equip/equip_row.h"
#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/window_proxies.h"

class GiftRewardUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<EquipMentManager> items;
  engine::Ref<ButtonCtrl> Button_Sure;

  void OnInit() override;
  void OnOpen() override;
  void OnClose() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(items, Button_Sure)); }

 protected:
  void Fly();  // what has a counter, to it

 private:
  struct Held {
    TableTool::CurrencyType currency;
    int count;
    engine::Ref<EquipOneCtrl> cell;
  };
  void Fit(int count);

  std::vector<Held> held_;  // not in the bar yet
  engine::Vec2 room_;       // for all that was given
  float scale_ = 1;
};
