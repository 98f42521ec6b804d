// A single reward, for a moment: a piece of gear with its words, or a currency. It is the player's already. Whoever
// shows several opens the next one when this one has closed:
//
//   reward.OnClose = {this, &ChestUICtrl::Next};
//   WindowUI::Show<BoxOpenOneProxy>(WindowID_BoxOpenOne, reward);        screens/main/reward_windows.h
#pragma once

#include "engine/sequence.h"
#include "engine/ui/image.h"
#include "save/equip_one.h"
#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"

class BoxOpenOneEquipCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> Text_Title, Text_Name, Text_Info, Text_Count;
  engine::Ref<engine::Object> equipparent, fx_open;
  engine::Ref<engine::Image> Image_Icon, Image_BG, Image_White, Image_Light;

  engine::Sequence& Init(const LocalSave::EquipOne& equip, int count);
  void ShowTexts();
  void Fields(engine::Fields& f) {
    f(FIELDS(Text_Title, Text_Name, Text_Info, Text_Count, equipparent, fx_open, Image_Icon, Image_BG, Image_White,
             Image_Light));
  }

 private:
  LocalSave::EquipOne equipdata_;
  int count_ = 0;
};

class BoxOpenOneCurrencyCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<engine::Text> Text_Count, Text_Content;
  engine::Ref<engine::Object> child, fx_open;

  engine::Sequence& Init(const TableTool::DropData& reward);
  void Fields(engine::Fields& f) { f(FIELDS(Image_Icon, Text_Count, Text_Content, child, fx_open)); }
};

class BoxOpenOneUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ButtonCtrl> Button_Close;
  engine::Ref<BoxOpenOneCurrencyCtrl> mCurrencyCtrl;
  engine::Ref<BoxOpenOneEquipCtrl> mEquipCtrl;

  void OnInit() override { Button_Close->onClick = {this, &BoxOpenOneUICtrl::OnClickButton}; }
  void OnOpen() override;
  void OnLanguageChange() override { mEquipCtrl->ShowTexts(); }
  void OnClose() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Button_Close, mCurrencyCtrl, mEquipCtrl)); }

 private:
  void OnClickButton();  // the first touch skips the show, the next one closes

  bool touched_ = false;
  TableTool::DropData mTransfer_;
  engine::Ref<engine::Sequence> show_;
};
