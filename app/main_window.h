// The plain main window, until the menu stands: the way into the battle yard, and to the samples of the engine layer.
#pragma once

#include <string_view>

#include "engine/ui/controls.h"

class MainWindow : public engine::Component {
 public:
  engine::Ref<engine::Button> Play, Samples;

  static void Open();

  void Created() override;
  static void Fields(engine::Fields<MainWindow>& f) { f("Play", &MainWindow::Play)("Samples", &MainWindow::Samples); }
};

// A line over everything for a moment, so high above the lower edge in parts of the screen. The next one replaces it.
void ShowTip(std::string_view text, float height);
