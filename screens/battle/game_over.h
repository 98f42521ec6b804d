// A run has ended: how far it went and what it brought. All but the gold is the player's as soon as this opens; the
// gold flies into its counter when the menu is back.
#pragma once

#include "engine/ui/scroll_rect.h"
#include "save/equip_one.h"
#include "save/purse.h"
#include "screens/battle/run_road.h"
#include "screens/main/level_bar.h"
#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/prop_one.h"
#include "ui/window_mediator.h"

enum class BattleEndType;
enum class TurnTableType;

// Counts a run that has ended, with what it has brought.
void TellRunEnd(BattleEndType how, bool best = false);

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
};

// A chapter, an activity or a wanted boss.
class GameOverLevelCtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> topnode, Title, NewBest, getparent;
  engine::Ref<engine::Image> showBossIcon;
  engine::Ref<engine::Text> Text_ReachLevel, Text_Stage, Text_Layer, Text_Beat, Text_Challenge;
  engine::Ref<MainUIBattleLevelCtrl> mLevelCtrl;
  engine::Ref<RunRoad> Road;
  engine::Ref<engine::ScrollRect> mScrollRect;
  engine::Ref<ButtonCtrl> Button_Close;

  int Gold() const { return getgold_; }  // that the run has brought; it is given when the window is left

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f("topnode", topnode)("Title", Title)("getparent", getparent)("NewBest", NewBest)(
            "showBossIcon", showBossIcon)("Text_ReachLevel", Text_ReachLevel)("Text_Stage", Text_Stage)(
            "Text_Layer", Text_Layer)("Text_Beat", Text_Beat)("Text_Challenge", Text_Challenge)(
            "mLevelCtrl", mLevelCtrl)("Road", Road)("mScrollRect", mScrollRect)("Button_Close", Button_Close);
  }

  struct Factors {
    int gold = 1, items = 1;
  };
  static Factors Multiplied(TurnTableType reward);  // by what the last turntable of the run has promised

 private:
  bool HaveReward() const { return getgold_ > 0 || !mEquipDatas_.empty(); }
  void excute_reward();
  void SendGameOver();  // gives what was won, and tells the server
  void UpdateUI();
  void AddItems(engine::Sequence& sequence);
  void Leave();

  int gochapter_ = 0, gostage_ = 0, alllayer_ = 0, getgold_ = 0, getexp_ = 0;
  LocalSave::Got got_;
  bool bNewBest_ = false, wanted_ = false, killed_ = false, left_ = true;
  std::vector<LocalSave::EquipOne> mEquipDatas_;
  std::vector<TableTool::DropData> climbed_;  // the reward of a step of the ladder
  std::vector<engine::Ref<PropOneEquip>> cells_;  // made so far
};
