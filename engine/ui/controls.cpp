/*
 * Keeps the state of toggles, sliders and input fields and makes their visible parts follow it.
 * Fingers, keys and code go through the same setters, which return early when nothing changes and
 * otherwise store the value, update the parts and call onValueChanged last. The focus of an input
 * field is held by the event system, so the field asks for it each time.
 */
#include "engine/ui/controls.h"

#include "engine/clock.h"
#include "engine/input.h"
#include "engine/ui/event_system.h"

namespace engine {

// --- toggles ---

void Toggle::SetOn(bool on) {
  if (on == isOn_) return;
  if (group_) {
    // A copy, because the callbacks run by the loop below may change the group's own list.
    auto others = group_->toggles_;
    if (!on && !group_->mayBeAllOff &&
        std::none_of(others.begin(), others.end(), [&](auto& one) { return one && one != this && one->isOn_; })) {
      return;
    }
    // Set before the others are switched off: each of them checks in its own SetOn that another
    // one is on, and would refuse to go off otherwise.
    isOn_ = on;
    for (auto& one : others) {
      if (on && one && one != this) one->SetOn(false);
    }
  }
  isOn_ = on;
  ShowMark();
  onValueChanged(on);
}

void Toggle::SetGroup(ToggleGroup* group) {
  // Leaves the list of the old group while group_ still points to it. An inactive toggle joins the
  // new group when it is activated.
  Deactivated();
  group_ = group;
  if (Active()) Activated();
}

void Toggle::ShowMark() {
  if (mark) mark->SetEnabled(isOn_);
}

void Toggle::Activated() {
  if (group_) group_->toggles_.push_back(this);
  ShowMark();
}

void Toggle::Deactivated() {
  if (group_) std::erase_if(group_->toggles_, [&](auto& one) { return !one || one == this; });
}

// --- sliders ---

void Slider::SetValue(float value) {
  if (wholeNumbers) value = std::round(value);
  // std::clamp needs ordered bounds; with max below min the value becomes min.
  value = std::clamp(value, min, std::max(min, max));
  if (value == value_) return;
  value_ = value;
  Show();
  onValueChanged(value_);
}

void Slider::Show() {
  // With min 10 and max 20 a value of 15 gives 0.5. An empty range gives 0 and avoids a division
  // by zero.
  float part = max > min ? Clamp01((value_ - min) / (max - min)) : 0;
  auto along = [&](Vec2 other, float value) { return upright ? Vec2{other.x, value} : Vec2{value, other.y}; };
  if (fill) fill->SetAnchorMax(along(fill->AnchorMax(), part));
  if (handle) handle->SetAnchors(along(handle->AnchorMin(), part), along(handle->AnchorMax(), part));
}

void Slider::OnDrag(const PointerEvent& event) {
  if (!interactable) return;
  // Anchors are fractions of the parent's rectangle, so the finger is measured in that same
  // rectangle and the handle ends up beneath it.
  RectTransform* moved = handle ? handle.get() : fill.get();
  Object* track = moved ? moved->GetObject().Parent() : nullptr;
  RectTransform* rect = track && track->GetRect() ? track->GetRect() : GetObject().GetRect();
  Rect room = rect->LocalRect();
  Vec2 at = rect->ToLocal(event.World());
  float length = upright ? room.height : room.width;
  if (length > 0) SetValue(Lerp(min, max, Clamp01((upright ? at.y - room.y : at.x - room.x) / length)));
}

// --- input fields ---

void InputField::SetText(std::string_view text) {
  std::string line;
  int characters = 0;
  for (char letter : text) {
    if (uint8_t(letter) < 32 || letter == 127) continue;  // one line, and nothing that cannot be seen
    // Bytes of the form 10xxxxxx continue a UTF-8 character and are not counted, so the limit
    // never cuts a character in half.
    if ((letter & 0xc0) != 0x80 && limit > 0 && ++characters > limit) break;
    line += letter;
  }
  if (line == text_) return;
  text_ = line;
  Show();
  onValueChanged(text_);
}

void InputField::Show() {
  if (label) label->SetText(text_);
  if (hint) hint->SetEnabled(text_.empty());
  if (caret) caret->GetObject().SetActive(HasFocus() && std::fmod(Clock::Get().UnscaledTime(), 1.f) < 0.5f);
  if (!caret || !label || !caret->GetObject().ActiveSelf()) return;
  Rect room = label->GetRect().LocalRect();
  float used = std::min(label->PreferredWidth(), room.width);
  // The free width is shared out by alignment: with a room of 200 and a text of 80, alignX 0, 1
  // and 2 put the caret at 80, 140 and 200.
  float end = room.x + used + (room.width - used) * float(label->Style().alignX) / 2;
  Vec3 at = label->GetObject().ToWorld({end, room.Centre().y, 0});
  caret->GetObject().SetPosition(at);
}

bool InputField::HasFocus() const { return EventSystem::Get().Focus() == &GetObject(); }

void InputField::Focus() {
  if (!Active()) return;
  EventSystem::Get().SetFocus(&GetObject());
  Show();
}

void InputField::Deactivated() {
  if (HasFocus()) EventSystem::Get().SetFocus(nullptr);
}

void InputField::FrameStep() {
  if (caret) Show();
  if (!HasFocus() || !interactable) return;
  const Input& input = Input::Get();
  std::string text = text_ + input.Typed();
  // Takes a whole UTF-8 character: first its continuation bytes, then the byte that leads it.
  // Letters typed in the same frame are already at the end and go first.
  if (input.WentDown(Key::Backspace)) {
    while (!text.empty() && (text.back() & 0xc0) == 0x80) text.pop_back();
    if (!text.empty()) text.pop_back();
  }
  SetText(text);
  if (input.WentDown(Key::Return) || input.WentDown(Key::KeypadEnter)) {
    // The focus is given up before the callback, so that onSubmit can set it again and have it
    // last.
    EventSystem::Get().SetFocus(nullptr);
    onSubmit(text_);
  }
}

}  // namespace engine
