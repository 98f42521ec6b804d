#include "screens/start/start_windows.h"

#include "battle/play_battle.h"
#include "core/ask.h"
#include "engine/sequence.h"
#include "media/language_manager.h"
#include "media/sprite_manager.h"
#include "save/extra.h"
#include "save/file_utils.h"
#include "save/login.h"
#include "screens/doors.h"
#include "screens/guide/guide_manager.h"
#include "screens/settings/store_page.h"

using namespace engine;
using core::Ask;

namespace {

// What cannot be read is told in the menu.
bool NeedsTutorial() {
  return FileUtils::Get().GetTrouble() != FileUtils::Trouble::Unread && GuideManager::Get().GetNeedGuide() &&
         WindowUI::CanShow(WindowID_Battle);
}

}  // namespace

// --- the title ---

void LoginUICtrl::OnOpen() {
  Image_Splash1->SetSprite(SpriteManager::DynamicGetSprite(SpriteManager::SpriteType::MainUI, "BattleLoadUI_Title"));
  Image_Splash1->SetNativeSize();
  OnLogin();
}

// Whose first run was cut off is not left alone with a menu that has nothing yet, unless an account that knows how to
// play comes in meanwhile.
void LoginUICtrl::OnLogin() {
  constexpr float kSeen = 0.6f;
  if (!NeedsTutorial()) return OpenMenu();
  Sequence::Make(this).Wait(kSeen).Call(Bound(this, [this] {
    if (!NeedsTutorial()) return OpenMenu();
    Ask<screens::AppStart>().GiveBack();  // the run that begins now forgets it
    GameLogic::PlayBattle_Main();
  }));
}

void LoginUICtrl::OpenMenu() {
  Sequence::Make(this)
      .Wait(0.2f)
      .Call([] { WindowUI::ShowWindow(WindowID_Main); })
      .Wait(0.3f)
      .Append(AlphaTo(*mCanvasGroup, 0, 0.5f).Ease(Ease::Linear))
      .Call([] {
        Ask<screens::AppStart>().check_app_start();
        WindowUI::CloseWindow(WindowID_Login);
      });
}

// --- the film ---

void LoginVideoCtrl::FirstRun() {
  mPlayer->onEnd.Add({this, [this] { OnPlayEnd(); }});
}

void LoginVideoCtrl::FrameStep() {
  if (!CanPlay() || !image || !mPlayer->Picture()) return;
  if (image->Picture() != mPlayer->Picture()) image->SetPicture(mPlayer->Picture());
  image->SetColour({1, 1, 1, 1});
  Vec2 space = GetObject().GetRect()->Size(), film{float(mPlayer->clip->width), float(mPlayer->clip->height)};
  image->GetRect().SetSize(film * std::min(space.x / film.x, space.y / film.y));
}

void VideoUICtrl::OnInit() {
  LocalSave::DoLogin_Start({});
  Button_Skip->onClick.Add({this, &VideoUICtrl::Leave});
  Film->OnPlayEnd.Add({this, &VideoUICtrl::Leave});
  if (!Film->CanPlay()) Sequence::Make(this).Call({this, &VideoUICtrl::Leave});  // it would never end
}

void VideoUICtrl::Leave() {
  if (GetObject().Doomed() || std::exchange(left_, true)) return;
  // The curtain falls over its last picture, and the battle closes it.
  if (LocalSave::SaveExtra().guidebattleProcess == 0 && WindowUI::CanShow(WindowID_Battle)) {
    return GameLogic::PlayBattle_Main();
  }
  WindowUI::CloseWindow(WindowID_VideoPlay);
  WindowUI::ShowWindow(WindowID_Main);
}

// --- the forced update ---

void ForceUpdateUICtrl::OnInit() {
  Button_Sure->onClick.Add([] { RateUrlManager::OpenAppUrl(); });
  const bool leads = RateUrlManager::HasApp();
  Button_Sure->GetObject().SetActive(leads);
  if (!leads) Text_Content->GetRect()->SetAnchoredPosition({0, -36});  // it stands alone
}
