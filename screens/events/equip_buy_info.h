// A piece of equipment that somebody sells, with all that it does: asked before it is bought.
//
//   WindowUI::Show<EquipBuyInfoProxy>(WindowID_EquipBuyInfo, {&cell, {this, &Shop::Buy}});
#pragma once

#include "screens/equip/item_window.h"
#include "screens/events/shops.h"

struct EquipBuyInfoProxy {
  static constexpr const char* NAME = "EquipBuyInfoProxy";
  struct Transfer {
    engine::Ref<BlackItemOnectrl> itemone;
    engine::Callback<void(BlackItemOnectrl&)> callback;  // it is to be bought
  };
};

class EquipBuyInfoUICtrl : public ItemWindow {
 public:
  engine::Ref<GoldTextCtrl> mGoldCtrl;
  engine::Ref<ButtonCtrl> Button_Buy;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) { ItemWindow::Fields(f), f(FIELDS(mGoldCtrl, Button_Buy)); }

 private:
  EquipBuyInfoProxy::Transfer mTransfer_;
};
