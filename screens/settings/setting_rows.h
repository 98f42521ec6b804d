// What the player can set, a row each. Whoever shows settings puts the rows together; their captions are labels.
#pragma once

#include "engine/sequence.h"
#include "engine/ui/text.h"
#include "ui/button_ctrl.h"
#include "ui/window_id.h"

class SettingRow : public engine::Component {
 public:
  virtual void UpdateLanguage() {}  // shows how things stand, in the player's language

 protected:
  void Opens(ButtonCtrl& button, WindowID window);  // a row whose window is not there hides
};

// A slab that is green while on. Its knob slides over, and the colour follows it.
class SlabSwitch : public ButtonSwitchCtrl {
 public:
  engine::Ref<engine::Object> On, Knob;

  void Show(bool on);   // as it is
  void Slide(bool on);  // a finger has changed it

  void Fields(engine::Fields& f) { ButtonSwitchCtrl::Fields(f), f(FIELDS(On, Knob)); }

 private:
  void Place(float part);
  float part_ = 0;
  engine::Ref<engine::Sequence> sliding_;
};

class SettingMusicCtrl : public SettingRow {
 public:
  engine::Ref<SlabSwitch> Button_Music;
  engine::Callback<void(bool on)> onSwitch;
  void Created() override;
  void UpdateLanguage() override;
  void Fields(engine::Fields& f) { f(FIELDS(Button_Music)); }
};

class SettingSoundCtrl : public SettingRow {
 public:
  engine::Ref<SlabSwitch> Button_Sound;
  engine::Callback<void(bool on)> onSwitch;
  void Created() override;
  void UpdateLanguage() override;
  void Fields(engine::Fields& f) { f(FIELDS(Button_Sound)); }
};

class SettingLanguageCtrl : public SettingRow {
 public:
  engine::Ref<ButtonCtrl> Button_Language;
  engine::Ref<engine::Text> Text_Language;  // the name of the current one
  void Created() override;
  void UpdateLanguage() override;
  void Fields(engine::Fields& f) { f(FIELDS(Button_Language, Text_Language)); }
};

// How finely a battle is drawn, from the next one on.
class SettingQualityCtrl : public SettingRow {
 public:
  engine::Ref<ButtonCtrl> Button_Quality;
  engine::Ref<engine::Text> Text_Quality;
  std::vector<engine::Ref<engine::Image>> Steps;  // as many as the phone knows
  void Created() override;
  void UpdateLanguage() override;
  void Fields(engine::Fields& f) { f(FIELDS(Button_Quality, Text_Quality, Steps)); }

 private:
  static int Most();
};

class SettingProducterCtrl : public SettingRow {
 public:
  engine::Ref<ButtonCtrl> Button_producter;
  void Created() override { Opens(*Button_producter, WindowID_Producer); }
  void Fields(engine::Fields& f) { f(FIELDS(Button_producter)); }
};

class SettingReportCtrl : public SettingRow {
 public:
  engine::Ref<ButtonCtrl> Button_Report;
  void Created() override { Opens(*Button_Report, WindowID_Report); }
  void Fields(engine::Fields& f) { f(FIELDS(Button_Report)); }
};

class SettingExitUICtrl : public SettingRow {
 public:
  engine::Ref<ButtonCtrl> Button_Exit;
  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(Button_Exit)); }
};
