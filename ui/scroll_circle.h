// A joystick that comes to the finger: a touch anywhere on its area puts it there, dragging pulls its knob. It moves
// nothing itself but tells everybody who listens.
#pragma once

#include "engine/callback.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_events.h"
#include "ui/doors.h"
#include "ui/joy_data.h"

class ScrollCircle : public engine::Component,
                     public engine::PointerDownHandler,
                     public engine::DragHandler,
                     public engine::PointerUpHandler {
 public:
  // All sticks tell the same lists: ask the record for its name.
  static inline engine::CallbackList<void(const JoyData&)> On_JoyTouchStart, On_JoyTouching, On_JoyTouchEnd;
  static inline engine::Ref<ui::ShownSuperSkill> SuperSkillBase;
  // While set, taps do not move the stick, and two quick ones call this.
  static inline engine::Callback<void()> OnDoubleClick;
  static inline bool TouchIn = true;  // the knob stays inside the ring

  engine::Ref<engine::Image> Image_Super, Image_Mask;  // the super skill's icon, and what it still has to wait
  JoyNameType JoyType = JoyNameType::MoveJoy;
  bool bShowDirection = true;

  // Units from the middle of the screen, which is 1280 high whatever its shape.
  static engine::Vec3 GetPos(engine::Vec2 pixel);

  void Created() override;
  void Activated() override;
  void Deactivated() override;
  void FrameStep() override;
  void OnPointerDown(const engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;
  void OnPointerUp(const engine::PointerEvent& event) override;
  void Fields(engine::Fields& f) {
    using engine::Need;
    f("Image_Super", Image_Super, Need::Optional)("Image_Mask", Image_Mask,
                                                  Need::Optional)(FIELDS(JoyType, bShowDirection));
  }

 private:
  void OnValueChange();  // the player has tuned the stick
  void PutUnder(const engine::PointerEvent& event);
  void PutBack();
  void DealDrag(engine::Vec2 at);
  void SuperSkillInit();

  engine::Ref<engine::Object> base_, ring_, knob_, arrow_;
  engine::Vec3 restingPlace_;
  engine::Vec2 origin_;   // where the finger came down
  float radius_ = 0;      // the furthest pull
  float knobRadius_ = 0;  // the furthest that the knob goes
  JoyData data_;
  int pointer_ = -1;
  bool touchDown_ = false, dragged_ = false;
  bool interrupted_ = false;              // switched off below a finger
  float lastTap_ = 0, doubleTap_ = 0.2f;  // seconds
  int shownSkill_ = 0;
};
