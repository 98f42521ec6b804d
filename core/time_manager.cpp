/*
 * Answers whether a calendar day is new by comparing the stored day with today's and storing
 * today's in its place.
 */
#include "core/time_manager.h"

#include "core/game_time.h"
#include "engine/settings.h"

bool TimeManager::CheckIsNewDay(int& lastDay) {
  using namespace Vyx::Util;
  constexpr int kLongestMonth = 31;
  auto date = std::chrono::floor<std::chrono::days>(Utils::ConvertIntDateTime(double(Utils::GetLocalTime())));
  const int today = int(date.time_since_epoch().count()),
            ofMonth = int(unsigned(std::chrono::year_month_day(date).day()));
  const int before = std::exchange(lastDay, today);
  // A `before` up to 31 is taken as a day of the month; 0 matches none and counts as new.
  return before != (before <= kLongestMonth ? ofMonth : today);
}

bool TimeManager::CheckIsNewDay(std::string_view eventName) {
  auto& settings = engine::Settings::Get();
  int day = settings.GetInt(eventName);
  if (!CheckIsNewDay(day)) return false;
  settings.SetInt(eventName, day);
  return true;
}
