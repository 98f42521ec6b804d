/*
 * Turns touches into a JoyData record and hands copies of it to the listeners. A touch puts the
 * stick under the finger, and DealDrag turns the way from origin_ into length, direction and
 * angle. While OnDoubleClick is set, a touch only counts as a tap, and the first drag puts the
 * stick down. If the stick is switched off below a finger, interrupted_ lets the next frame or
 * drag go on with the same touch.
 */
#include "ui/scroll_circle.h"

#include "core/ask.h"
#include "core/heading.h"
#include "core/setting_debug.h"
#include "core/updater.h"
#include "engine/resources.h"
#include "engine/screen.h"
#include "engine/ui/event_system.h"
#include "engine/ui/rect_transform.h"

using engine::Vec2;
using engine::Vec3;
using Vyx::Util::Updater;
namespace MathVyx = Vyx::Util::MathVyx;

void JoyData::Revert() {
  direction = -direction;
  // Stays below 360: 270 becomes 450 and then 90.
  angle = std::fmod(angle + 180, 360.f);
}

// Heading 0 points along z. The stretch that DealDrag gives to z is not applied here.
void JoyData::UpdateDirectionByAngle(float heading) {
  angle = heading;
  direction.x = MathVyx::Sin(heading);
  direction.z = MathVyx::Cos(heading);
}

namespace {

constexpr float kScreenHeight = 1280;
// The ground is seen at a slant: the same way on the screen is longer there.
constexpr float kForwardStretch = 1.23f;

Vec2 AtMost(Vec2 v, float length) {
  // A zero vector is never longer than a limit of 0 or more, so it is not divided by its own
  // length.
  float own = v.Length();
  return own > length ? v * (length / own) : v;
}

engine::Object* Find(engine::Object* below, const char* path) { return below ? below->Find(path) : nullptr; }
float WidthOf(engine::Object* object) { return object && object->GetRect() ? object->GetRect()->Width() : 0; }
void SetScale(engine::Object* object, int percent) {
  float scale = float(percent) / 100;
  if (object) object->SetLocalScale({scale, scale, scale});
}

// White as it is, it would be the brightest thing of every fight.
void Fade(engine::Object* knob, bool held) {
  constexpr float kHeld = 0.4f, kResting = 0.5f;
  auto* image = knob ? knob->Get<engine::Image>() : nullptr;
  if (image) image->SetAlpha(held ? kHeld : kResting);
}

}  // namespace

Vec3 ScrollCircle::GetPos(Vec2 pixel) {
  const engine::Screen& screen = engine::Screen::Get();
  // On a screen of 1080 by 1920 pixels, the corner (1080, 1920) becomes (360, 640).
  float unit = kScreenHeight / float(screen.Height());
  return {(pixel.x - float(screen.Width()) / 2) * unit, (pixel.y - float(screen.Height()) / 2) * unit, 0};
}

void ScrollCircle::Created() {
  doubleTap_ = SettingDebug::DoubleClick();
  base_ = GetObject().Find("panel/bg");
  engine::Object* ringParent = Find(base_.get(), "bgParent");
  ring_ = Find(ringParent, "bg/bg");
  arrow_ = Find(ringParent, "direction");
  knob_ = Find(base_.get(), "touch");
  if (base_) restingPlace_ = base_->LocalPosition();
  Fade(knob_.get(), false);
  // Has to come before OnValueChange, which reads the knob's scale.
  SetScale(knob_.get(), SettingDebug::JoyScaleTouch());
  OnValueChange();
  data_.name = JoyType == JoyNameType::MoveJoy ? "MoveJoy" : "AttackJoy";
  if (JoyType == JoyNameType::MoveJoy) data_.action = "Run";
  if (arrow_) arrow_->SetActive(bShowDirection);
  SettingDebug::OnValueChange = {this, &ScrollCircle::OnValueChange};
}

// With a base 200 wide, a knob 80 wide at scale 1 and both settings at 100, the pull reaches 100
// and the knob 60, so that its edge ends where the pull does. A background scale of 150 makes them
// 150 and 90.
void ScrollCircle::OnValueChange() {
  float share = float(SettingDebug::JoyRadius()) / 100 / 2, scale = float(SettingDebug::JoyScaleBG()) / 100;
  radius_ = knobRadius_ = WidthOf(base_.get()) * share;
  if (TouchIn && knob_) knobRadius_ -= WidthOf(knob_.get()) * share * knob_->LocalScale().x;
  radius_ *= scale;
  knobRadius_ *= scale;
  SetScale(ring_.get(), SettingDebug::JoyScaleBG());
}

void ScrollCircle::Activated() {
  touchDown_ = false;
  if (engine::Object* parent = GetObject().Parent()) parent->SetFirst();  // buttons lie above the touch area
}
// Adds to the mark instead of replacing it: a second switching off before the next frame finds
// touchDown_ already false and must not lose the first.
void ScrollCircle::Deactivated() { interrupted_ |= std::exchange(touchDown_, false); }

