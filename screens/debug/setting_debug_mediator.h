// The window that tunes the joystick and the delay before things can be picked up, for whoever makes the game. What a
// slider says is stored at once (core/setting_debug.h), and the stick of the running game follows.
#pragma once

#include "engine/ui/controls.h"

class SettingDebugMediator : public engine::Component {
 public:
  engine::Ref<engine::Button> Button_Close;
  engine::Ref<engine::Object> ContentParent;  // a row for each value, of the value's name

  static void Open();
  void Close() { GetObject().SetActive(false); }

  void Created() override;
  void Activated() override;  // shows what is stored
  static void Fields(engine::Fields<SettingDebugMediator>& f) {
    f("Button_Close", &SettingDebugMediator::Button_Close)("ContentParent", &SettingDebugMediator::ContentParent);
  }
};
