/*
 * Asks whether the player will rate the game and, on ok, opens the store page. OnRegisterOnce
 * wires the two buttons, OnRegisterEvery takes hold of the game's time and starts the animations,
 * and OnRemoveAfter lets the time go and shows the game-over window. Both buttons close the
 * window, so either answer leads on to the result.
 */
#include "screens/settings/store_page.h"

#include "battle/game_logic.h"
#include "engine/device.h"
#include "engine/sequence.h"
#include "engine/settings.h"
#include "engine/state_machine.h"
#include "ui/button_ctrl.h"
#include "ui/window_ui.h"

using namespace engine;

std::string RateUrlManager::getAppUrl() { return Settings::Get().GetText(kAddress); }
void RateUrlManager::OpenAppUrl() {
  if (HasApp()) Device::Get().OpenAddress(getAppUrl());
}

void RateModuleMediator::CloseRate() { WindowUI::CloseWindow(WindowID_Rate); }

void RateModuleMediator::OnRegisterOnce() {
  MonoView()->Find("Middle/ok/Button_ok")->Get<ButtonCtrl>()->onClick = [] {
    CloseRate();
    RateUrlManager::OpenAppUrl();
  };
  MonoView()->Find("Middle/cancel/Button_Cancel")->Get<ButtonCtrl>()->onClick = [] { CloseRate(); };
}

void RateModuleMediator::OnRegisterEvery() {
  time_ = GameLogic::HoldTime();
  // Without a page in the store there is nothing to ask for.
  MonoView()->SetActive(RateUrlManager::HasApp());
  // Closing goes through a sequence instead of a direct call in the middle of registering; the
  // view is already hidden by then.
  if (!RateUrlManager::HasApp()) Sequence::Make().Call([] { CloseRate(); }).Unscaled();
  MonoView()->Find("Middle/Text_Title")->Get<StateMachine>()->Play("RateUITitleShow");
  for (const char* button : {"ok", "cancel"}) {
    MonoView()->Find("Middle")->Find(button)->Get<StateMachine>()->Play("RateUIButtonShow");
  }
}

void RateModuleMediator::OnRemoveAfter() {
  // Let go before the next window is shown, so that it does not open under this one's hold on the
  // time.
  time_.reset();
  WindowUI::ShowWindow(WindowID_GameOver);
}
