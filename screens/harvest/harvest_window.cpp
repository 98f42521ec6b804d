/*
 * Shows the growing harvest and hands it to the player. Once open, FrameStep asks the store again
 * and again: ShowTime redraws when the time has moved on, ShowRewards when the store says that its
 * list has changed. Take ends that loop by setting taken_, because the store then already counts
 * the next harvest while the old one is still flying off the screen. The heap's sequences go to
 * whileOpen, so they end with the window.
 */
#include "screens/harvest/harvest_window.h"

#include "core/game_time.h"
#include "media/sound_manager.h"
#include "save/cards.h"
#include "save/equips.h"
#include "save/harvest.h"
#include "screens/main/currency_fly.h"
#include "ui/grid.h"
#include "ui/rows.h"
#include "ui/window_ui.h"

using namespace engine;
using Vyx::Util::Utils::GetSecond3String;

namespace {

constexpr size_t kCells = 6;  // gold and each kind of scroll: there are never more
constexpr Grid kRow{int(kCells), {99, 0}, {-247.5f, 0}};
constexpr float kCell = 0.57f;

}  // namespace

void AdHarvestUICtrl::OnInit() {
  Button_Harvest->onClick = {this, &AdHarvestUICtrl::Take};
  Button_Harvest->onDisable = {this, [this] { whileOpen.Kill(Heap->Add()); }};
}

void AdHarvestUICtrl::OnOpen() {
  WindowUI::ShowCurrency(WindowID_Currency, mWindowID);
  taken_ = false;
  // No counted time is -1, so the ShowTime below draws even if the window reopens within the same
  // second.
  time_ = -1;
  LocalSave::mHarvest().refresh_rewards();
  Heap->Hero->InitWeapon(LocalSave::Equip_GetWeapon());
  ShowTime();
  ShowRewards();
  whileOpen.Kill(Heap->Rain());
  for (size_t i = 0; i < cells_.size(); ++i) {
    Object& cell = cells_[i]->GetObject();
    cell.SetActive(false);
    Timeline().Wait(0.2f + 0.03f * float(i)).Append(Pop(cell, 0, kCell, 0.2f).Ease(Ease::OutBack));
  }
}

void AdHarvestUICtrl::OnClose() { WindowUI::CloseCurrency(); }

void AdHarvestUICtrl::OnLanguageChange() { Text_Gold->Set("adharvest_minute", LocalSave::Card_GetHarvestGold()); }

void AdHarvestUICtrl::FrameStep() {
  if (!IsOpen() || taken_) return;
  ShowTime();
  if (!LocalSave::mHarvest().refresh_rewards()) return;
  ShowRewards();
  whileOpen.Kill(Heap->Add());
  Text_More->SetText("+" + std::to_string(LocalSave::Card_GetHarvestGold()));
  Text_More->GetObject().Get<StateMachine>()->Play("Rise");
}

void AdHarvestUICtrl::ShowTime() {
  auto& harvest = LocalSave::mHarvest();
  const int64_t time = harvest.harvest_time();
  // Frames come far more often than seconds; the rest runs when the stored time differs from the
  // new one.
  if (std::exchange(time_, time) == time) return;
  const bool ripe = harvest.can_reward();
  Text_Time->SetText(GetSecond3String(time));
  Text_Wait->SetText(GetSecond3String(harvest.wait_time()));
  // Ripe still holds the last state here, so the button pops once as the harvest ripens. This must
  // stay above SetActive.
  if (ripe && !Ripe->ActiveSelf()) Timeline().Append(Pop(Button_Harvest->GetObject(), 1.15f, 1, 0.25f));
  Ripe->SetActive(ripe);
  Waits->SetActive(!ripe);
  Button_Harvest->SetEnable(ripe);
  // Whole division drops the seconds: 3725 becomes 62 minutes, or 1.03 hours. After Take the time
  // starts anew, and a redraw would spoil the burst.
  if (!taken_) Heap->Show(double(time / 60) / 60);  // it grows by the minute
}

void AdHarvestUICtrl::ShowRewards() {
  const TableTool::Drops list = LocalSave::mHarvest().GetList();
  const size_t before = cells_.size();
  cells_.clear();
  FillRows<PropOneEquip>(*copycell, std::min(list.size(), kCells), [&](size_t i, PropOneEquip& cell) {
    cell.InitProp(list[i]);
    cell.SetButtonEnable(false);
    cell.Text_Value->SetBestFit(30, 44);
    kRow.Place(cell.GetObject(), int(i));
    cell.GetObject().SetLocalScale({kCell, kCell, 1});
    cells_.push_back(&cell);
  });
  for (size_t i = 0; i < cells_.size(); ++i) {
    // If two cells become three, cells 0 and 2 pop and cell 1 rests.
    if (i != 0 && i < before) continue;  // the gold has grown, or it is new
    Timeline().Append(Pop(cells_[i]->GetObject(), kCell * 1.25f, kCell, 0.2f));
  }
}

// It is the player's at once, and the next harvest begins. The rest only shows it.
void AdHarvestUICtrl::Take() {
  if (taken_) return;
  const LocalSave::Got got = LocalSave::mHarvest().Get_to_pack();
  // With nothing to take, taken_ stays false and the window keeps counting.
  if (got.list.empty()) return;
  taken_ = true;
  ShowTime();
  constexpr float kFlies = 0.45f, kUntilEmpty = 1.5f;
  const Vec3 hero{228, 80, 0};  // the way to the page on which scrolls are used
  for (auto& one : got.list) {
    if (one.can_fly())
      CurrencyFlyCtrl::PlayGet(TableTool::CurrencyType(one.id), one.count, Heap->Hero->GetObject().Position());
  }
  for (auto& cell : cells_) {
    Sequence& way = Timeline();
    // Currency has its own flight above, so its cell just shrinks where it is; other cells travel
    // first.
    if (cell->data().type != TableTool::PropType::eCurrency)
      way.Append(MoveTo(cell->GetObject(), hero, kFlies).Ease(Ease::InBack));
    way.Append(ScaleTo(cell->GetObject(), 0, 0.12f));
  }
  Heap->Hero->Cheer();
  whileOpen.Kill(Heap->Burst());
  Timeline().Wait(kUntilEmpty).Call({this, [this] { CloseWindow(); }});
}
