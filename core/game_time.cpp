/*
 * Tells the time in seconds from the server's last login reply, moved on by the real time since,
 * and turns such times into dates and texts. Before a reply the device's clock stands in,
 * corrected by the difference that an earlier reply left in the settings.
 */
#include "core/game_time.h"

#include "core/screen_doors.h"
#include "core/text.h"
#include "engine/clock.h"
#include "engine/numbers.h"
#include "engine/settings.h"

namespace {

constexpr int64_t kSecond = 10'000'000;  // ticks
constexpr int64_t kUnixEpochTicks = 621355968000000000;
constexpr const char* kDifferenceKey = "ServerTimeDifference";

// Half a second is added so that the division rounds to the nearest second: 14,999,999 ticks after
// the epoch give 1, 15,000,000 give 2.
int64_t ToSeconds(int64_t ticks) { return (ticks - kUnixEpochTicks + kSecond / 2) / kSecond; }
int64_t DeviceSeconds() { return ToSeconds(engine::Clock::Get().UtcTicks()); }
double RealTime() { return engine::Clock::Get().RealTime(); }

}  // namespace

namespace core {

void ServerClock::SetNetTime(int64_t seconds) {
  netTime_ = seconds;
  enginetime_ = RealTime();
  // Zero means no reply, so it leaves the stored difference alone.
  if (seconds) engine::Settings::Get().SetText(kDifferenceKey, engine::ToText(seconds - DeviceSeconds()));
}

// Seen with a wrong clock, it would turn the right one wrong: time stamps ran decades ahead until the next login.
int64_t ServerClock::LastDifference() const {
  constexpr int64_t kBelievable = 86400;
  int64_t seconds = engine::ParseNumber<int64_t>(engine::Settings::Get().GetText(kDifferenceKey), 0);
  // More than a day off counts as no difference at all; it is not cut down to a day.
  return seconds >= -kBelievable && seconds <= kBelievable ? seconds : 0;
}

int64_t NetTime() { return ServerClock::Exists() ? ServerClock::Get().NetTime() : 0; }

}  // namespace core

namespace Vyx::Util::Utils {

int64_t GetTimeStamp() {
  if (!core::ServerClock::Exists()) return DeviceSeconds();
  auto& server = core::ServerClock::Get();
  if (!server.NetTime()) return DeviceSeconds() + server.LastDifference();
  // Rounds where CurrentTime cuts off: 1.6 seconds after the reply this adds 2, CurrentTime 1.
  return server.NetTime() + std::llrint(RealTime() - server.enginetime());
}

int64_t StartUpTime() {
  int64_t received = core::NetTime();
  return received ? received : GetTimeStamp() - int64_t(RealTime());
}

int64_t CurrentTime() {
  int64_t received = core::NetTime();
  return received ? received + int64_t(RealTime() - core::ServerClock::Get().enginetime()) : GetTimeStamp();
}

int64_t GetLocalTime() { return ToSeconds(engine::Clock::Get().LocalTicks()); }

DateTime ConvertIntDateTime(double seconds) {
  // At this bound the ticks reach 1e18 and two opposite dates lie 2e18 apart, below the 64-bit
  // limit of about 9.2e18.
  constexpr double kMost = 1e11;  // some three thousand years: differences of such dates still fit
  seconds = std::clamp(seconds, -kMost, kMost);
  return DateTime(DateTime::duration(engine::ToLong(seconds * kSecond)));
}
double ConvertDateTimeInt(DateTime date) { return double(date.time_since_epoch().count()) / kSecond; }
DateTime GetCurrentDataTime() { return ConvertIntDateTime(double(GetTimeStamp())); }

int64_t DateTimeToUnixTimestamp(DateTime date, bool milliseconds) {
  auto since = date.time_since_epoch();
  // A tie goes to the even number: 2.5 seconds give 2.
  return milliseconds ? std::chrono::round<std::chrono::milliseconds>(since).count()
                      : std::chrono::round<std::chrono::seconds>(since).count();
}

std::string NormalizeTimpstamp0(int64_t seconds) {
  std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(ConvertIntDateTime(double(seconds))));
  return FormatString("{0:D4}-{1:D2}-{2:D2}", int(date.year()), unsigned(date.month()), unsigned(date.day()));
}

std::string GetSecond3String(int64_t seconds) {
  return FormatString("{0:D2}:{1:D2}:{2:D2}", seconds / 3600, seconds % 3600 / 60, seconds % 60);
}
// Minutes are not carried into hours: 3725 seconds give "62:05".
std::string GetSecond2String(int seconds) { return FormatString("{0:D2}:{1:D2}", seconds / 60, seconds % 60); }

std::string GetTimeGo(double seconds) {
  auto ago = std::chrono::duration_cast<std::chrono::seconds>(GetCurrentDataTime() - ConvertIntDateTime(seconds));
  int64_t all = ago.count(), days = all / 86400;
  auto text = [](const char* id, int64_t count) {
    return core::Ask<core::Texts>().GetLanguageByTID(id, {engine::ToText(count)});
  };
  // Whole units, the greatest first: 364 days are still 12 months, 365 are 1 year.
  if (days > 364) return text("几年前", days / 365);
  if (days > 29) return text("几月前", days / 30);
  if (days >= 1) return text("几天前", days);
  if (all >= 3600) return text("几小时前", all / 3600);
  // A time in the future has a negative age and ends here as 0 seconds.
  return all < 60 ? text("几秒前", std::max<int64_t>(all, 0)) : text("几分钟前", all / 60);
}

}  // namespace Vyx::Util::Utils
