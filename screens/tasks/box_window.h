// A box of the day: what is in it, and the ways to open it. All but the first can be opened a second time, for a video.
#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "save/purse.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

struct DailyBoxProxy {
  static constexpr const char* NAME = "DailyBoxProxy";
  struct Transfer {
    int box = 0;  // along the road, from 0
  };
};

class DailyBoxUICtrl : public MediatorCtrlBase {
 public:
  std::vector<std::shared_ptr<engine::Sprite>> shut, open;  // by box
  std::vector<std::shared_ptr<engine::Sprite>> spriteList;  // diamonds, gold, openings of the large box
  engine::Ref<engine::Image> Image_Box, leftImage, rightImage;
  engine::Ref<engine::Text> LeftRewardNumberText, RightRewardNumberText;
  engine::Ref<engine::Object> getButton, Text_Wait, Image_Flash;
  engine::Ref<ButtonCtrl> singleGetButton, doubleGetButton;

  void OnInit() override;
  void OnOpen() override;
  void OnClose() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(shut, open, spriteList, Image_Box, leftImage, rightImage, LeftRewardNumberText, RightRewardNumberText,
                 getButton, Text_Wait, Image_Flash, singleGetButton, doubleGetButton));
  }

 private:
  void InitRewardInfo();
  void SendTaskBoxAward(bool doubled);
  void Opened(LocalSave::Got got);

  size_t box_ = 0;
};
