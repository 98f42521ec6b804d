// Reading what others wrote, who are not strict about kinds: "3" is a number and 3 is a text.
#pragma once

#include <string>
#include <string_view>

#include "engine/json.h"
#include "engine/numbers.h"
#include "engine/parts.h"

namespace sdk {

// A text as it is, anything else as its JSON.
inline std::string TextOf(const engine::Json& value) { return value.IsText() ? value.Text() : WriteJson(value); }

// The member, or the fallback when there is none (or null, or no such number).
inline std::string optString(const engine::Json& from, std::string_view name, std::string_view fallback = {}) {
  const engine::Json& value = from[name];
  return value.IsNull() ? std::string(fallback) : TextOf(value);
}
template <class T>
T optNumber(const engine::Json& from, std::string_view name, T fallback = 0) {
  return engine::ParseNumber<T>(optString(from, name), fallback);
}
inline int optInt(const engine::Json& from, std::string_view name, int fallback = 0) {
  return optNumber<int>(from, name, fallback);
}

using engine::Trimmed;

// The text as an object; null when it is anything else.
inline engine::Json ParseObject(std::string_view text) {
  auto json = engine::ParseJson(text);
  return json && json->IsObject() ? std::move(*json) : engine::Json();
}

}  // namespace sdk
