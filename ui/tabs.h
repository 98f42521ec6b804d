// Pages that share one place, and the tabs that choose among them. In a panel:
//
//   <object name="mTabs" use="Kit/Tabs">
//     <object name="Gear" use="Kit/Tab"><object name="Text"><Label tid="EquipUI_Equips"/></object></object>
//     …
//   </object>
//
//   mTabs->onChoose = {this, &CharUICtrl::ShowPage};   // void ShowPage(int tab)
//   mTabs->Choose(0);                                  // in OnOpen
//   mTabs->Tab(1).mRedNode->SetValue(3);               // its badge counts
#pragma once

#include "ui/button_ctrl.h"
#include "ui/red_node.h"

class TabCtrl : public ButtonCtrl {
 public:
  std::shared_ptr<engine::Sprite> Sprite_On, Sprite_Off;
  engine::Ref<engine::Image> Image_Tab;
  engine::Ref<RedNodeCtrl> mRedNode;

  void SetOn(bool on) { Image_Tab->SetSprite(on ? Sprite_On : Sprite_Off); }
  void Fields(engine::Fields& f) { ButtonCtrl::Fields(f), f(FIELDS(Sprite_On, Sprite_Off, Image_Tab, mRedNode)); }
};

// The row in which they lie, in their order.
class TabsCtrl : public engine::Component {
 public:
  engine::Callback<void(int tab)> onChoose;  // also when the chosen one is touched again

  void Choose(int tab);
  int Chosen() const { return chosen_; }  // -1: none yet
  TabCtrl& Tab(int tab) { return *Tabs()[size_t(tab)]; }
  int Count() { return int(Tabs().size()); }

  void Created() override { Tabs(); }

 private:
  const std::vector<engine::Ref<TabCtrl>>& Tabs();
  std::vector<engine::Ref<TabCtrl>> tabs_;
  int chosen_ = -1;
};
