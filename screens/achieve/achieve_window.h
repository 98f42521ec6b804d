// The achievements: a page for each chapter that has some, with a cup for each of them, and below the list of what they
// ask and give. What can be taken lies on top.
#pragma once

#include "core/undo.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "ui/button_ctrl.h"
#include "ui/infinity_scroll_group.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/progress_ctrl.h"
#include "ui/red_node.h"
#include "ui/scroll_int_ctrl.h"

// The picture of its kind on a tile in its colour.
class AchieveKindCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Tile, Image_Icon;
  void Init(int type);
  void Fields(engine::Fields& f) { f(FIELDS(Image_Tile, Image_Icon)); }
};

// Gold for who has finished it, of stone before. It hops while its prize waits.
class AchieveCupCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Cup, Image_Icon;
  engine::Ref<engine::Object> Body, Glow;
  engine::Callback<void()> onTouch;
  void Created() override;
  void Init(int achieveid);
  void Drop(float after);  // onto the floor
  void Deactivated() override { moves_.End(); }
  void Fields(engine::Fields& f) { f(FIELDS(Image_Cup, Image_Icon, Body, Glow)); }

 private:
  void Hop();
  core::Undo moves_;
};

class AchieveOneCtrl : public engine::Component {
 public:
  engine::Ref<Label> Text_Name, Text_Info, Text_Get;
  engine::Ref<ButtonCtrl> Button_Get;
  engine::Ref<ProgressTextCtrl> mProgressCtrl;
  engine::Ref<RedNodeCtrl> mRedNode;
  engine::Ref<engine::CanvasGroup> mCanvasGroup;
  engine::Ref<AchieveKindCtrl> mKindCtrl;
  engine::Ref<engine::Object> rewardparent, copyreward, gotparent, Paper, Ground;
  engine::Callback<void(int index, AchieveOneCtrl&)> OnClickButton;

  void Created() override;
  void Init(int index, int achieveid);
  void Refresh();
  int ID() const { return mAchieveID_; }
  void Fields(engine::Fields& f);

 private:
  void init_rewards();
  int mIndex_ = 0, mAchieveID_ = 0;
};
class AchieveInfinity : public Vyx::UI::InfinityBase<AchieveOneCtrl> {};

// A page.
class AchieveItemCtrl : public engine::Component {
 public:
  engine::Ref<AchieveInfinity> mInfinity;
  engine::Ref<engine::Image> Image_Board;
  engine::Ref<Label> Text_Stage;
  engine::Ref<engine::Object> copycup, Foot;
  engine::Callback<void()> onTaken;

  void Created() override;
  void Init(int stage);
  void InitUI();
  void PlayIn();  // the window opens with it
  int Stage() const { return mStageID_; }
  void Fields(engine::Fields& f) { f(FIELDS(mInfinity, Image_Board, Text_Stage, copycup, Foot)); }

 private:
  void UpdateChildCallBack(int index, AchieveOneCtrl& row);
  void Take(int index, AchieveOneCtrl& row);
  void ShowCups();
  void Touch(int achieveid);
  int mStageID_ = 0;
  std::vector<int> mList_;
  core::Undo taking_;  // a row that has just been ticked off
};
// A page is as wide as the view, and a flick turns one.
class ScrollIntAchieveCtrl : public ScrollIntCtrl<AchieveItemCtrl> {
 public:
  ScrollIntAchieveCtrl() { SetScale(0.9f, 1); }
  void Created() override;

 private:
  int from_ = 0;
};

class AchieveUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ScrollIntAchieveCtrl> mScrollInt;
  engine::Ref<ButtonCtrl> Button_Left, Button_Right, Button_Runs;
  engine::Ref<RedNodeCtrl> RedLeft, RedRight;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f);
    f(FIELDS(mScrollInt, Button_Left, Button_Right, Button_Runs, RedLeft, RedRight));
  }

 private:
  void Turn(int by);
  void UpdateButtons();
  std::vector<int> stages_;  // that have achievements
  engine::Ref<AchieveItemCtrl> page_;
  bool opens_ = false;
};
