// A run has ended: how far it went and what it brought. All of it is the player's already (modes/run_prize.h); the gold
// flies into its counter when the menu is back.
#pragma once

#include <memory>

#include "engine/ui/scroll_rect.h"
#include "screens/battle/next_steps.h"
#include "screens/battle/run_road.h"
#include "screens/main/level_bar.h"
#include "screens/wanted/boss_figure.h"
#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/prop_one.h"
#include "ui/window_mediator.h"

struct RunPrize;

// Shows the panel of the kind of run that has ended.
class GameOverModuleMediator : public WindowMediator {
 public:
  using WindowMediator::WindowMediator;
  void OnRegisterEvery() override;
  void OnLanguageChange() override;
  void OnHandleNotification(const Notification& notification) override;
  void OnRemoveAfter() override;

 private:
  engine::Ref<MediatorCtrlBase> mCurrentModeCtrl_;
  std::shared_ptr<void> time_;  // held until the menu is there
};

// A chapter, an activity or a wanted boss.
class GameOverLevelCtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> topnode, Title, NewBest, Stars, getparent, killedIcon;
  engine::Ref<BossFigure> showBossIcon;
  engine::Ref<engine::Text> Text_ReachLevel, Text_Stage, Text_Layer, Text_Beat, Text_Challenge;
  engine::Ref<MainUIBattleLevelCtrl> mLevelCtrl;
  engine::Ref<RunRoad> Road;
  engine::Ref<NextSteps> Next;
  engine::Ref<engine::ScrollRect> mScrollRect;
  engine::Ref<ButtonCtrl> Button_Close;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(topnode, Title, getparent, NewBest, Stars, showBossIcon, killedIcon, Text_ReachLevel, Text_Stage,
                 Text_Layer, Text_Beat, Text_Challenge, mLevelCtrl, Road, Next, mScrollRect, Button_Close));
  }

 private:
  void UpdateUI();
  void AddItems(engine::Sequence& sequence);
  void Leave();

  std::shared_ptr<const RunPrize> prize_;
  bool left_ = true;
  std::string left_to_do_;                        // after the last victory of the game
  std::vector<engine::Ref<PropOneEquip>> cells_;  // made so far
};
