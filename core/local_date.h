// The day that the player's own calendar shows.
#pragma once

#include <chrono>

#include "engine/clock.h"

namespace core {

// Ticks are those of engine::Clock.
inline std::chrono::year_month_day DateOf(int64_t ticks) {
  using namespace std::chrono;
  constexpr int64_t kDay = 864'000'000'000, kDaysBefore1970 = 719'162;
  return sys_days(days(ticks / kDay - kDaysBefore1970));
}
inline std::chrono::year_month_day LocalDate() { return DateOf(engine::Clock::Get().LocalTicks()); }

}  // namespace core
