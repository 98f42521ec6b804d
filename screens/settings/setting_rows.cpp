#include "screens/settings/setting_rows.h"

#include "battle/resolution.h"
#include "core/platform_helper.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "sdk/zyqsdk.h"
#include "ui/window_ui.h"

void SettingRow::Opens(ButtonCtrl& button, WindowID window) {
  button.onClick = [window] { WindowUI::ShowWindow(window); };
  GetObject().SetActive(WindowUI::CanShow(window));
}

void SettingMusicCtrl::Created() {
  Button_Music->onClick = {this, [this] { Button_Music->SetSwitch(SoundManager::Get().ChangeMusic()); }};
  UpdateLanguage();
}
void SettingMusicCtrl::UpdateLanguage() { Button_Music->SetSwitch(SoundManager::Get().GetMusic()); }

void SettingSoundCtrl::Created() {
  Button_Sound->onClick = {this, [this] { Button_Sound->SetSwitch(SoundManager::Get().ChangeSound()); }};
  UpdateLanguage();
}
void SettingSoundCtrl::UpdateLanguage() { Button_Sound->SetSwitch(SoundManager::Get().GetSound()); }

void SettingLanguageCtrl::Created() {
  Opens(*Button_Language, WindowID_Language);
  UpdateLanguage();
}
void SettingLanguageCtrl::UpdateLanguage() {
  std::string current = LanguageManager::Get().GetLanguageString();
  std::string_view name = "English";  // a language of the device may not be among those to choose from
  for (auto& choice : LanguageManager::languagedic) name = choice.code == current ? choice.name : name;
  Text_Language->SetText(name);
}

void SettingQualityCtrl::Created() {
  Button_Quality->onClick = {this, [this] {
                               int most = PlatformHelper::GetFlagShip() ? 3 : 2;
                               GameLogic::SetQualityID(GameLogic::QualityID() < most ? GameLogic::QualityID() + 1 : 1);
                               UpdateLanguage();
                             }};
  UpdateLanguage();
}
void SettingQualityCtrl::UpdateLanguage() {
  constexpr const char* names[] = {"设置_画面质量_低", "设置_画面质量_中", "设置_画面质量_高"};
  Text_Quality->SetText(LanguageManager::Get().GetLanguageByTID(names[std::clamp(GameLogic::QualityID(), 1, 3) - 1]));
}

void SettingExitUICtrl::Created() { Button_Exit->onClick = [] { ZYQSDK::ExitGame(); }; }
