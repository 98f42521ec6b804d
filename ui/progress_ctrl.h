// Bars: a part "Slider/Fill" that hangs on the left edge and is as wide as the value.
#pragma once

#include "engine/sequence.h"
#include "engine/ui/text.h"

class ProgressCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> fill;

  float Value() const { return value_; }
  void SetValue(float value);  // 0 to 1
  engine::Tween PlayPercent(float after, float seconds) { return engine::FieldTo(*this, "value", after, seconds); }

  void Created() override { SetValue(value_); }
  void FieldsChanged() override { SetValue(value_); }
  void Fields(engine::Fields& f) { f("Slider/Fill", fill)("value", value_); }

 private:
  engine::Vec2 whole_;  // the size of a full one
  float value_ = 0;
};

// With "3/10" on it.
class ProgressTextCtrl : public ProgressCtrl {
 public:
  engine::Ref<engine::Text> text;
  engine::CallbackList<void(int current, int max)> OnValueChanged;

  int GetCurrent() const { return cur_; }
  int Max() const { return max_; }
  void SetCurrent(int value);
  void SetMax(int value);  // above 0
  void SetText(std::string_view value) { text->SetText(value); }
  engine::Sequence& PlayCount(int after, float seconds);  // counts up or down, the bar with it

  void Fields(engine::Fields& f) { ProgressCtrl::Fields(f), f("Slider/Text", text); }

 private:
  void Show();
  int cur_ = 0, max_ = 10;
};
