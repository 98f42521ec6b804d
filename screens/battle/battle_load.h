// The curtain between two scenes: it falls, behind it things change, it lifts. The game stands still until then.
#pragma once

#include "engine/state_machine.h"
#include "engine/ui/canvas.h"
#include "screens/battle/first_game.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/window_proxies.h"

class BattleLoadUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::StateMachine> ani;  // "LoadShow" covers, "LoadMiss" uncovers
  engine::Ref<engine::CanvasGroup> ani_canvasgroup;
  engine::Ref<engine::Image> Image_BattleLoad;
  engine::Ref<Label> Text_Content;  // a word of advice
  engine::Ref<FirstGameCtrl> mFirstGameCtrl;
  bool bSelectHumanComplete = true;  // else the player first says who it is

  void OnInit() override { anitime = ani->CurrentLength(); }
  void OnOpen() override;
  void OnClose() override { ani->SetEnabled(false), time_.reset(); }
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(ani, ani_canvasgroup, Image_BattleLoad, Text_Content, mFirstGameCtrl, bSelectHumanComplete));
  }

 private:
  void Begin();
  void Cover();
  void Uncover();
  static void SeeScene(bool see);

  std::shared_ptr<void> time_;  // held until it lifts
  float anitime = 0;            // how long it falls
  BattleLoadProxy::BattleLoadData loaddata;
};
