// Time stamps in whole seconds, calendar dates and the texts made of them.
//
// A time stamp follows the game server's clock, so that nobody gains by turning the device's. Until the server has
// spoken it is the device's universal time corrected by the last known difference.
#pragma once

#include <array>
#include <chrono>
#include <string>

#include "core/time_doors.h"

namespace core {

// What the game server's clock says; its owner is the network client. The difference to the device is a stored setting.
class ServerClock : public Answers<ServerTime> {
 public:
  void SetNetTime(int64_t seconds) override;
  int64_t NetTime() const override { return netTime_; }
  double enginetime() const override { return enginetime_; }
  int64_t LastDifference() const override;

 private:
  int64_t netTime_ = 0;
  double enginetime_ = 0;
};

}  // namespace core

namespace Vyx::Util::Utils {

int64_t GetTimeStamp();
int64_t StartUpTime();   // the server's time as it was received; before that, the time stamp when the game started
int64_t CurrentTime();   // the same, with the real seconds since then
int64_t GetLocalTime();  // the wall clock, counted from 1970-01-01 of the local calendar

// A moment of a calendar that knows no time zone.
using DateTime = std::chrono::local_time<std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>>;
DateTime ConvertIntDateTime(double seconds);
double ConvertDateTimeInt(DateTime date);
DateTime GetCurrentDataTime();
int64_t DateTimeToUnixTimestamp(DateTime date, bool milliseconds = false);  // rounded
std::string NormalizeTimpstamp0(int64_t seconds);                           // "2019-07-31"

std::string GetSecond3String(int64_t seconds);  // "01:02:05", hours beyond a day as they are
std::string GetSecond2String(int seconds);      // "61:40"
std::string GetTimeGo(double seconds);          // how long ago that was, in the player's language

}  // namespace Vyx::Util::Utils
