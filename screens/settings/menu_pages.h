// Two small pages for the menu: the settings, and one that only promises.
#pragma once

#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

// Its rows are those of setting_rows.h that the panel has.
class MainUIPage4Ctrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> window, titleparent;
  engine::Ref<Label> Text_Setting;
  engine::Ref<engine::Text> Text_UserID, Text_Version;
  engine::Ref<ButtonCtrl> ButtonCtrl_Close;

  void OnInit() override;
  void OnOpen() override { window->SetActive(true); }
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f("window", window)("titleparent", titleparent)("Text_Setting", Text_Setting)(
                                     "Text_UserID", Text_UserID)("Text_Version", Text_Version)("ButtonCtrl_Close",
                                                                                               ButtonCtrl_Close);
  }
};

class MainUIPage3Ctrl : public MediatorCtrlBase {
 public:
  engine::Ref<Label> Text_Soon;

  void OnLanguageChange() override { Text_Soon->Set("Main_CommingSoon"); }
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f("Text_Soon", Text_Soon); }
};
