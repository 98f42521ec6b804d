#include "core/setting_debug.h"

#include "engine/numbers.h"
#include "engine/settings.h"

namespace SettingDebug {
namespace {

// A text that is no number must not stop the joystick or every dropped coin.
template <class T>
T Number(const char* key, T fallback) {
  return engine::ParseNumber<T>(GetValue(key, {}), fallback);
}

}  // namespace

float DoubleClick() { return Number(DoubleClickString, 0.3f); }
int AbsorbDelay() { return Number(AbsorbDelayString, 0); }
int JoyScaleBG() { return Number(JoyScaleBGString, 100); }
int JoyScaleTouch() { return Number(JoyScaleTouchString, 100); }
int JoyRadius() { return Number(JoyRadiusString, 100); }

std::string GetValue(std::string_view key, std::string_view fallback) {
  return engine::Settings::Get().GetText(key, fallback);
}
void SetValue(std::string_view key, std::string_view value) {
  engine::Settings::Get().SetText(key, value);
  OnValueChange();
}

}  // namespace SettingDebug
