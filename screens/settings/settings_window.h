// The settings: the hero between his two switches, and the rows of setting_rows.h.
#pragma once

#include "engine/state_machine.h"
#include "screens/hero/hero_figure.h"
#include "screens/settings/setting_rows.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

// Holds the music and sound rows by reference because their switches drive Stage and the hero. For
// a language change all rows, these two included, are found by type below the window, so another
// SettingRow needs no field here.
class SettingUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::StateMachine> Stage;
  engine::Ref<CharUIHeroCtrl> Hero;
  engine::Ref<SettingMusicCtrl> mMusicCtrl;
  engine::Ref<SettingSoundCtrl> mSoundCtrl;
  engine::Ref<Label> Text_UserID, Text_Version;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(Stage, Hero, mMusicCtrl, mSoundCtrl, Text_UserID, Text_Version));
  }

 private:
  void TurnWords();
  // The code of the language last seen; the words turn only when the current one differs.
  std::string language_;
};
