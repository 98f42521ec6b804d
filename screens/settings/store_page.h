// The game's page in the store, and the question whether the player likes it here.
//
// The page's address is a stored setting. While there is none, nothing offers to open it.
#pragma once

#include <string>

#include "ui/window_mediator.h"

class RateUrlManager {
 public:
  static constexpr const char* kAddress = "store_address";  // https

  static std::string getAppUrl();
  static bool HasApp() { return !getAppUrl().empty(); }
  static void OpenAppUrl();
};

// Asked over a run that has ended; its result follows.
class RateModuleMediator : public WindowMediator {
 public:
  using WindowMediator::WindowMediator;
  void OnRegisterOnce() override;
  void OnRegisterEvery() override;
  void OnRemoveAfter() override;

 private:
  static void CloseRate();
  std::shared_ptr<void> time_;  // held while it asks
};
