// Gold for diamonds: exactly what is missing for something (GoldBuyUICtrl), and a pack that the game server is asked
// about (GoldBuyActiveUICtrl).
#pragma once

#include "engine/ui/image.h"
#include "save/harvest.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/progress_ctrl.h"
#include "ui/window_proxies.h"

// Coins in four piles on a table. Solid ones are the player's, the others glow.
class CoinTableCtrl : public engine::Component {
 public:
  static constexpr int kCoins = 16;
  engine::Ref<engine::Object> copycoin;

  void Show(int solid);
  engine::Sequence& Drop();               // they fall onto their piles
  engine::Sequence& Fill(float seconds);  // the glowing ones turn solid

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(copycoin)); }

 private:
  void SetSolid(int coin, bool solid);
  std::vector<engine::Ref<engine::Image>> coins_;
  std::vector<float> rest_;  // how high each lies
  int solid_ = 0;
};

class GoldBuyUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<GoldTextCtrl> mDiamondCtrl, mGoldCtrl;
  engine::Ref<ButtonCtrl> Button_Buy;
  engine::Ref<ProgressTextCtrl> mProgress;
  engine::Ref<CoinTableCtrl> Table;
  engine::Ref<engine::Object> Stripes;

  void OnInit() override { Button_Buy->onClick = {this, &GoldBuyUICtrl::Buy}; }
  void OnOpen() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(mDiamondCtrl, mGoldCtrl, Button_Buy, mProgress, Table, Stripes));
  }

 private:
  void Buy();
  void FillUp();
  GoldBuyModuleProxy::Transfer mTransfer{};
  int64_t needdiamond_ = 0;
  bool offered_ = false;
};

class GoldBuyActiveUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<GoldTextCtrl> mDiamondCtrl, mGoldCtrl;
  engine::Ref<ButtonCtrl> Button_Buy;
  engine::Ref<Label> Text_Content;
  engine::Ref<CoinTableCtrl> Table;

  void OnInit() override { Button_Buy->onClick = {this, &GoldBuyActiveUICtrl::Exchange}; }
  void OnOpen() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(mDiamondCtrl, mGoldCtrl, Button_Buy, Text_Content, Table));
  }

 private:
  void Exchange();
};
