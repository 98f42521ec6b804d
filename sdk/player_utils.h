// What the first publisher's services store among the game's settings: scrambled texts, under names that only this
// device has.
#pragma once

#include <string>
#include <string_view>

#include "engine/numbers.h"

namespace QPlayerUtils {

std::string imei();                        // of this device; drawn once
std::string GetKey(std::string_view key);  // the name, before it is scrambled

bool HasKey(std::string_view key);
// The fallback when there is none, or none that can be read.
std::string GetString(std::string_view key, std::string_view fallback = {});
int GetInt(std::string_view key, int fallback = 0);
float GetFloat(std::string_view key, float fallback = 0);

void Save(std::string_view key, std::string_view text);
inline void Save(std::string_view key, int value) { Save(key, std::string_view(engine::ToText(value))); }
inline void Save(std::string_view key, float value) { Save(key, std::string_view(engine::ToText(value))); }

}  // namespace QPlayerUtils
