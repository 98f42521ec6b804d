/*
 * Draws a bar by resizing its fill, and a count with its maximum on top. The count's setters go
 * through Show, which turns cur_ and max_ into the share for SetValue.
 */
#include "ui/progress_ctrl.h"

#include <algorithm>

#include "core/text.h"
#include "engine/ui/rect_transform.h"

using namespace engine;

void ProgressCtrl::SetValue(float value) {
  value_ = std::clamp(value, 0.f, 1.f);
  if (!fill) return;
  RectTransform& rect = *fill->GetRect();
  // The full size is taken once, before the fill first shrinks; each later width is a share of it.
  if (whole_ == Vec2{}) whole_ = rect.Size();
  fill->SetActive(value_ > 0);
  rect.SetSize({whole_.x * value_, whole_.y});
}

void ProgressTextCtrl::Show() {
  SetValue(float(cur_) / float(max_));
  if (text) text->SetText(Vyx::Util::Utils::FormatString("{0}/{1}", cur_, max_));
}
void ProgressTextCtrl::SetCurrent(int value) {
  cur_ = value;
  Show();
  OnValueChanged(cur_, max_);
}
void ProgressTextCtrl::SetMax(int value) {
  if (value <= 0) return;
  max_ = value;
  Show();
}
Sequence& ProgressTextCtrl::PlayCount(int after, float seconds) {
  constexpr float kGrows = 0.15f, kSlowest = 0.15f;
  int steps = std::abs(after - cur_);
  // From 3 to 7 in one second would be 0.25 a step; the cap of 0.15 makes the count last 0.6.
  float step = std::clamp(seconds / float(std::max(steps, 1)), 0.f, kSlowest);
  Object& words = text->GetObject();
  return Sequence::Make(this)
      .Append(ScaleTo(words, 1.4f, kGrows))
      .Insert(0, CountTo(cur_, after, step * float(steps), [this](int value) { SetCurrent(value); }).Ease(Ease::Linear))
      .Insert(step * float(std::max(steps - 1, 0)), ScaleTo(words, 1, kGrows))
      .Wait(step)
      .Unscaled();
}
