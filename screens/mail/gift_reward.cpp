#include "screens/mail/gift_reward.h"

#include <utility>

#include "engine/ui/layout.h"
#include "save/purse.h"
#include "screens/main/currency_fly.h"

void GiftRewardUICtrl::OnInit() {
  room_ = items->GetObject().GetRect()->Size();
  scale_ = items->GetObject().LocalScale().x;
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

// The more there are, the smaller they lie, so that all stay between the title and the button.
void GiftRewardUICtrl::Fit(int count) {
  const auto* grid = items->GetObject().Get<engine::GridLayout>();
  constexpr float kStep = 0.95f;
  float smaller = 1;
  auto fits = [&] {
    const engine::Vec2 room = room_ * (1 / smaller) + grid->spacing, cell = grid->cellSize + grid->spacing;
    return int(room.x / cell.x) * int(room.y / cell.y) >= count;
  };
  while (grid && !fits()) smaller *= kStep;
  items->GetObject().GetRect()->SetSize(room_ * (1 / smaller));
  items->GetObject().SetLocalScale(engine::Vec3{1, 1, 1} * (scale_ * smaller));
}

void GiftRewardUICtrl::OnOpen() {
  std::vector<LocalSave::EquipRef> list;
  if (auto* given = Arguments<GiftRewardProxy>()) {
    for (auto& one : given->list) list.push_back(std::make_shared<LocalSave::EquipOne>(one));
  }
  Fit(int(list.size()));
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
