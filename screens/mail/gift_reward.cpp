#include "screens/mail/gift_reward.h"

#include <utility>

#include "save/purse.h"
#include "screens/main/currency_fly.h"

void GiftRewardUICtrl::OnInit() {
  Button_Sure->onClick = engine::Bound(this, [this] {
    Fly();
    CloseWindow();
  });
}

// Once, however often it is asked for.
void GiftRewardUICtrl::Fly() {
  for (const Held& one : std::exchange(held_, {})) {
    LocalSave::Modify_Show(one.currency, one.count);
    CurrencyFlyCtrl::PlayGet(one.currency, one.count, one.cell->GetObject().Position());
  }
}

void GiftRewardUICtrl::OnOpen() {
  std::vector<LocalSave::EquipRef> list;
  if (auto* given = Arguments<GiftRewardProxy>()) {
    for (auto& one : given->list) list.push_back(std::make_shared<LocalSave::EquipOne>(one));
  }
  items->MakerEquipOnes(list);
  for (auto& cell : items->Cells()) {
    // These things stand for what has a counter above, which is told when they fly there.
    constexpr std::pair<int, TableTool::CurrencyType> kFly[] = {
        {10000, TableTool::Diamond}, {10001, TableTool::Gold}, {10002, TableTool::Key}};
    for (auto [id, currency] : kFly) {
      if (cell->equipdata->EquipID == id) held_.push_back({currency, cell->equipdata->Count, cell});
    }
  }
  for (const Held& one : held_) LocalSave::Modify_Show(one.currency, -one.count);
}

void GiftRewardUICtrl::OnClose() {
  for (const Held& one : std::exchange(held_, {})) LocalSave::Modify_Show(one.currency, one.count);
  CallOnClose(GiftRewardProxy::NAME);
}
