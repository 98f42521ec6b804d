// Three scrolls, drawn by chance, and how long they stay. The shop's list does not have this section, and nothing in it
// can be bought.
#pragma once

#include "screens/equip/equip_cell.h"
#include "screens/shop/shop_one.h"
#include "ui/label.h"

class ShopItemEquipExp : public engine::Component {
 public:
  engine::Ref<Label> Text_Title;
  engine::Ref<engine::Object> itemparent;
  engine::Ref<GoldTextCtrl> mGoldCtrl;

  void Init(int index);
  void Fields(engine::Fields& f) { f(FIELDS(Text_Title, itemparent, mGoldCtrl)); }

 private:
  engine::Ref<EquipOneCtrl> mEquipItem_;
};

class ShopOneEquipExp : public ShopOneBase {
 public:
  engine::Ref<Label> Text_Content;

  void OnInit() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(Text_Content)); }

 private:
  float m_flasttime_ = 0;
  int shown_ = -1;  // seconds
};
