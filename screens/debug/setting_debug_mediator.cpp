/*
 * Ties a table of tunable values to the sliders of a window. On opening, each row of the table is
 * matched to the object of the same name, and its stored text is turned into a slider position.
 * From then on a moved slider is turned back into text, shown and stored.
 */
#include "screens/debug/setting_debug_mediator.h"

#include "core/heading.h"
#include "core/setting_debug.h"
#include "engine/numbers.h"

using namespace engine;

namespace {

struct Row {
  const char* key;
  float min, max;
  const char* usual;  // shown until something is stored
  bool whole;
};
constexpr Row kRows[] = {
    {SettingDebug::DoubleClickString, 0.05f, 0.5f, "0.3", false},
    {SettingDebug::AbsorbDelayString, 0, 1000, "300", true},
    {SettingDebug::JoyScaleBGString, 70, 130, "100", true},
    {SettingDebug::JoyScaleTouchString, 40, 130, "100", true},
    {SettingDebug::JoyRadiusString, 50, 150, "100", true},
};

// Maps a position from 0 to 1 onto the row's range. For 40 to 130, position 0.5 is 45 of the way
// and gives "85".
std::string ValueAt(const Row& row, float position) {
  float way = position * (row.max - row.min);
  return row.whole ? ToText(ToInt(way) + ToInt(row.min)) : ToText(Vyx::Util::Utils::GetFloat2(row.min + way));
}

void SetSlider(const Row& row, Object& content) {
  Object* one = content.Find(row.key);
  Object* label = one ? one->Find("Slider/Handle Slide Area/Handle/Text") : nullptr;
  auto* slider = one && one->Find("Slider") ? one->Find("Slider")->Get<Slider>() : nullptr;
  auto* shown = label ? label->Get<Text>() : nullptr;
  if (!slider || !shown) return;
  std::string stored = SettingDebug::GetValue(row.key, row.usual);
  shown->SetText(stored);
  slider->onValueChanged = nullptr;  // opening the window stores nothing
  // The reverse of ValueAt: 85 in 40 to 130 is 45 / 90, position 0.5. Stored text that is no
  // number counts as 0.
  slider->SetValue((ParseNumber<float>(stored, 0) - row.min) / (row.max - row.min));
  // The row is captured by reference, which holds because kRows lives as long as the program; a
  // row built on the stack would not do.
  slider->onValueChanged = [&row, shown](float position) {
    std::string value = ValueAt(row, position);
    shown->SetText(value);
    SettingDebug::SetValue(row.key, value);
  };
}

}  // namespace

void SettingDebugMediator::OnOpen() {
  for (const Row& row : kRows) SetSlider(row, *ContentParent);
}
