/*
 * Looks at the calendar in each frame: with a revive in hand it shows a blank, on a new day it
 * gives one, and otherwise it counts down to midnight.
 */
#include "screens/battle/free_revive_clock.h"

#include <chrono>

#include "core/game_time.h"
#include "core/text.h"
#include "engine/settings.h"
#include "save/purse.h"
#include "save/user_info.h"

using namespace std::chrono;
using namespace Vyx::Util::Utils;

void CurrrentTimeTest::FrameStep() {
  constexpr const char* kDay = " ";  // the day of the month that brought the last one
  auto& text = *Get<engine::Text>();
  // The day is not noted while a revive is left, so one used up on a later day is replaced at
  // once.
  if (LocalSave::GetFreeRebornCount() > 0) return text.SetText(" ");
  local_seconds now{seconds{GetLocalTime()}};
  local_days day = floor<days>(now);
  year_month_day date{day};
  int today = int(unsigned(date.day()));
  if (engine::Settings::Get().GetInt(kDay) != today) {
    engine::Settings::Get().SetInt(kDay, today);
    return LocalSave::Modify_FreeRebornCount(1);
  }
  // At 23:59:00 the next midnight is 60 seconds away.
  text.SetText(FormatString("{0} {1:D4}/{2:D2}/{3:D2}", GetSecond3String((day + days{1} - now).count()),
                            int(date.year()), unsigned(date.month()), today));
}
