/*
 * Gives the battle yard its moving figures, its buttons and its panel. Stick events only leave a
 * direction and an angle in the walker, which its fixed step then turns into heading, clip and
 * movement; the flyer needs no input and circles by the time it has added up. Buttons and panel
 * animate unscaled, so they keep moving while game time stands still.
 */
#include "app/yard/yard.h"

#include "core/heading.h"
#include "engine/class_info.h"
#include "engine/clock.h"
#include "engine/numbers.h"
#include "engine/sequence.h"
#include "ui/scroll_circle.h"

using namespace engine;

void AddYardClasses(Classes& classes) {
  classes.Add<YardWalker>();
  classes.Add<YardFlyer>();
  classes.Add<YardPress>();
  classes.Add<YardPanel>();
}

// --- the walker ---

void YardWalker::Created() {
  ScrollCircle::On_JoyTouchStart.Add({this, &YardWalker::Steer});
  ScrollCircle::On_JoyTouching.Add({this, &YardWalker::Steer});
  ScrollCircle::On_JoyTouchEnd.Add({this, &YardWalker::Stand});
}

void YardWalker::Steer(const JoyData& joy) {
  way_ = joy.MoveDirection();
  // A stick resting in the middle gives no direction, so the last wanted heading stays.
  if (way_.SquareLength() > 0) wanted_ = joy.angle;
}

void YardWalker::Stand(const JoyData&) { way_ = {}; }

void YardWalker::FixedStep() {
  // The remainder picks the shorter way round: from 350 to 10 the difference of -340 becomes 20,
  // and this step turns 6 of them. heading_ itself may run past 360.
  float turn = std::remainder(wanted_ - heading_, 360.f);
  heading_ += turn * 0.3f;
  GetObject().SetLocalEuler({0, heading_, 0});
  bool walks = way_.SquareLength() > 0;
  if (Body) Body->CrossFade(walks ? "Run" : "Idle", 0.15f);
  if (walks) GetObject().SetLocalPosition(GetObject().LocalPosition() + way_ * (speed * Clock::Get().Delta()));
}

// --- the flyer ---

void YardFlyer::FrameStep() {
  time_ += Clock::Get().Delta();
  float angle = time_ / secondsARound * 360;
  Vec3 way = Quat::Euler({0, angle, 0}) * Vec3{0, 0, radius};
  GetObject().SetLocalPosition(round + way + Vec3{0, height + 0.12f * std::sin(time_ * 3), 0});
  GetObject().SetLocalEuler({0, angle + 90, 0});
}

// --- buttons ---

void YardPress::OnPointerDown(const PointerEvent&) {
  auto* button = GetObject().Get<Button>();
  if (button && !button->interactable) return;
  Play(ScaleTo(GetObject(), {0.92f, 0.92f, 1}, 0.06f)).Unscaled();
}

void YardPress::OnPointerUp(const PointerEvent&) {
  // Grows back without asking for interactable, so a button switched off while held down does not
  // stay small.
  Play(ScaleTo(GetObject(), {1, 1, 1}, 0.18f).Ease(Ease::OutBack)).Unscaled();
}

// --- the panel ---

void YardPanel::Created() {
  Open->onClick.Add([this] { Show(true); });
  Close->onClick.Add([this] { Show(false); });
  Count->onClick.Add([this] {
    ++presses_;
    Counted->SetText("Pressed " + ToText(presses_) + (presses_ == 1 ? " time" : " times"));
    if (presses_ == 5) Count->interactable = false;
  });
  Pages->SetWhole(*Pages->content->GetObject().Get<GridLayout>(), int(Pages->content->GetObject().Children().size()));
}

void YardPanel::Show(bool shown) {
  Window->SetActive(shown);
  if (!shown) return;
  Window->SetLocalScale({0.8f, 0.8f, 1});
  Play(ScaleTo(*Window, {1, 1, 1}, 0.25f).Ease(Ease::OutBack)).Unscaled();
}
