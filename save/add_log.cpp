/*
 * Keeps the rooms that were reached in the settings, with a copy in memory that answers the
 * questions, and counts down the waits of the free shop's three buttons. FirstRun has to fill the
 * copy before checkValueISUse can find what earlier starts recorded; modfyKey then writes to both.
 * FrameStep runs the timers and sends a notification when the number of usable buttons changes.
 */
#include "save/add_log.h"

#include <utility>

#include "core/ask.h"
#include "core/game_time.h"
#include "core/notify_const.h"
#include "core/screen_doors.h"
#include "engine/clock.h"
#include "engine/settings.h"
#include "save/doors.h"
#include "save/heroes.h"

void AddLog::FirstRun() {
  auto& settings = engine::Settings::Get();
  for (size_t chapter = 1; chapter <= levelCount.size(); ++chapter) {
    // Room 0 has a key too: a first chapter with 2 rooms gives "1_0", "1_1" and "1_2".
    for (int level = 0; level <= levelCount[chapter - 1]; ++level) {
      std::string key = std::to_string(chapter) + "_" + std::to_string(level);
      if (!settings.Has(key)) settings.SetInt(key, 0);
      bestLevelDic_[key] = settings.GetInt(key);
    }
  }
}

bool AddLog::checkValueISUse(const std::string& key) const {
  auto found = bestLevelDic_.find(key);
  return found != bestLevelDic_.end() && found->second != 0;
}

void AddLog::modfyKey(const std::string& key, int value) {
  bestLevelDic_[key] = value;
  engine::Settings::Get().SetInt(key, value);
}

void AddLog::ShowNewHero(int hero) {
  if (LocalSave::mHeroData().IsUnlock(hero)) return;
  currentShowHeroId = hero;
  core::Ask<LocalSave::NewHeroWindow>().Open();
}

// A call or a message ends no sitting.
void AddLog::AppPaused(bool paused) {
  constexpr int64_t kAway = 1800;  // seconds
  const int64_t now = Vyx::Util::Utils::GetTimeStamp();
  if (!paused && now - left_ >= kAway) videosSeen = wheelSeen = false;
  left_ = now;
}

void AddLog::FrameStep() {
  struct {
    int& left;
    bool& ready;
  } buttons[] = {{AdKeytime, keyAdBtnColled}, {Addaimontime, DiaonmAdBtnColled}, {Adcointime, CoinAdBtnColled}};
  for (int i = 0; i < 3; ++i) {
    auto& [left, ready] = buttons[i];
    if (left < 1) {
      ready = true;
      waited_[i] = 0;
    } else if ((waited_[i] += engine::Clock::Get().Delta()) >= 1) {
      // The rest is carried over: three frames of 0.4 s make 1.2, which takes one second off and
      // leaves 0.2.
      waited_[i] -= 1;
      --left;
    }
  }
  // Also after a video that was seen anywhere.
  if (const int red = FreeShopRed(); std::exchange(shownRed_, red) != red) {
    core::Ask<core::Screens>().SendNotification(NotifyConst::MainUI::ShopRedCountUpdate);
  }
}
