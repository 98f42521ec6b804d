// Keys for who has run out of them: some for a video, as many as come back by themselves for diamonds.
#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "screens/shop/video_offer.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

class KeyBuyUICtrl : public MediatorCtrlBase {
 public:
  static constexpr int kVideo = -5, adCount = 15;
  float PanelTime = 1;  // seconds until it can be closed

  engine::Ref<Label> Text_Content;
  engine::Ref<engine::Text> Text_DiamondCount, Text_AdCount, Text_CloseButtonShowTime;
  engine::Ref<GoldTextCtrl> mDiamondCtrl;
  engine::Ref<ButtonCtrl> Button_Buy, Button_Close;
  engine::Ref<VideoOfferCtrl> mVideo;
  engine::Ref<engine::Object> Rack, copyhook;

  // For who needs so many to go on. False: no keys are sold here.
  static bool Open(int need, engine::Callback<void()> then);

  void OnInit() override;
  void OnOpen() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(PanelTime, Text_Content, Text_DiamondCount, Text_AdCount, Text_CloseButtonShowTime, mDiamondCtrl,
                 Button_Buy, Button_Close, mVideo, Rack, copyhook));
  }

 private:
  void HoldOpen();
  void ShowRack();
  void Buy();
  void Take(const LocalSave::Got& got, engine::Vec3 from);

  std::vector<engine::Ref<engine::Image>> hooks_;
  int need_ = 0;                   // nobody: the player only wants more
  engine::Callback<void()> then_;  // goes on with them
};
