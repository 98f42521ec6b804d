// The game's windows, by their numbers.
//
//   WindowUI::ShowWindow(WindowID::WindowID_Language);
//
// A window is a panel: a template with a MediatorCtrlBase on it, and a row in window_ui.cpp that says where it lies. It
// is made when it opens and destroyed when it closes.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "core/doors.h"
#include "engine/callback.h"
#include "engine/object.h"
#include "engine/service.h"
#include "ui/power_update.h"

enum WindowID {
  WindowID_Main = 1,
  WindowID_Battle = 3,
  WindowID_Loading = 5,
  WindowID_Login = 38,
  WindowID_SettingDebug = 53,
  WindowID_Language = 54,
  WindowID_VideoPlay = 67,
  WindowID_ForceUpdate = 69,
};

// What a window does. All of it may be left out.
class MediatorCtrlBase : public engine::Component {
 public:
  virtual void OnInit() {}  // once, before it opens
  virtual void OnOpen() {}
  virtual void OnLanguageChange() {}  // sets its texts: after OnOpen, and when the player chooses another language
  virtual void OnClose() {}
};

void PopUp(engine::Object& panel);  // it springs open, also while the game is paused

class WindowUI : public engine::Service<WindowUI>, core::Answers<core::Screens> {
 public:
  // With all windows that are open now, the lowest first.
  engine::CallbackList<void(int id, std::span<const int> open)> OnInGameWindowOpen, OnInGameWindowClose;

  static bool CanShow(WindowID id);     // there is such a window
  static bool ShowWindow(WindowID id);  // false when there is none; one that is open comes to the front
  static void CloseWindow(WindowID id);
  static bool IsWindowOpened(WindowID id) { return Get().Find(id); }

 private:
  struct Open {
    int id;
    engine::Ref<engine::Object> panel;
  };
  engine::Object* Find(int id) const;
  std::vector<int> OpenIds() const;
  void SendNotification(std::string_view name) override;
  void ShowMask(bool show) override;
  void ReOpenMain() override;
  void ShowPowerUpdate(int before, int after) override { PowerUpdateCtrl::Show(before, after); }

  std::vector<Open> open_;
  engine::Ref<engine::Object> mask_;
  int masks_ = 0;  // how many want the mask
};
