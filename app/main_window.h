// The plain main window: the way into the yard, until the menu stands.
#pragma once

#include <string_view>

#include "engine/ui/controls.h"

class MainWindow : public engine::Component {
 public:
  engine::Ref<engine::Button> Play;

  static void Open();

  void Created() override;
  static void Fields(engine::Fields<MainWindow>& f) { f("Play", &MainWindow::Play); }
};

// A line over everything for a moment, so high above the lower edge in parts of the screen. The next one replaces it.
void ShowTip(std::string_view text, float height);
