/*
 * Handles two small menus: one resumes or drops a run that was left, the other leads to places
 * where the player gets stronger. In the second, each entry carries a number that WayOf turns into
 * a window; the same lookup decides whether the entry is seen and where a press goes.
 */
#include "screens/main/small_windows.h"

#include "save/battle_in.h"
#include "screens/main/main_window.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;

void CheckBattleInUICtrl::OnInit() {
  Button_Sure->onClick = [] {
    WindowUI::ShowLoading([] { LocalSave::BattleIn_Check(); }, {}, {}, BattleLoadProxy::LoadingType::eMiss);
  };
  Button_Refuse->onClick = Bound(this, [this] {
    LocalSave::BattleIn_DeInit();
    CloseWindow();
  });
}

void CheckBattleInUICtrl::OnOpen() {
  const LocalSave::BattleInBase* run = LocalSave::BattleIn_GetLeft();
  // The text moves up to make room for the road, which is drawn only if a run is left.
  Text_Content->GetRect()->SetAnchoredPosition({0, run ? 122.f : 24.f});
  Road->GetObject().SetActive(run);
  if (run) Road->Walk(run->stage, run->layer);
}

namespace {

constexpr int kFusion = 2;
// By the numbers that the entries carry.
constexpr WindowID kWays[] = {WindowID_DailyTask, WindowID_Wanted, WindowID_EquipCombine, WindowID_Invaild,
                              WindowID_ActiveMain};

WindowID WayOf(int index) { return index >= 0 && index < int(std::size(kWays)) ? kWays[index] : WindowID_Invaild; }

}  // namespace

void StrengthenUICtrl::OnInit() {
  for (auto* entry : GetObject().GetAllBelow<StrengthContent>()) entry->onClick = {this, &StrengthenUICtrl::GoIndex};
}
void StrengthenUICtrl::OnOpen() {
  constexpr float kRow = 150, kTitle = 120;
  const Grid rows{1, {0, kRow}, {0, -kTitle - kRow / 2}};
  int shown = 0;
  for (auto* entry : GetObject().GetAllBelow<StrengthContent>()) {
    WindowID way = WayOf(entry->ContentIndex);
    // Entry 3 and numbers outside the table have no window: they are always shown, and a press
    // only closes this one. It counts on WindowID_Invaild being zero.
    bool there = !way || WindowUI::CanShow(way);
    entry->GetObject().SetActive(there);
    // Only visible entries are counted, so hidden ones leave no gap; three give a panel 600 high.
    if (there) rows.Place(entry->GetObject(), shown++);
  }
  Panel->GetRect()->SetSize({Panel->GetRect()->Width(), kTitle + kRow * float(shown) + 30});
}
void StrengthenUICtrl::GoIndex(int index) {
  CloseWindow();
  // The page is changed first, so that the window then opens over it.
  if (index == kFusion) MainModuleCtrl::GotoMainPage(MainDownCtrl::kEquip);
  if (WindowID way = WayOf(index)) WindowUI::ShowWindow(way);
}
