/*
 * Shows a merchant's piece with its price, and hands the cell back to whoever opened the window
 * once the player buys.
 */
#include "screens/events/equip_buy_info.h"

void EquipBuyInfoUICtrl::OnInit() {
  Button_Buy->onClick = [this] {
    // The copy carries cell and callback past the closing, so the purchase begins when this window
    // has been told to close.
    auto bought = mTransfer_;
    CloseWindow();
    if (bought.itemone) bought.callback(*bought.itemone);
  };
}

void EquipBuyInfoUICtrl::OnOpen() {
  const auto* given = Arguments<EquipBuyInfoProxy>();
  mTransfer_ = given ? *given : EquipBuyInfoProxy::Transfer();
  const auto* row = mTransfer_.itemone ? mTransfer_.itemone->mData : nullptr;
  Take(row ? std::make_shared<LocalSave::EquipOne>(mTransfer_.itemone->Sold()) : nullptr);
  if (!equip_) return;
  SetHeight(kSold, kButtons);
  mGoldCtrl->SetCurrencyType(TableTool::CurrencyType(row->PriceType));
  mGoldCtrl->UseTextRed();
  mGoldCtrl->SetValue(row->Price);
}

void EquipBuyInfoUICtrl::OnLanguageChange() {
  if (equip_) ShowItem(ItemView::Sold);
}
