// The plain main window, until the menu stands: the way into the battle yard, and to the samples of the engine layer.
#pragma once

#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"

class MainWindow : public MediatorCtrlBase {
 public:
  engine::Ref<ButtonCtrl> Play, Samples, Button_Language;

  void OnInit() override;
  void OnOpen() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f("Play", Play)("Samples", Samples)("Button_Language", Button_Language);
  }
};
