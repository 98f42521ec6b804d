// A piece of equipment that somebody sells, with all that it does: asked before it is bought.
//
//   WindowUI::Show<EquipBuyInfoProxy>(WindowID_EquipBuyInfo, {&cell, {this, &Shop::Buy}});
#pragma once

#include "screens/events/shops.h"

struct EquipBuyInfoProxy {
  static constexpr const char* NAME = "EquipBuyInfoProxy";
  struct Transfer {
    engine::Ref<BlackItemOnectrl> itemone;
    engine::Callback<void(BlackItemOnectrl&)> callback;  // it is to be bought
  };
};

class EquipBuyInfoUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> equipparent, attributes;
  engine::Ref<engine::Text> Text_Name, Text_Info, Text_Attribute;  // the last is the template of a line
  engine::Ref<GoldTextCtrl> mGoldCtrl;
  engine::Ref<ButtonCtrl> Button_Buy;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnHandleNotification(const Notification& note) override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f("equipparent", equipparent)("attributes", attributes)("Text_Name", Text_Name)(
                                     "Text_Info", Text_Info)("Text_Attribute", Text_Attribute)("mGoldCtrl", mGoldCtrl)(
                                     "Button_Buy", Button_Buy);
  }

 private:
  void UpdatePrice();
  void UpdateAttributes();
  EquipBuyInfoProxy::Transfer mTransfer_;
  const TableTool::Shop_MysticShop* row_ = nullptr;
  engine::Ref<BlackItemOnectrl> shown_;
  std::vector<engine::Ref<engine::Object>> lines_;
};
