#include "screens/mail/gift_reward.h"

#include <utility>

#include "screens/main/currency_fly.h"

void GiftRewardUICtrl::OnInit() {
  Button_Sure->onClick = {this, [this] {
                            Fly();
                            CloseWindow();
                          }};
}

// Once, however often it is asked for.
void GiftRewardUICtrl::Fly() {
  if (std::exchange(flown_, true)) return;
  for (auto& cell : items->Cells()) {
    // These things stand for what has a counter above.
    constexpr std::pair<int, TableTool::CurrencyType> kFly[] = {
        {10000, TableTool::Diamond}, {10001, TableTool::Gold}, {10002, TableTool::Key}};
    for (auto [id, currency] : kFly) {
      if (cell->equipdata->EquipID != id) continue;
      CurrencyFlyCtrl::PlayGet(currency, cell->equipdata->Count, cell->GetObject().Position());
    }
  }
}

void GiftRewardUICtrl::OnOpen() {
  flown_ = false;
  std::vector<LocalSave::EquipRef> list;
  if (auto* given = Arguments<GiftRewardProxy>()) {
    for (auto& one : given->list) list.push_back(std::make_shared<LocalSave::EquipOne>(one));
  }
  items->MakerEquipOnes(list);
}
