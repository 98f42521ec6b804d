// The shop's packs of gold: on its page, alone for who comes from the bar of currencies, and the question before one is
// bought.
#pragma once

#include <array>

#include "engine/ui/image.h"
#include "save/exchange.h"
#include "screens/shop/shop_one.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

// A pack: its picture, how much gold is in it, and what it costs.
class ShopItemGold : public engine::Component {
 public:
  engine::Ref<Label> Text_Title;
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<engine::Text> Text_Count;
  engine::Ref<GoldTextCtrl> mGoldCtrl;
  engine::Ref<ButtonCtrl> Button_Get;
  engine::Ref<engine::Object> Image_Hours;  // there is a harvest to count by

  void Init(int index);
  static std::string Name(int index);
  static std::shared_ptr<engine::Sprite> Picture(int index);
  void Fields(engine::Fields& f) { f(FIELDS(Text_Title, Image_Icon, Text_Count, mGoldCtrl, Button_Get, Image_Hours)); }
};

class ShopOneGold : public ShopOneBase {
 public:
  void OnInit() override;
  void FrameStep() override;

 private:
  void Ask(int index);
  void Buy(int index);
  std::array<engine::Ref<ShopItemGold>, LocalSave::kGoldPacks> mList_;
  bool seen_ = false;
};

struct BuyGoldSureProxy {
  static constexpr const char* NAME = "BuyGoldSureProxy";
  struct Transfer {
    int index = 0;
    engine::Callback<void()> callback;  // the player wants it
  };
};

class BuyGoldSureUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<Label> Text_Title;
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<engine::Text> Text_Count;
  engine::Ref<GoldTextCtrl> mGoldCtrl;
  engine::Ref<ButtonCtrl> Button_Sure;

  void OnInit() override { Button_Sure->onClick = {this, &BuyGoldSureUICtrl::Sure}; }
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(Text_Title, Image_Icon, Text_Count, mGoldCtrl, Button_Sure));
  }

 private:
  void Sure();
  BuyGoldSureProxy::Transfer mTransfer;
};

class ShopGoldUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ShopOneBase> mPage;

  void OnOpen() override;
  void OnHandleNotification(const Notification& notification) override;
  void OnClose() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(mPage)); }
};
