// What the game writes to the log.
#pragma once

#include "core/text.h"
#include "engine/log.h"

namespace Debugger {

// The numbers index a table of names in debugger.cpp; a new tag needs its name there, at the same
// place.
enum class Tag { eHTTP, ePurchase, eTest };

void Log(std::string_view text);
void Log(std::string_view tag, std::string_view text);
void Log(Tag tag, std::string_view text);
void LogError(std::string_view text);
// Formats first, then logs the result as one text.
template <class... Args>
void LogFormat(std::string_view format, const Args&... arguments) {
  Log(Vyx::Util::Utils::FormatString(format, arguments...));
}

}  // namespace Debugger
