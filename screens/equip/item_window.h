// The windows that show one thing: what the player owns or is offered (27), and what the book tells of it (28).
//
//   WindowUI::Show<EquipInfoModuleProxy>(WindowID_EquipInfo, {cell.equipdata, …});
#pragma once

#include "engine/state_machine.h"
#include "screens/equip/equip_row.h"
#include "screens/equip/item_lines.h"
#include "ui/gold_text_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/progress_ctrl.h"

engine::Colour StageColour(int quality);  // that of the cells' frames

// What both have: the thing on its stage, its name, its level and its lines.
class ItemWindow : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> bg, equipparent, equipattparent;
  engine::Ref<engine::Image> Image_Icon, Image_Type, Image_Stage, Image_Floor;
  engine::Ref<engine::Text> Text_Title, Text_Quality, Text_Info;
  engine::Ref<Label> Text_EquipInfo, Text_Power;
  engine::Ref<ProgressCtrl> level;
  engine::Ref<ItemLines> lines;

  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f("Panel", bg)(FIELDS(equipparent, equipattparent, Image_Icon, Image_Type, Image_Stage, Image_Floor, Text_Title,
                              Text_Quality, Text_Info, Text_EquipInfo, Text_Power, level, lines));
  }

 protected:
  void Take(LocalSave::EquipRef one);              // as it opens; what there is no such thing of is reported
  void ShowItem(ItemView view = ItemView::Owned);  // all of it
  void ShowLevel();
  void ShowPower(int64_t power);
  bool Levelled() const;  // else it is counted
  // So high is the panel for a piece, and so much of it lies below the lines.
  void SetHeight(float height, float below);
  static constexpr float kSold = 840, kButtons = 150;  // with a row of buttons
  LocalSave::EquipRef equip_;                          // none: there is nothing to show

 private:
  void ComeIn();  // it falls onto its stage
  bool comes_ = false;
  std::optional<float> rest_;  // where it stands
};

// The material that a level takes.
class EquipInfoNeedCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> itemparent, check;
  engine::Ref<Label> Text_Info;

  void Init(const LocalSave::EquipOne& one);
  void Refuse();  // it is what is missing
  void Fields(engine::Fields& f) { f(FIELDS(itemparent, check, Text_Info)); }

 private:
  engine::Ref<EquipOneCtrl> cell_;
  engine::Ref<engine::Sequence> shakes_;
};

class EquipInfoUICtrl : public ItemWindow {
 public:
  using Transfer = EquipInfoModuleProxy::Transfer;
  engine::Ref<ButtonCtrl> Button_Upgrade, Button_Wear, Button_Buy, Button_Open;
  engine::Ref<Label> Text_Wear;
  engine::Ref<engine::Object> Text_IsMax;
  engine::Ref<GoldTextCtrl> mGoldTextCtrl, mBuyGold;
  engine::Ref<EquipInfoNeedCtrl> mNeedCtrl;
  engine::Ref<engine::StateMachine> mAni;
  engine::Ref<engine::Image> Burst;  // every tenth level

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnHandleNotification(const Notification& note) override;
  void Fields(engine::Fields& f) {
    ItemWindow::Fields(f), f(FIELDS(Button_Upgrade, Button_Wear, Button_Buy, Button_Open, Text_Wear, Text_IsMax,
                                    mGoldTextCtrl, mBuyGold, mNeedCtrl, mAni, Burst));
  }

 private:
  void UpdateButtons();
  void OnClickUpgrade();
  void Raise();
  void PlayLevelUp();
  void PlayCoins();
  void CloseAnd(engine::Callback<void()> Transfer::*call);

  Transfer mTransfer_;
  bool raises_ = false;  // paying for a level redraws open windows before the piece has it
  int inRow_ = 0;        // presses without a rest
  engine::Ref<engine::Sequence> row_;
};
