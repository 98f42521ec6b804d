// What the game does when the phone puts it away, brings it back or ends it; and what waits for the moment when the
// main window stands alone.
#pragma once

#include <set>
#include <span>
#include <string>

#include "core/ask.h"
#include "core/single.h"
#include "engine/callback.h"
#include "screens/doors.h"

class ApplicationEvent : public core::Single<ApplicationEvent>, core::Answers<screens::AppStart> {
 public:
  engine::CallbackList<void(bool paused)> OnAppPause;  // not for the "resumed" that every start begins with
  engine::CallbackList<void()> OnOnlyMain;             // the main window stands alone, and no guide wants to speak

  // The window manager tells what has opened or closed, and all that is open now.
  void OnWindowOpen(int id, std::span<const int> open);
  void OnWindowClose(int id, std::span<const int> open);

  // After the login: offers an unfinished run, else a mail, else the harvest, else the notice. True when a window was
  // opened for it.
  bool check_app_start() override;
  void GiveBack() override;
  bool CheckNotice();  // once, to who has been here for two days

  // From the phone's game services.
  void on_gamecenter_change(const std::string& message);
  void on_login_callback(const std::string& gamecenterid);

  void Created() override;
  void AfterFrameStep() override;
  void AppPaused(bool paused) override;
  void AppQuitting() override;
  void Fields(engine::Fields& f) {
    f.Method("on_gamecenter_change", &ApplicationEvent::on_gamecenter_change)
        .Method("on_login_callback", &ApplicationEvent::on_login_callback);
  }

 private:
  void CheckOnlyMain();
  void CheckAccount();
  void CheckSaving();
  void CountPlayTime();

  bool bFirstInGame_ = true, bCheckOnlyMain_ = false;
  int lastgametime_ = 0;  // the second that was counted last
  uint64_t account_ = 0;  // that has been asked
  std::set<std::string> saidNotKept_;
};
