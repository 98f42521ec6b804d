// Who sells in a run: potions at its start, scrolls and pieces for a video, and a weapon for nothing.
#pragma once

#include "save/equip_one.h"
#include "screens/events/event_window.h"
#include "tables/drops.h"
#include "tables/shop.h"
#include "ui/prop_one.h"

// --- the mystic merchant ---

class BlackItemOnectrl : public engine::Component {
 public:
  engine::Ref<ButtonCtrl> Button_Buy;
  engine::Ref<engine::Object> equipparent, buyparent, notbuyparent, Image_Buy;  // sold, on sale; the stamp
  engine::Ref<GoldTextCtrl> mGoldCtrl;
  engine::Ref<engine::Text> Text_Name;
  // Carries the cell itself, so one handler with the signature of OnClickBuy() can serve a whole
  // set of cells and still know which was pressed.
  engine::Callback<void(BlackItemOnectrl&)> OnClickButton;
  // A raw pointer to a table row: the cell does not own it, the row must outlive its use, and it
  // is null until a row has been set.
  const TableTool::Shop_MysticShop* mData = nullptr;
  int mIndex = 0;
  bool bBuy = false;

  bool Init(int index, const TableTool::Shop_MysticShop& row);  // false when there is no such equipment
  void UpdateCurrency();
  void UpdateName();
  void Buy();  // sold now
  LocalSave::EquipOne Sold() const;

  void Created() override;
  void Fields(engine::Fields& f) {
    // Just the members named here go to f. mData, mIndex, bBuy, OnClickButton and mItem_ are left
    // out, so code has to set them.
    f(FIELDS(Button_Buy, equipparent, buyparent, notbuyparent, Image_Buy, mGoldCtrl, Text_Name));
  }

 private:
  // Private here, though public in FirstItemOnectrl: from outside, a cell is marked as sold
  // through Buy().
  void SetBuy(bool bought);
  engine::Ref<PropOneEquip> mItem_;
};

// Names a price, and gives the things away for a video.
class EventBlackShopUICtrl : public EventWindow {
 public:
  EventBlackShopUICtrl() : EventWindow({.currency = true}) {}
  engine::Ref<engine::Object> items;

  void Offer() override;
  void OnLanguageChange() override;
  void OnHandleNotification(const Notification& note) override;
  // The base's Fields() has to be called as well, or the fields it lists would be missing for this
  // window.
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(items)); }

 private:
  void OnClickBuy(BlackItemOnectrl& cell);
  void PlayVideo(BlackItemOnectrl& cell);
  int shoptype_ = 0;
  std::vector<engine::Ref<BlackItemOnectrl>> cells_;
};

// --- potions ---

class FirstItemOnectrl : public engine::Component {
 public:
  engine::Ref<ButtonGoldCtrl> Button_Buy;
  engine::Ref<engine::Object> alreadybuy;
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<engine::Text> Text_Content;
  const TableTool::Shop_ReadyShop* mData = nullptr;
  int mIndex = 0;

  // Whether it is sold comes from the caller, so a potion bought earlier can be shown as sold from
  // the start; the merchant's cells take no such argument.
  void Init(int index, const TableTool::Shop_ReadyShop& row, bool bought);
  void SetBuy(bool bought);
  void Buy();  // paid: it works at once
  void Fields(engine::Fields& f) { f(FIELDS(Button_Buy, alreadybuy, Image_Icon, Text_Content)); }
};

class EventFirstShopUICtrl : public EventWindow {
 public:
  EventFirstShopUICtrl() : EventWindow({.currency = true}) {}
  engine::Ref<engine::Object> itemsparent;

  void OnInit() override;
  void Offer() override;
  void OnHandleNotification(const Notification& note) override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(itemsparent)); }

 private:
  void OnClickBuy(FirstItemOnectrl& cell);
  std::vector<FirstItemOnectrl*> cells_;
};

// --- a weapon ---

class EventInPurchasingUICtrl : public EventWindow {
 public:
  EventInPurchasingUICtrl() : EventWindow({.reports = true}) {}
  engine::Ref<ButtonCtrl> buttonok;
  engine::Ref<engine::Text> Text_Quality, Text_Name, Text_Info;
  engine::Ref<engine::Image> Image_Icon;

  void OnInit() override;
  void Offer() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(buttonok, Text_Quality, Text_Name, Text_Info, Image_Icon));
  }

 private:
  // Entries with a type, an id and a count, the same kind that OpenChest() in wheel.cpp walks
  // through; empty until it is filled.
  TableTool::Drops list_;
};
