// The screen of every run. Opening it begins the battle, closing it takes the battle down. Each mode has a display of
// its own, which is kept for the next run.
#pragma once

#include "ui/window_mediator.h"

class BattleModuleMediator : public WindowMediator {
 public:
  static constexpr const char* NAME = "BattleModuleMediator";
  static constexpr const char* Event_GetGoldPosition = "Event_GetGoldPosition";
  using WindowMediator::WindowMediator;

  void OnRegisterEvery() override;
  void OnRemoveAfter() override;
  void OnHandleNotification(const Notification& notification) override;
  void OnLanguageChange() override;
  std::any GetEvent(std::string_view eventName) override;

 private:
  MediatorCtrlBase* Display(const char* panel);
  engine::Ref<MediatorCtrlBase> mCurrentModeCtrl_;
};
