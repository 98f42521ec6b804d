/*
 * Gives the settings rows their behaviour: Created wires a row's button, and UpdateLanguage shows
 * the present state without sliding. A click on music or sound changes the setting first, then
 * slides the switch to the value that came back and passes it to onSwitch. Rows that lead to
 * another window share Opens.
 */
#include "screens/settings/setting_rows.h"

#include "battle/resolution.h"
#include "core/platform_helper.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "sdk/zyqsdk.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;

void SettingRow::Opens(ButtonCtrl& button, WindowID window) {
  button.onClick = [window] { WindowUI::ShowWindow(window); };
  GetObject().SetActive(WindowUI::CanShow(window));
}

// Draws the switch at any point between off, part 0, and on, part 1. The knob's x runs from -22 to
// 22: at part 0.25 it is 22 * (0.5 - 1) = -11, while On gets a quarter of the switch's width.
void SlabSwitch::Place(float part) {
  constexpr float kWay = 22;
  part_ = part;
  Knob->GetRect()->SetAnchoredPosition({kWay * (2 * part - 1), Knob->GetRect()->AnchoredPosition().y});
  On->GetRect()->SetSizeDelta({GetObject().GetRect()->Width() * part, 0});
}
void SlabSwitch::Show(bool on) {
  // A slide still running would go on calling Place and overwrite the position set below.
  if (sliding_) sliding_->Kill();
  SetSwitch(on);
  Place(on ? 1 : 0);
}
void SlabSwitch::Slide(bool on) {
  if (sliding_) sliding_->Kill();
  SetSwitch(on);
  // It starts from part_, wherever the knob is now, so a click in the middle of a slide turns it
  // round without a jump.
  sliding_ = &Sequence::Make(this)
                  .Append(ValueTo(part_, on ? 1 : 0, 0.12f, [this](float part) { Place(part); }))
                  .Append(Pop(*Knob, 1.2f, 1, 0.1f))
                  .Unscaled();
}

void SettingMusicCtrl::Created() {
  Button_Music->onClick = Bound(this, [this] {
    const bool on = SoundManager::Get().ChangeMusic();
    Button_Music->Slide(on);
    onSwitch(on);
  });
}
void SettingMusicCtrl::UpdateLanguage() { Button_Music->Show(SoundManager::Get().GetMusic()); }

void SettingSoundCtrl::Created() {
  Button_Sound->onClick = Bound(this, [this] {
    const bool on = SoundManager::Get().ChangeSound();
    Button_Sound->Slide(on);
    if (on) SoundManager::Get().PlayUI(eButton_Big);  // the click itself was not heard
    onSwitch(on);
  });
}
void SettingSoundCtrl::UpdateLanguage() { Button_Sound->Show(SoundManager::Get().GetSound()); }

void SettingLanguageCtrl::Created() { Opens(*Button_Language, WindowID_Language); }
void SettingLanguageCtrl::UpdateLanguage() {
  std::string current = LanguageManager::Get().GetLanguageString();
  std::string_view name = "English";  // a language of the device may not be among those to choose from
  for (auto& choice : LanguageManager::languagedic) name = choice.code == current ? choice.name : name;
  Text_Language->SetText(name);
}

// The highest quality a click can reach; the lowest is 1.
int SettingQualityCtrl::Most() { return PlatformHelper::GetFlagShip() ? 3 : 2; }
void SettingQualityCtrl::Created() {
  Button_Quality->onClick = Bound(this, [this] {
    const int now = GameLogic::QualityID();
    // Steps up by one and wraps round: with Most() at 2 the clicks give 1, 2, 1, and a stored 3
    // also goes to 1.
    GameLogic::SetQualityID(now < Most() ? now + 1 : 1);
    UpdateLanguage();
    for (auto& step : Steps) {
      // The steps were set active or not by UpdateLanguage just before, so it has to run first.
      if (step->Active()) Play(Pop(step->GetObject(), 1.4f, 1, 0.14f)).Unscaled();
    }
  });
}
void SettingQualityCtrl::UpdateLanguage() {
  constexpr const char* names[] = {"设置_画面质量_低", "设置_画面质量_中", "设置_画面质量_高"};
  // Keeps the index into names between 0 and 2, whatever id is stored.
  const int now = std::clamp(GameLogic::QualityID(), 1, 3);
  Text_Quality->SetText(LanguageManager::Get().GetLanguageByTID(names[now - 1]));
  for (int i = 0; i < int(Steps.size()); ++i) {
    // The larger of the two counts, so a stored 3 shows three steps even where Most() is 2. With
    // Most() at 3 and quality 2, two steps are white and the third is dim.
    Steps[size_t(i)]->GetObject().SetActive(i < std::max(Most(), now));
    Steps[size_t(i)]->SetColour(i < now ? Colour{1, 1, 1, 1} : Colour{0.35f, 0.3f, 0.75f, 1});
  }
}

void SettingExitUICtrl::Created() {
  Button_Exit->onClick = [] { ZYQSDK::ExitGame(); };
}
