// The window that tunes the joystick and the delay before things can be picked up, for whoever makes the game. What a
// slider says is stored at once (core/setting_debug.h), and the stick of the running game follows.
#pragma once

#include "engine/ui/controls.h"
#include "ui/window_ui.h"

class SettingDebugMediator : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> ContentParent;  // a row for each value, of the value's name

  void OnOpen() override;  // shows what is stored
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(ContentParent)); }
};
