// What happens once a day.
#pragma once

#include <string_view>

#include "engine/object.h"

class TimeManager : public engine::Component {
 public:
  // True at the first question on a calendar day of the device. Days are counted from 1970; older saves know only the
  // day of the month, and kept whoever came back after exactly a month waiting for another one.
  static bool CheckIsNewDay(std::string_view eventName);
  static bool CheckIsNewDay(int& lastDay);  // the same for a day that the caller keeps
};
