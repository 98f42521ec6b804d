// Time stamps in whole seconds, calendar dates and the texts made of them.
//
// A time stamp follows the game server's clock, so that nobody gains by turning the device's. Until the server has
// spoken it is the device's universal time corrected by the last known difference.
#pragma once

#include <array>
#include <chrono>
#include <string>

#include "engine/service.h"

namespace core {

// What the game server's clock says; its owner is the network client. The difference to the device is a stored setting.
class ServerClock : public engine::Service<ServerClock> {
 public:
  void SetNetTime(int64_t seconds);  // a login reply says so, just now
  int64_t NetTime() const { return netTime_; }
  double enginetime() const { return enginetime_; }  // real time when it arrived
  int64_t LastDifference() const;                    // server time less the device's, as last seen in any start

 private:
  int64_t netTime_ = 0;
  double enginetime_ = 0;
};

int64_t NetTime();  // seconds, as the last login reply said; 0 before any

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
