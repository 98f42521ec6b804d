// The page from which runs begin: the chosen chapter, how far the player has come in it, and PLAY.
#pragma once

#include "engine/ui/image.h"
#include "screens/activities/activities.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/progress_ctrl.h"
#include "ui/red_node.h"

// The picture of a chapter. Other windows show it too.
class MainUILevelItem : public engine::Component {
 public:
  engine::Ref<engine::Object> stageparent;
  engine::Ref<ButtonCtrl> Button_Click;  // there may be none
  engine::Callback<void()> OnButtonClick;

  void Init(int stageId);
  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(stageparent))("Button_Click", Button_Click, engine::Need::Optional); }

 private:
  int stageId_ = 0;
};

// The way to the next box along the road of rooms.
class MainUIBattleLayerCtrl : public engine::Component {
 public:
  engine::Ref<ButtonCtrl> Button_Layer;
  engine::Ref<engine::Object> BoxTran;
  engine::Ref<RedNodeCtrl> mRedCtrl;
  engine::Ref<Label> Text_StageCount;
  engine::Ref<ProgressCtrl> mProgress;
  engine::Callback<void()> OnLayerClick;

  void SetLayer(int current, int max);
  void UpdateStageCount();
  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(Button_Layer, BoxTran, mRedCtrl, Text_StageCount, mProgress)); }

 private:
  int mMax_ = 0;
  engine::Ref<engine::Sequence> shake_;
};

class MainUIPageBattleCtrl : public MediatorCtrlBase {
 public:
  engine::Ref<MainUILevelItem> mStageItem;
  engine::Ref<MainUIBattleLayerCtrl> mLayerCtrl;
  engine::Ref<GoldTextCtrl> mKeyCtrl;
  engine::Ref<engine::Text> Text_BestStage, Text_BestScore, Text_ChapterIndex;
  engine::Ref<ButtonCtrl> Button_Start, ButtonCtrl_Left, ButtonCtrl_Right;
  engine::Ref<engine::Object> Lock;                // over a chapter that is still closed
  engine::Ref<engine::Object> battleui, activeui;  // its two faces; a stored setting says which is seen
  engine::Ref<ActiveUICtrl> mActiveCtrl;

  void MainSelectStage(int index);
  void OnClickPlay();

  void OnInit() override;
  void OnOpen() override;
  void OnHandleNotification(const Notification& notification) override;
  void OnLanguageChange() override;
  void OnClose() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(mStageItem, mLayerCtrl, mKeyCtrl, Text_BestStage, Text_BestScore, Text_ChapterIndex, Button_Start,
                 ButtonCtrl_Left, ButtonCtrl_Right, Lock, battleui, activeui))("activeui", mActiveCtrl);
  }

 private:
  struct SideButton;
  static const SideButton kSides[];
  void ShowSides();
  void Activity(int id);
  void UpdateLayer();
  void UpdateBest();
  void CheckUnlockStage();

  int showStageIndex_ = 1;
  std::vector<std::pair<engine::Ref<RedNodeCtrl>, int (*)()>> badges_;  // with what each counts
};
