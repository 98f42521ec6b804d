// The chests along the road of rooms. They are taken one after the other, for a video twice: the chest grows, shakes
// and bursts open, and what was in it, the player's since the touch, springs out of it.
#pragma once

#include "engine/ui/image.h"
#include "screens/boxes/box_result.h"
#include "tables/drops.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/scroll_int_ctrl.h"

class LayerBoxOneCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_BG;
  engine::Ref<Label> Text_Stage, Text_Count;
  void Init(const TableTool::Box_ChapterBox& box);
  void Fields(engine::Fields& f) { f(FIELDS(Image_BG, Text_Stage, Text_Count)); }
};

class ScrollIntLayerBoxCtrl : public ScrollIntCtrl<LayerBoxOneCtrl> {};

class LayerRewardOneCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<engine::Text> Text_Count;
  engine::Ref<Label> Text_Content;  // where there is no picture
  int id = 0;
  void Init(int currency, int count);
  void Fields(engine::Fields& f) { f(FIELDS(Image_Icon, Text_Count, Text_Content)); }
};

class LayerBoxUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ScrollIntLayerBoxCtrl> mScrollInt;
  engine::Ref<engine::Object> GoodsParent, copyReward, Text_Rewards, Text_Got;
  engine::Ref<Label> Text_Target;
  engine::Ref<ButtonCtrl> Button_Get, adButton_Get;
  engine::Ref<BoxOpenBoxAniCtrl> mBoxCtrl;
  engine::Ref<engine::Object> Rays;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(mScrollInt, GoodsParent, copyReward, Text_Rewards, Text_Got, Text_Target,
                                          Button_Get, adButton_Get, mBoxCtrl, Rays));
  }

 private:
  void UpdateReward();
  void SendLayer(int id, bool doubled);
  void PlayRewards(const TableTool::Drops& rewards);
  void Bursts();
  void Fly();
  void Hold(int64_t times);
  void ShowButtons(bool show);

  std::vector<engine::Ref<LayerRewardOneCtrl>> mRewards_;
  TableTool::Drops held_;  // the bar shows them when they fly
  bool bFirst_ = true, flying_ = false;
};
