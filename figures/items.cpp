// What it takes to make a piece stronger, and to open ten chests at once, for somebody who has come far.
#include <stdexcept>

#include "app/driver.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "figures/figures.h"
#include "player/worn.h"
#include "save/growth.h"
#include "save/shop_boxes.h"
#include "screens/equip/item_window.h"
#include "ui/window_ui.h"

using namespace engine;

// For who owns a thousand things. One press: from the finger to the new numbers; the picture comes with the next frame.
void ItemFigures() {
  constexpr int kThings = 1000, kPresses = 40, kLevel = 60, kLots = 100'000'000;
  Driver play({Resources::UsualFolder(), {}, false, 720, 1280});
  play.Frames(60);
  for (int id : {1020304, 1050104, 1050304, 1060104, 1060204}) Wear(id, kLevel);
  for (int i = 0; i < kThings; ++i) LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1010201 + i % 4, 1));
  LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(30102, kLots));
  LocalSave::Modify_Gold(kLots);
  LocalSave::SetLevel(60);
  for (int card = 0; card < kThings && LocalSave::DrawCard(); ++card) LocalSave::UserInfo_SetGold(kLots);
  LocalSave::UserInfo_SetGold(kLots);
  WindowUI::ShowWindow(WindowID_Char);  // the page behind follows every press
  play.Frames(30);
  WindowUI::Show<EquipInfoModuleProxy>(WindowID_EquipInfo, {LocalSave::GetPropByID(1020304)});
  play.Frames(30);
  auto* window = Scene::Get().FindComponent<EquipInfoUICtrl>();
  std::vector<double> taken;
  for (int i = 0; i < kPresses; ++i) taken.push_back(BestMs(1, [&] { window->Button_Upgrade->onClick(); }));
  if (LocalSave::GetPropByID(1020304)->Level != kLevel + kPresses) throw std::logic_error("a level was refused");
  std::ranges::nth_element(taken, taken.begin() + kPresses / 2);
  Print("raise_us", taken[kPresses / 2] * 1000, "us");

  taken.clear();
  constexpr auto kChest = LocalSave::BoxChoose_DiamondNormal;
  for (int i = 0; i < kPresses; ++i) {
    LocalSave::UserInfo_SetDiamond(kLots);
    taken.push_back(BestMs(1, [&] { LocalSave::OpenBox(kChest, true, LocalSave::NextBox(kChest, true)); }));
  }
  if (LocalSave::GetDiamond() == kLots) throw std::logic_error("no chest was opened");
  std::ranges::nth_element(taken, taken.begin() + kPresses / 2);
  Print("chests_10_us", taken[kPresses / 2] * 1000, "us");
}
