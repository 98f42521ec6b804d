// Special runs, a few a day: a row of activities, and below the one in the middle a button for each of its
// difficulties. It is a window of its own and the other face of the battle page.
#pragma once

#include "engine/ui/image.h"
#include "tables/activities.h"
#include "ui/button_ctrl.h"
#include "ui/gold_text_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/scroll_int_ctrl.h"

class ActiveOneCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Ground, Image_Icon;
  engine::Ref<Label> Text_Name, Text_Count;  // the second: runs that are left
  void Init(const TableTool::Stage_Level_activityModel::ActivityTypeData& activity);
  void Fields(engine::Fields& f) { f(FIELDS(Image_Ground, Image_Icon, Text_Name, Text_Count)); }
};

class ActiveDiffCtrl : public engine::Component {
 public:
  engine::Ref<Label> Text_Diff, Text_Unlock;
  engine::Ref<engine::Object> lockobj;
  engine::Ref<ButtonCtrl> mButton;
  engine::Ref<GoldTextCtrl> mPrize;
  void Init(int activity, const TableTool::Stage_Level_activity& row);
  void Fields(engine::Fields& f) { f(FIELDS(Text_Diff, Text_Unlock, lockobj, mButton, mPrize)); }
};

class ScrollIntActiveCtrl : public ScrollIntCtrl<ActiveOneCtrl> {
 public:
  ScrollIntActiveCtrl() { SetScale(0.64f, 1); }
};

class ActiveUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ScrollIntActiveCtrl> mScrollInt;
  engine::Ref<engine::Object> diffparent, copyDiff;
  engine::Ref<Label> Text_Rule;  // of the one in the middle

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f);
    f(FIELDS(mScrollInt, diffparent, copyDiff, Text_Rule));
  }

 private:
  void ShowDifficulties(int activity);
  int currentChoose_ = 0;
};
