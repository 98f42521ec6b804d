#include "screens/main/reward_windows.h"

#include "engine/sequence.h"
#include "ui/grid.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_proxies.h"

using namespace engine;

void RewardSimpleUICtrl::OnInit() {
  mTapCloseCtrl->OnClose = [this] { CloseWindow(); };
}

void RewardSimpleUICtrl::OnOpen() {
  constexpr int kColumns = 4;
  constexpr float kStep = 140;
  for (auto& cell : cells_) cell->GetObject().SetActive(false);
  mTapCloseCtrl->Show(false);
  const auto* given = Arguments<RewardSimpleProxy>();
  int count = given ? int(given->list.size()) : 0, columns = std::clamp(count, 1, kColumns);
  Grid grid{columns, {kStep, kStep}, {-float(columns - 1) * kStep / 2, 0}};
  int rows = grid.Rows(count);
  child->GetRect()->SetAnchoredPosition({0, float(rows - 1) * kStep / 2});
  itembg->GetRect()->SetSize({itembg->GetRect()->Size().x, float(rows) * kStep + 50});
  Sequence& sequence = whileOpen.Kill(Sequence::Make(this).Unscaled());
  for (int i = 0; i < count; ++i) {
    if (size_t(i) == cells_.size()) {
      cells_.push_back(UIResourceCreator::GetPropOneEquip(itemparent.get()));
      cells_.back()->GetObject().SetActive(false);
    }
    PropOneEquip& cell = *cells_[size_t(i)];
    cell.InitProp(given->list[size_t(i)]);
    cell.SetButtonEnable(false);
    grid.Place(cell.GetObject(), i);
    sequence.Insert(0.03f * float(i), Pop(cell.GetObject(), 0.3f, 0.9f, 0.2f));
  }
  sequence.Call([this] { mTapCloseCtrl->Show(true); });
}
