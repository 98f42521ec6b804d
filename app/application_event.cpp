/*
 * Follows the app through pause, return and quitting, and decides after each frame what to show
 * next. The window callbacks do no work themselves but set or clear bCheckOnlyMain_, which
 * AfterFrameStep takes up. That step then looks at the account, the state of saving and the played
 * seconds. A switch of account runs check_app_start, which goes through what may be waiting and
 * stops at the first that claims the screen. Played time is counted in memory, and flushed on
 * pausing and quitting.
 */
#include "app/application_event.h"

#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/release_manager.h"
#include "core/debugger.h"
#include "core/game_mode.h"
#include "core/game_time.h"
#include "core/notify_const.h"
#include "core/player_prefs_mgr.h"
#include "core/run_doors.h"
#include "engine/clock.h"
#include "media/language_manager.h"
#include "modes/release_mode_manager.h"
#include "modes/run_prize.h"
#include "save/battle_in.h"
#include "save/cards.h"
#include "save/daily_tasks.h"
#include "save/harvest.h"
#include "save/local_save.h"
#include "screens/guide/guide_manager.h"
#include "screens/main/purse.h"
#include "sdk/sdk_manager.h"
#include "ui/tips_ui_manager.h"
#include "ui/window_ui.h"

namespace {

void LeaveApp() { PlayerPrefsMgr::Instance().gametime.flush(); }

}  // namespace

void ApplicationEvent::Created() {
  Single::Created();
  WindowUI::Get().OnInGameWindowOpen.Add({this, &ApplicationEvent::OnWindowOpen});
  WindowUI::Get().OnInGameWindowClose.Add({this, &ApplicationEvent::OnWindowClose});
}

void ApplicationEvent::AppPaused(bool paused) {
  // While bFirstInGame_ is set, one call is swallowed, whether it pauses or returns, and the flag
  // falls.
  if (std::exchange(bFirstInGame_, false)) return;
  OnAppPause(paused);
  if (paused) {
    if (GameLogic::InGame() && GameLogic::Release()) GameLogic::Release()->Mode().PutAway();
    return LeaveApp();
  }
  LocalSave::mDailyTasks().Init();  // a phone keeps the game open for days: to come back is to start it
  bool goesOn = BattleModuleData::Get().GetMode() == GameMode::eMatchDefenceTime;  // the other player does not wait
  // A battle that is already paused gets no second pause window.
  if (GameLogic::InGame() && !goesOn && !GameLogic::Paused()) {
    WindowUI::ShowWindow(WindowID_Pause);
  }
  SdkManager::send_event("app_start");
}

void ApplicationEvent::AppQuitting() { LeaveApp(); }

void ApplicationEvent::OnWindowOpen(int id, std::span<const int>) {
  // Another window in front withdraws a check that is still waiting.
  if (id != WindowID_Main && id != WindowID_Guide) bCheckOnlyMain_ = false;
}
void ApplicationEvent::OnWindowClose(int, std::span<const int> open) {
  auto main = std::ranges::count(open, WindowID_Main), guide = std::ranges::count(open, WindowID_Guide);
  // Main must be open once and everything else be the guide: main with the guide gives 1 + 1 for 2
  // open windows and passes, main with another window gives 1 for 2 and does not.
  if (main == 1 && main + guide == std::ssize(open)) bCheckOnlyMain_ = true;
}

void ApplicationEvent::AfterFrameStep() {
  // Cleared before the check, so a request that the check itself causes stays for the next frame.
  if (std::exchange(bCheckOnlyMain_, false)) CheckOnlyMain();
  CheckAccount();
  CheckSaving();
  if (GameLogic::InGame()) CountPlayTime();
}

void ApplicationEvent::CheckOnlyMain() {
  if (!GuideManager::Get().CheckGuide()) OnOnlyMain();
  WindowUI::SendNotification(NotifyConst::MainUI::UpdatePage);
}

