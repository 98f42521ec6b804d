/*
 * Runs the settings window: the music and sound switches play states on Stage and make the hero
 * cheer when turned on, opening brings weapon and music state up to date, and a language change
 * fills the rows and texts again. language_ holds the code last seen, so that OnLanguageChange can
 * tell a new language from a mere refresh.
 */
#include "screens/settings/settings_window.h"

#include <algorithm>

#include "core/platform_helper.h"
#include "engine/numbers.h"
#include "media/sound_manager.h"
#include "save/equips.h"
#include "save/user_info.h"

using namespace engine;

void SettingUICtrl::OnInit() {
  mMusicCtrl->onSwitch = Bound(this, [this](bool on) {
    Stage->Play(on ? "Dance" : "Stop");
    if (on) Hero->Cheer();
  });
  mSoundCtrl->onSwitch = Bound(this, [this](bool on) {
    Stage->Play(on ? "Hears" : "Ear");
    if (on) Hero->Cheer();
  });
}

void SettingUICtrl::OnOpen() {
  SoundManager::Get().PlayUI(SoundUIType::ePopUI);
  language_ = LanguageManager::Get().GetLanguageString();
  Hero->InitWeapon(LocalSave::Equip_GetWeapon());
  Stage->Play("Show");
  Stage->Play(SoundManager::Get().GetMusic() ? "Dance" : "Quiet");
}

void SettingUICtrl::OnLanguageChange() {
  for (auto* row : GetObject().GetAllBelow<SettingRow>()) row->UpdateLanguage();
  Text_Version->Set("AppVersion", PlatformHelper::GetAppVersionName());
  // There is none before the first answer of the game server.
  if (uint64_t id = LocalSave::GetServerUserID())
    Text_UserID->Set("设置_玩家ID", id);
  else
    Text_UserID->SetText("");
  // exchange stores the new code and hands back the old one. The right side is bound by reference,
  // so the comparison reads the new code.
  if (std::exchange(language_, LanguageManager::Get().GetLanguageString()) != language_) TurnWords();
}

// All words turn over once, from top to bottom.
void SettingUICtrl::TurnWords() {
  constexpr float kTurns = 0.2f, kAcross = 0.25f;
  const Rect window = GetObject().GetRect()->WorldRect();
  for (Text* text : GetObject().GetAllBelow<Text>()) {
    // 0 at the window's top edge and 1 at its bottom: a text halfway down waits 0.25 * 0.5 =
    // 0.125. The clamp below keeps texts outside the window within the same span.
    const float depth = (window.Top() - text->GetObject().Position().y) / window.height;
    // Flattened at once, so a text stays unseen until its turn comes. The sequence ends at scale
    // 1, whatever the text had before.
    text->GetObject().SetLocalScale({1, 0, 1});
    Sequence::Make(text)
        .Wait(kAcross * std::clamp(depth, 0.f, 1.f))
        .Append(ScaleTo(text->GetObject(), 1, kTurns).Ease(Ease::OutBack))
        .Unscaled();
  }
}
