/*
 * Runs two windows that are opened with callbacks in their arguments. OnOpen copies these into
 * mTransfer, or an empty set if none came, and a button or the end of the film takes the callback
 * out and calls it. Music pauses while the film's window is open.
 */
#include "screens/start/outside_windows.h"

#include "engine/numbers.h"
#include "engine/sequence.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "save/user_info.h"

using namespace engine;

// --- another account ---

void ChangeAccountUICtrl::OnInit() {
  // What it leads to loads the menu anew, and this window goes with it.
  Button_Sure->onClick = [this] { std::exchange(mTransfer.callback_sure, {})(); };
  // The callback is moved out before it runs, so its slot is already empty while it does its work.
  Button_Refuse->onClick = [this] {
    CloseWindow();
    std::exchange(mTransfer.callback_confirm, {})();
  };
}
void ChangeAccountUICtrl::OnOpen() {
  const auto* given = Arguments<ChangeAccountProxy>();
  mTransfer = given ? *given : ChangeAccountProxy::Transfer();
}
void ChangeAccountUICtrl::OnLanguageChange() {
  Text_Content->SetText(LanguageManager::Get().GetLanguageByTID("changeaccount_content", LocalSave::GetUserName()));
}

// --- the film ---

void AdInsideTimeCtrl::Show(float current, float all) {
  Text_Time->SetText(ToText(ToInt(all - current)));
  // After 10 of 40 seconds the ring is 0.75 full; a length of 0 gives an empty ring instead of a
  // division by zero.
  Image_Circle->SetFillAmount(all > 0 ? 1 - current / all : 0);
}

void AdInsideUICtrl::OnInit() {
  Film->OnPlayEnd.Add(Bound(this, [this] {
    CloseWindow();
    std::exchange(mTransfer.finish_callback, {})();
  }));
}
void AdInsideUICtrl::OnOpen() {
  SoundManager::Get().PauseBackgroundMusic();
  const auto* given = Arguments<AdInsideProxy>();
  mTransfer = given ? *given : AdInsideProxy::Transfer();
  // It would never end, or end for nobody.
  if (!given || !Film->CanPlay()) Timeline().Call({this, &AdInsideUICtrl::CloseWindow});
}
void AdInsideUICtrl::FrameStep() {
  if (Film->mPlayer->Picture()) mTimeCtrl->Show(Film->mPlayer->Time(), Film->mPlayer->Length());
}
void AdInsideUICtrl::OnClose() { SoundManager::Get().ResumeBackgroundMusic(); }
