// The boxes along the road of rooms. They are taken one after the other, for a video twice.
#pragma once

#include "engine/ui/image.h"
#include "tables/drops.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/scroll_int_ctrl.h"

class LayerBoxOneCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_BG;
  engine::Ref<Label> Text_Stage;
  engine::Ref<engine::Text> Text_Count;
  void Init(const TableTool::Box_ChapterBox& box);
  void Fields(engine::Fields& f) { f("Image_BG", Image_BG)("Text_Stage", Text_Stage)("Text_Count", Text_Count); }
};

class ScrollIntLayerBoxCtrl : public ScrollIntCtrl<LayerBoxOneCtrl> {};

class LayerRewardOneCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<engine::Text> Text_Count;
  engine::Ref<Label> Text_Content;  // where there is no picture
  int id = 0;
  void Init(int currency, int count);
  void Fields(engine::Fields& f) { f("Image_Icon", Image_Icon)("Text_Count", Text_Count)("Text_Content", Text_Content); }
};

class LayerBoxUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ScrollIntLayerBoxCtrl> mScrollInt;
  engine::Ref<engine::Object> GoodsParent, copyReward, Text_Rewards, Text_Got;
  engine::Ref<Label> Text_Target;
  engine::Ref<ButtonCtrl> Button_Get, adButton_Get;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f("mScrollInt", mScrollInt)("GoodsParent", GoodsParent)("copyReward", copyReward)(
                                     "Text_Rewards", Text_Rewards)("Text_Got", Text_Got)("Text_Target", Text_Target)(
                                     "Button_Get", Button_Get)("adButton_Get", adButton_Get);
  }

 private:
  void UpdateReward();
  void SendLayer(int id, bool doubled);
  void PlayRewards(const TableTool::Drops& rewards);
  void ShowButtons(bool show);

  std::vector<engine::Ref<LayerRewardOneCtrl>> mRewards_;
  bool bFirst_ = true, flying_ = false;
};
