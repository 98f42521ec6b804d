// What happens once a day.
#pragma once

#include <string_view>

#include "engine/object.h"

class TimeManager : public engine::Component {
 public:
  // True at the first question on a calendar day of the device. Only the day of the month is stored.
  static bool CheckIsNewDay(std::string_view eventName);
  static bool CheckIsNewDay(int& lastDay);  // the same for a day that the caller keeps
};
