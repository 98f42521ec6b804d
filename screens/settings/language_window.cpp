/*
 * Lists the languages of LanguageManager::languagedic and switches to the one tapped. The list
 * asks UpdateChildCallBack to fill a row for an index, and the row's tap leads to OnClickLanguage.
 * That changes the language and refreshes the list, so the mark moves to the new choice.
 */
#include "screens/settings/language_window.h"

#include "media/language_manager.h"
#include "media/sound_manager.h"

void LanguageOneCtrl::Created() {
  // OnClickButton is looked up at the click, so the window can set it after Created.
  Button_Language->onClick.Add({this, [this] { OnClickButton(*this); }});
}

void LanguageOneCtrl::Init(std::string_view code, std::string_view name) {
  mLanguage = code;
  Text_Language->SetText(name);
  fg->SetActive(mLanguage == LanguageManager::Get().GetLanguageString());
}

void LanguageUICtrl::OnInit() { mInfinity->updatecallback = {this, &LanguageUICtrl::UpdateChildCallBack}; }

void LanguageUICtrl::OnOpen() {
  SoundManager::Get().PlayUI(SoundUIType::ePopUI);
  mInfinity->Show(int(LanguageManager::languagedic.size()));
}

void LanguageUICtrl::UpdateChildCallBack(int index, LanguageOneCtrl& one) {
  const auto& choice = LanguageManager::languagedic[size_t(index)];
  one.Init(choice.code, choice.name);
  // Assigned rather than added, so a row filled again still has one handler.
  one.OnClickButton = {this, &LanguageUICtrl::OnClickLanguage};
}

void LanguageUICtrl::OnClickLanguage(LanguageOneCtrl& one) {
  LanguageManager::Get().ChangeLanguage(one.mLanguage);
  mInfinity->Refresh();
}
