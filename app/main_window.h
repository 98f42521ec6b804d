// The plain main window, until the menu stands: the way into the battle yard, and to the samples of the engine layer.
#pragma once

#include <string_view>

#include "engine/ui/controls.h"
#include "ui/window_ui.h"

class MainWindow : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Button> Play, Samples, Button_Language;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f("Play", Play)("Samples", Samples)("Button_Language", Button_Language);
  }
};

// A line over everything for a moment, so high above the lower edge in parts of the screen. The next one replaces it.
void ShowTip(std::string_view text, float height);
