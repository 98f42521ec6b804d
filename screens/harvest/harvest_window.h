// What has grown while nobody played. The store decides (save/harvest.h); the window shows it growing on.
#pragma once

#include "engine/state_machine.h"
#include "screens/harvest/coin_heap.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/prop_one.h"

class AdHarvestUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<Label> Text_Gold, Text_More;  // what a minute brings; what the last one has brought
  engine::Ref<engine::Text> Text_Time, Text_Wait;
  engine::Ref<engine::Object> Ripe, Waits;  // on the button
  engine::Ref<engine::Object> copycell;
  engine::Ref<ButtonCtrl> Button_Harvest;
  engine::Ref<CoinHeap> Heap;

  void OnInit() override;
  void OnOpen() override;
  void OnClose() override;
  void OnLanguageChange() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(Text_Gold, Text_More, Text_Time, Text_Wait, Ripe, Waits, copycell, Button_Harvest, Heap));
  }

 private:
  void ShowTime();
  void ShowRewards();
  void Take();
  std::vector<engine::Ref<PropOneEquip>> cells_;  // that are shown
  int64_t time_ = -1;                             // that is shown
  bool taken_ = false;
};