// Another player may have left something here, too.
void ApplicationEvent::CheckAccount() {
  const uint64_t now = LocalSave::GetServerUserID();
  if (now == account_) return;
  // account_ stays unchanged while this holds back, so the switch is tried again each frame until
  // only main is open. A first login, from 0, is not held up.
  if (account_ && (!WindowUI::GetOnlyMain() || WindowUI::IsWindowOpened(WindowID_BattleLoad))) return;
  // exchange yields the old id: a first login from 0 is only noted, while a change from another id
  // starts the checks.
  if (std::exchange(account_, now)) check_app_start();
}

// Why nothing is kept of what is played: each reason once.
void ApplicationEvent::CheckSaving() {
  auto trouble = FileUtils::Get().GetTrouble();
  if (trouble == FileUtils::Trouble::None || !WindowUI::GetOnlyMain()) return;
  const char* reason = trouble == FileUtils::Trouble::Unread ? "notkept_unread"
                       : trouble == FileUtils::Trouble::Full ? "notkept_full"
                                                             : "notkept_refused";
  if (!saidNotKept_.insert(reason).second) return;
  auto& texts = LanguageManager::Get();
  WindowUI::ShowPopWindowOneUI(texts.GetLanguageByTID("notkept_title"), texts.GetLanguageByTID(reason),
                               texts.GetLanguageByTID("继续游戏"), false, {});
}

// One for each second in which at least one frame of a battle was shown.
void ApplicationEvent::CountPlayTime() {
  int second = int(engine::Clock::Get().RealTime());
  if (std::exchange(lastgametime_, second) != second) ++PlayerPrefsMgr::Instance().gametime.value;
}

bool ApplicationEvent::check_app_start() {
  LocalSave::BattleIn_CheckInit();
  if (PayLeftRun()) return true;
  GiveBack();
  if (LocalSave::BattleIn_GetIn()) {
    // The comma makes this true even if the window does not open, so nothing below runs.
    if (!GuideManager::Get().GetNeedGuide()) return WindowUI::ShowWindow(WindowID_CheckBattleIn), true;
    LocalSave::BattleIn_DeInit();
  }
  if (LocalSave::Data().mMail.CheckMainPop()) return true;
  if (LocalSave::mHarvest().can_reward() && WindowUI::ShowWindow(WindowID_AdHarvest)) return true;
  return CheckNotice();
}

void ApplicationEvent::GiveBack() {
  auto back = LocalSave::mPaidRun().GiveBack();
  if (!back) return;
  ShowGot(*back);
  TipsUIManager::Get().Show(LanguageManager::Get().GetLanguageByTID("run_cut_off"));
}

bool ApplicationEvent::CheckNotice() {
  constexpr const char* kSeen = "first_test_notice";
  // UtcTicks count ten million to the second, so the two days are put into the same unit.
  constexpr int64_t kTwoDays = 2 * 86400 * int64_t(10'000'000);
  const int64_t first = SdkManager::get_first_setup_time();
  if (!first || engine::Clock::Get().UtcTicks() - first < kTwoDays || PlayerPrefsEncrypt::HasKey(kSeen)) return false;
  if (!WindowUI::ShowWindow(WindowID_TestNotice)) return false;
  // Noted only after the window did open. HasKey asks whether the key exists, so a value of 0 is
  // enough.
  PlayerPrefsEncrypt::SetInt(kSeen, 0);
  return true;
}

void ApplicationEvent::on_gamecenter_change(const std::string& message) {
  Debugger::Log("授权 on_gamecenter_change = " + message);
  if (message == "true" || SdkManager::GameCenter_get_login_count() == 0) return WindowUI::TryLogin();
  SdkManager::GameCenter_add_login_count();
}
void ApplicationEvent::on_login_callback(const std::string& gamecenterid) {
  Debugger::Log("授权 on_login_callback = " + gamecenterid);
}
