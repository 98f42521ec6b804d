#include "screens/match/match_result.h"

#include "battle/battle_module_data.h"
#include "skills/change_energy_manager.h"
#include "ui/window_ui.h"

void GameOverMatchDefenceTimeCtrl::OnInit() {
  mCloseCtrl->OnClose = [] {
    ChangeEnergyManager::Get().ClearEnergy();
    WindowUI::ShowLoading([] { WindowUI::ShowWindow(WindowID_Main); }, {}, {}, BattleLoadProxy::LoadingType::eMiss);
  };
}
void GameOverMatchDefenceTimeCtrl::OnOpen() {
  Text_Result->SetText(BattleModuleData::Get().Win() ? "You win!" : "You loss.");
  mCloseCtrl->Show(false);
  whileOpen.Kill(engine::Sequence::Make(this).Wait(1).Call([this] { mCloseCtrl->Show(true); }).Unscaled());
}
