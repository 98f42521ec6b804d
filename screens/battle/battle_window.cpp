/*
 * Picks the panel that fits the mode of the run, starts the battle behind it and takes both down
 * again. OnRegisterEvery prepares the run's data first, because the mode is read from it; then it
 * shows the panel, sets up the mode and opens the display, and OnRemoveAfter closes it all. In
 * between, notifications, language changes and queries are handed on to the current display, and
 * come to nothing while there is none.
 */
#include "screens/battle/battle_window.h"

#include "actors/camera_control.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/report.h"
#include "modes/release_mode_manager.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

namespace {

BattleModuleData& Run() { return BattleModuleData::Get(); }

// Null stands for a mode without a display; OnRegisterEvery then starts no battle.
const char* PanelOf(int mode) {
  switch (mode) {
    case GameMode::eLevel:
    case GameMode::eGold1:
    case GameMode::eChest1:
      return "BattleLevelPanel";
    case GameMode::eChallenge101:  // the player sees the clock
    case GameMode::eChallenge102:
    case GameMode::eChallenge103:
    case GameMode::eChallenge104:
    case GameMode::eBombRun:
    case GameMode::eBombDodge:
    case GameMode::eFlyDodge:
      return "BattleChallengePanel101";
    case GameMode::eMatchDefenceTime:
      return "BattleMatchDefenceTime";
    default:
      return nullptr;
  }
}

}  // namespace

MediatorCtrlBase* BattleModuleMediator::Display(const char* panel) {
  engine::Object& window = *MonoView();
  // Init is called only on a panel that has just been made; one that is found again is merely
  // switched on and brought to the front.
  if (engine::Object* kept = window.Find(panel)) {
    kept->SetActive(true);
    kept->SetLast();
    return kept->GetBelow<MediatorCtrlBase>();
  }
  engine::Object& made = UIResourceCreator::Get(std::string("UIPanel/BattleUI/") + panel, &window);
  auto* display = made.GetBelow<MediatorCtrlBase>();
  display->Init(WindowID_Battle);
  return display;
}

void BattleModuleMediator::OnRegisterEvery() {
  mCurrentModeCtrl_ = nullptr;
  Run().Prepare();
  const char* panel = PanelOf(Run().GetMode());
  if (panel) mCurrentModeCtrl_ = Display(panel);
  // The mode is set up last in this test, so nothing of it is started when the panel or the
  // release is not there.
  if (!panel || !GameLogic::Release() || !GameLogic::Release()->Mode().Init()) {
    // The menu has closed already: without a battle it comes back, but not in the middle of this opening.
    core::Reported(NAME, "In {0} the GameNode.{1} is not achieve!", NAME, Run().GetMode());
    // A display that was never opened must not be closed by OnRemoveAfter.
    mCurrentModeCtrl_ = nullptr;
    engine::Sequence::Make(this).Unscaled().Wait(0).Call([] { WindowUI::ShowWindow(WindowID_Main); });
    return;
  }
  if (CameraControlM* camera = CameraControlM::Instance()) camera->ResetCameraSize();
  mCurrentModeCtrl_->Open();
  mCurrentModeCtrl_->OnLanguageChange();
  if (battle::Challenge* challenge = Run().GetChallenge()) challenge->Start();
}

void BattleModuleMediator::OnRemoveAfter() {
  if (mCurrentModeCtrl_) {
    mCurrentModeCtrl_->Close();
    for (auto& panel : MonoView()->Children()) panel->SetActive(false);
  }
  mCurrentModeCtrl_ = nullptr;
  Run().PutBack();
}

void BattleModuleMediator::OnHandleNotification(const Notification& notification) {
  if (mCurrentModeCtrl_) mCurrentModeCtrl_->OnHandleNotification(notification);
}
void BattleModuleMediator::OnLanguageChange() {
  if (mCurrentModeCtrl_) mCurrentModeCtrl_->OnLanguageChange();
}
std::any BattleModuleMediator::GetEvent(std::string_view eventName) {
  return mCurrentModeCtrl_ ? mCurrentModeCtrl_->OnGetEvent(eventName) : std::any();
}
