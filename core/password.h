// The passwords of what the game stores. Each is a plain stored setting; while that is not set, the usual text holds.
// What does not decipher with a changed one is tried with the usual one, so that older files stay readable.
#pragma once

#include <string>

#include "engine/settings.h"

namespace core {

struct Password {
  const char* setting;
  const char* usual;
  std::string Current() const { return engine::Settings::Get().GetText(setting, usual); }
};

inline constexpr Password kSavePassword{"SavePassword", "q8wmzvcxnhbd7ufoapt2sgyiwme6dzb"};
inline constexpr Password kSettingsKey{"SettingsKey", "Xc7pLm2QvR9sTw4yBn6KdJ3hFg8aZe5U"};  // 32 bytes
inline constexpr Password kSettingsStart{"SettingsIV", "Tq8LwXn3Hc/Vb2Rk7Ds5mQ=="};         // Base64 of 16 bytes

}  // namespace core
