// A packet that one of the heroes has sent after a run. For a video it opens: gold, or diamonds in a rare one.
// AddLog::redBagType says which it is.
#pragma once

#include <vector>

#include "engine/state_machine.h"
#include "engine/ui/image.h"
#include "save/purse.h"
#include "screens/equip/equip_row.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

class RedBagUICtrl : public MediatorCtrlBase {
 public:
  std::vector<std::shared_ptr<engine::Sprite>> ZorvikList;  // the senders; a picture bears the text id of its hero
  engine::Ref<engine::Image> Image_Icon, Image_OpenIcon, Image_Bag, Image_Back, Image_Flap, Image_Front, Image_Halo;
  engine::Ref<ButtonCtrl> ButtonCtrl_Close, ButtonCtrl_Open, ButtonCtrl_Take;
  engine::Ref<engine::Object> RedBag_Bg, RedBag_Bg_Open, Image_Flash;
  engine::Ref<engine::Object> Lost, Coins;  // around it, and those that spring out
  engine::Ref<Label> Text_NotOpenName, Text_RedBagDes, Text_OpenName;
  engine::Ref<engine::Text> Text_Count;
  engine::Ref<EquipMentManager> copyitems;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(ZorvikList, Image_Icon, Image_OpenIcon, Image_Bag, Image_Back, Image_Flap, Image_Front, Image_Halo,
                 ButtonCtrl_Close, ButtonCtrl_Open, ButtonCtrl_Take, RedBag_Bg, RedBag_Bg_Open, Image_Flash, Lost,
                 Coins, Text_NotOpenName, Text_RedBagDes, Text_OpenName, Text_Count, copyitems));
  }

 private:
  void Open();
  void Opened(const LocalSave::Got& got);
  void Burst();
  void Take();

  engine::Ref<engine::Sequence> opening_;
  std::string sender_;
  TableTool::DropData prize_;
  bool open_ = false, taken_ = false;
};
