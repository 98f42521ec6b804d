#include "core/time_manager.h"

#include "core/game_time.h"
#include "engine/settings.h"

bool TimeManager::CheckIsNewDay(int& lastDay) {
  using namespace Vyx::Util;
  auto date = std::chrono::floor<std::chrono::days>(Utils::ConvertIntDateTime(double(Utils::GetLocalTime())));
  int day = int(unsigned(std::chrono::year_month_day(date).day()));
  return std::exchange(lastDay, day) != day;
}

bool TimeManager::CheckIsNewDay(std::string_view eventName) {
  auto& settings = engine::Settings::Get();
  int day = settings.GetInt(eventName);
  if (!CheckIsNewDay(day)) return false;
  settings.SetInt(eventName, day);
  return true;
}
