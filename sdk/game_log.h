// Logs of what players do, as the side of either publisher on the phone collects them: begun, filled field by field,
// sent.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "sdk/java_class.h"
#include "sdk/sdk_types.h"

namespace sdk {

struct LogField {
  std::string_view set;  // the row that takes it
  engine::BridgeValue value;
};
using LogFields = std::vector<LogField>;

inline constexpr int kRunBegins = -100;  // the code of a run that has not ended yet; 1 is a victory, 0 a defeat
LogFields PlayLog(int code, int level, int revieveCount, float distance, float score, int gameTimeSeconds,
                  int coinCollection);
LogFields PageLog(bool isPage, std::string_view from, std::string_view to, std::string_view mark);

extern const std::span<const JavaOperation> kLogRows;
void SendLog(const JavaClass& log, QLogType type, const LogFields& fields, std::string_view send);  // by this row

}  // namespace sdk
