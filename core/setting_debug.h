// What the debug window tunes and play reads. Plain stored texts.
#pragma once

#include <string>
#include <string_view>

#include "engine/callback.h"

namespace SettingDebug {

inline constexpr const char* DoubleClickString = "DoubleClick";
inline constexpr const char* AbsorbDelayString = "AbsorbDelay";
inline constexpr const char* JoyScaleBGString = "JoyScaleBG";
inline constexpr const char* JoyScaleTouchString = "JoyScaleTouch";
inline constexpr const char* JoyRadiusString = "JoyRadius";

float DoubleClick();  // seconds between two taps that count as one double tap
int AbsorbDelay();    // milliseconds before what was dropped can be picked up
int JoyScaleBG();     // percent
int JoyScaleTouch();  // percent
int JoyRadius();      // percent of half the background's width

std::string GetValue(std::string_view key, std::string_view fallback);
void SetValue(std::string_view key, std::string_view value);
inline engine::Callback<void()> OnValueChange;  // after a value has been set; the joystick made last holds it

}  // namespace SettingDebug
