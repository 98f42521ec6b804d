// Data that cannot be used must not stop the game: it is reported, and the caller goes on with a neutral value.
//
//   if (!row) return core::Reported("Drop_DropModel_Extra", "there is no drop {0}", dropid);
#pragma once

#include "core/error_reports.h"
#include "core/text.h"

namespace core {

// Becomes 0, false, none or an empty list, whatever the caller answers.
struct Neutral {
  template <class T>
  operator T() const {
    return T();
  }
};

template <class... Args>
Neutral Reported(std::string_view title, std::string_view format, const Args&... arguments) {
  SdkManager::Bugly_Report(title, Vyx::Util::Utils::FormatString(format, arguments...));
  return {};
}

}  // namespace core