// A thumb that has stayed, through a door for example, goes on where it was, however still it is held.
void ScrollCircle::FrameStep() {
  if (interrupted_) {
    const engine::PointerEvent* thumb = engine::EventSystem::Get().Holding(GetObject());
    if (thumb)
      OnDrag(*thumb);
    else
      PutBack();
    // Cleared only after OnDrag, which reads it to go on from the old origin_ instead of putting
    // the stick down anew.
    interrupted_ = false;
  }
  SuperSkillInit();
}

// --- touches ---

void ScrollCircle::OnPointerDown(const engine::PointerEvent& event) {
  if (touchDown_ && event.pointer != pointer_) return;  // one finger owns the stick
  pointer_ = event.pointer;
  dragged_ = interrupted_ = false;
  if (!OnDoubleClick) {
    PutUnder(event);
    On_JoyTouchStart(JoyData(data_));
    return;
  }
  Vec2 world = event.World();
  core::Ask<ui::Battle>().PlayTouchEffect("Game/UI/ScreenTouch", {world.x, world.y, 0});
  float now = Updater::AliveTime();
  bool second = now - lastTap_ < doubleTap_;
  // After a pair the time goes to -1, so a third quick tap begins a new pair. With a limit of 0.2,
  // taps at 1.0, 1.15 and 1.25 make one call, not two.
  lastTap_ = second ? -1 : now;
  if (!second || !core::Ask<ui::Battle>().HasSelf()) return;
  auto call = OnDoubleClick;  // it may take itself off
  call();
}

void ScrollCircle::PutUnder(const engine::PointerEvent& event) {
  touchDown_ = true;
  Fade(knob_.get(), true);
  Vec3 at = GetPos(event.position);
  origin_ = {at.x, at.y};
  if (base_) {
    Vec2 world = event.World();
    base_->SetPosition({world.x, world.y, base_->Position().z});
    base_->SetActive(true);
  }
  // A pull of no length: the knob starts in the middle, and the record loses the length of the
  // last touch.
  DealDrag(origin_);
}

void ScrollCircle::OnDrag(const engine::PointerEvent& event) {
  if (event.pointer != pointer_) return;
  if (std::exchange(interrupted_, false)) touchDown_ = true;
  if (!touchDown_) {  // a tap did not move it here
    PutUnder(event);
    On_JoyTouching(JoyData(data_));
  }
  dragged_ = true;
  Vec3 at = GetPos(event.position);
  DealDrag({at.x, at.y});
  On_JoyTouching(JoyData(data_));
}

void ScrollCircle::DealDrag(Vec2 at) {
  // The record takes the offset, the knob only shows it. With limits of 100 and 60, a drag of 150
  // counts as 100 and moves the knob by 60.
  Vec2 offset = AtMost(at - origin_, radius_), knob = AtMost(offset, knobRadius_);
  data_.length = offset.Length();
  Vec3 way = Vec3{offset.x, offset.y, 0}.Normalized();
  data_.direction.x = way.x;
  // Stretched after normalizing, so the direction is 1 long sideways and 1.23 straight ahead,
  // however far the knob is pulled. The angle below is taken from the stretched direction.
  data_.direction.z = way.y * kForwardStretch;
  data_.angle = Vyx::Util::Utils::getAngle(data_.direction);
  if (knob_) knob_->SetLocalPosition({knob.x, knob.y, 0});
  if (arrow_) arrow_->SetLocalEuler({0, 0, -data_.angle});
}

void ScrollCircle::OnPointerUp(const engine::PointerEvent& event) {
  if (event.pointer != pointer_) return;
  touchDown_ = false;
  // A drag is no tap, so the next tap cannot make a pair with it.
  if (dragged_) lastTap_ = -1;
  On_JoyTouchEnd(JoyData(data_));
  PutBack();
}

void ScrollCircle::PutBack() {
  Fade(knob_.get(), false);
  if (knob_) knob_->SetLocalPosition({});
  if (base_) base_->SetLocalPosition(restingPlace_);
  if (arrow_) arrow_->SetLocalRotation({});
}

// --- the super skill ---

void ScrollCircle::SuperSkillInit() {
  if (!SuperSkillBase || !Image_Super || !Image_Mask) return;
  // This runs every frame; the sprite is loaded only when the skill changes.
  if (int id = SuperSkillBase->SkillID(); id != shownSkill_) {
    shownSkill_ = id;
    Image_Super->SetSprite(engine::Resources::Get().Load<engine::Sprite>("Atlas/supericon/" + std::to_string(id)));
  }
  float wait = SuperSkillBase->CD();
  Image_Mask->SetEnabled(true);
  Image_Mask->SetColour({0, 0, 0, 130.f / 255});
  // A skill without a wait gets an empty mask, and no division by zero.
  Image_Mask->SetFillAmount(wait > 0 ? 1 - SuperSkillBase->RemainTime() / wait : 0);
}
