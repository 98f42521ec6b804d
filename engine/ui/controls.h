// Buttons, toggles, sliders and input fields.
#pragma once

#include <string>

#include "engine/callback.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/text.h"

namespace engine {

class Control : public Component {
 public:
  bool interactable = true;
  void Fields(engine::Fields& f) { f(FIELDS(interactable)); }
};

class Button : public Control, public PointerClickHandler {
 public:
  CallbackList<void()> onClick;  // assigning replaces, adding keeps the order
  void OnPointerClick(const PointerEvent&) override {
    if (interactable) onClick();
  }
};

class Toggle;

// Of its toggles one at most is on.
class ToggleGroup : public Component {
 public:
  bool mayBeAllOff = false;
  void Fields(engine::Fields& f) { f(FIELDS(mayBeAllOff)); }

 private:
  friend class Toggle;
  std::vector<Ref<Toggle>> toggles_;
};

class Toggle : public Control, public PointerClickHandler {
 public:
  Ref<Graphic> mark;  // shown while on
  void SetGroup(ToggleGroup* group);

  bool IsOn() const { return isOn_; }
  void SetOn(bool on);                      // from code as well as by a finger
  CallbackList<void(bool)> onValueChanged;  // after every change, whoever made it

  void OnPointerClick(const PointerEvent&) override {
    if (interactable) SetOn(!isOn_);
  }
  void Activated() override;
  void Deactivated() override;
  void FieldsChanged() override { ShowMark(); }
  void Fields(engine::Fields& f) {
    Control::Fields(f), f("mark", mark, Need::Optional)("group", group_, Need::Optional)("isOn", isOn_);
  }

 private:
  void ShowMark();
  Ref<ToggleGroup> group_;
  bool isOn_ = false;
};

class Slider : public Control, public PointerDownHandler, public PotentialDragHandler, public DragHandler {
 public:
  Ref<RectTransform> fill, handle;  // both move by their anchors inside their parents
  float min = 0, max = 1;
  bool wholeNumbers = false, upright = false;

  float Value() const { return value_; }
  void SetValue(float value);  // clamped
  CallbackList<void(float)> onValueChanged;

  void OnPointerDown(const PointerEvent& event) override { OnDrag(event); }
  void OnPotentialDrag(const PointerEvent&) override {}
  void OnDrag(const PointerEvent& event) override;
  void Created() override { Show(); }
  void FieldsChanged() override { Show(); }
  void Fields(engine::Fields& f) {
    Control::Fields(f), f("fill", fill, Need::Optional)(
                            "handle", handle, Need::Optional)(FIELDS(min, max, wholeNumbers, upright))("value", value_);
  }

 private:
  void Show();
  float value_ = 0;
};

// One line of text that keys write into while it has the focus.
class InputField : public Control, public PointerClickHandler {
 public:
  Ref<Text> label;           // shows what was written
  Ref<Text> hint;            // shown while there is nothing
  Ref<RectTransform> caret;  // blinks behind the last letter
  int limit = 0;             // characters; 0: any number

  const std::string& GetText() const { return text_; }
  void SetText(std::string_view text);
  void Focus();
  bool HasFocus() const;
  CallbackList<void(const std::string&)> onValueChanged;
  CallbackList<void(const std::string&)> onSubmit;  // the return key

  void OnPointerClick(const PointerEvent&) override {
    if (interactable) Focus();
  }
  void Created() override { Show(); }
  void Deactivated() override;
  void FieldsChanged() override { Show(); }
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    Control::Fields(f),
        f(FIELDS(label))("hint", hint, Need::Optional)("caret", caret, Need::Optional)(FIELDS(limit))("text", text_);
  }

 private:
  void Show();
  std::string text_;
};

}  // namespace engine
