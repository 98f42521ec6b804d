// The first publisher's own log, which can be switched off by kind.
#pragma once

#include "engine/log.h"

namespace QLog {

enum class PrintLogLevel { NONE = 0, Debug = 1, Warining = 2, Error = 4, ALL = 7 };
inline bool isShownDebug = true, isShownWarning = true, isShowError = true;

inline void d(std::string_view text) {
  if (isShownDebug) engine::Log(engine::LogKind::Info, text);
}
inline void w(std::string_view text) {
  if (isShownWarning) engine::Log(engine::LogKind::Warning, text);
}
inline void e(std::string_view text) {
  if (isShowError) engine::Log(engine::LogKind::Error, text);
}
inline void SetPrintLogTypes(PrintLogLevel level) {
  isShownDebug = int(level) & 1, isShownWarning = int(level) & 2, isShowError = int(level) & 4;
}

}  // namespace QLog
