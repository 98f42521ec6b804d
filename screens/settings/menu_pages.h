// A page for the menu that only promises.
#pragma once

#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

class MainUIPage3Ctrl : public MediatorCtrlBase {
 public:
  engine::Ref<Label> Text_Soon;

  void OnLanguageChange() override { Text_Soon->Set("Main_CommingSoon"); }
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Text_Soon)); }
};
