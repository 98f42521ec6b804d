/*
 * Draws the pointer of the menu tours and the arrow on the floor of a room. GuideOneCtrl::Init
 * aims at a target and starts the animations, which change only part_, the hole's share of its
 * full radius; Follow then turns part_ into mask, rim and text positions each frame. HighLightMask
 * lets touches on the target through and reports the others to Refuse. Catch is the one place that
 * changes shown_, and with it touches and dragging.
 */
#include "screens/guide/pointer.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/debugger.h"
#include "engine/numbers.h"
#include "engine/screen.h"
#include "engine/state_machine.h"
#include "media/sound_manager.h"
#include "ui/button_ctrl.h"
#include "ui/event_system_ctrl.h"
#include "ui/mediator_ctrl_base.h"

using namespace engine;

namespace {

constexpr float kRim = 106;  // the radius at which its picture is drawn

std::string Place(Vec3 at) { return ToText(at.x) + " " + ToText(at.y) + " " + ToText(at.z); }

// The search starts at the object itself, then climbs its parents; null when none has a T.
template <class T>
T* Above(Object* object) {
  while (object && !object->Get<T>()) object = object->Parent();
  return object ? object->Get<T>() : nullptr;
}

}  // namespace

// --- the dark ---

void CircleShaderController::InitHightObject(Vec3 center, float radius) {
  Debugger::LogError("TargetLocalPosition " + Place(center));
  // Fetched here and not earlier, because HighLightMask::Created replaces the material with a
  // copy. Until then Move does nothing.
  _material = Get<HighLightMask>()->GetMaterial();
  Move(center, radius);
}
void CircleShaderController::Move(Vec3 center, float radius) {
  if (!_material) return;
  _material->SetVector("_Center", {center.x, center.y, center.z, 0});
  _material->SetFloat("_Slider", radius);
}

void HighLightMask::Created() {
  Graphic::Created();
  SetMaterial(GetMaterial()->Copy());  // each has a hole of its own
  circleShaderController = Get<CircleShaderController>();
}
void HighLightMask::SetTarget(RectTransform* target, float radius, Vec3 center) {
  _target = target;
  circleShaderController->InitHightObject(center, radius);
}
// With no target everything is caught.
bool HighLightMask::CatchesAt(Vec2 pixel) const { return !_target || !EventSystem::Contains(*_target, pixel); }

// --- the hand ---

void GuideOneCtrl::Created() {
  group_ = &GetObject().GetOrAdd<CanvasGroup>();
  group_->alpha = 0, group_->touches = false;
  // Init overwrites startSize for each target, so the authored value is kept to scale from.
  ringStartSize_ = Ring->startSize;
  mHighLight->onRefuse = {this, &GuideOneCtrl::Refuse};
}

bool GuideOneCtrl::CanBePressed(const RectTransform& target) const {
  const Object& object = target.GetObject();
  if (!object.Active()) return false;
  auto* window = Above<MediatorCtrlBase>(&target.GetObject());
  if (window && window->mWindowID && !window->IsOpen()) return false;  // it is still seen while it shuts
  Vec2 pixel = target.WorldRect().Centre() / Screen::Get().UnitsPerPixel();
  if (!Rect{0, 0, float(Screen::Get().Width()), float(Screen::Get().Height())}.Contains(pixel)) return false;
  // The mask would be the topmost hit itself, so it is switched off for this one query and then
  // put back as it was.
  const bool caught = std::exchange(mHighLight->touches, false);
  Graphic* hit = EventSystem::Get().Topmost(pixel);
  mHighLight->touches = caught;
  // The hit must be the target or something inside it; anything else lies over it and would take
  // the touch.
  if (!hit || (&hit->GetObject() != &object && !hit->GetObject().IsBelow(object))) return false;
  auto* button = Above<ButtonCtrl>(&hit->GetObject());
  return button && button->Enabled();
}

void GuideOneCtrl::Init(RectTransform& target, std::string_view info, int /*index*/, int lightindex) {
  constexpr float kRing = 200;  // the side of a target whose ring is as large as authored
  target_ = &target;
  Debugger::LogError("targetPosition " + Place(target.GetObject().LocalPosition()));
  Ring->Clear();
  const Vec2 size = target.Size();
  const float side = std::max(size.x, size.y);
  arrow->GetRect()->SetAnchoredPosition({0, side * 0.5f});
  // For a target of 300 by 100 the arrow stands at 150 and this is -100; together 50, half the
  // height.
  Hand->GetRect()->SetAnchoredPosition({0, (size.y - side) / 2});  // of a wide one it taps the upper edge, too
  container->GetRect()->SetSizeDelta(size);
  container->GetRect()->SetAnchoredPosition({});
  Ring->startSize = side * ringStartSize_ / kRing;
  const int holes = int(guideMaskRadius.size());
  // An index out of range takes the nearest hole in the list; with an empty list the longer side
  // serves as radius.
  radius_ = holes ? guideMaskRadius[size_t(std::clamp(lightindex, 0, holes - 1))] : side;
  // startSize was multiplied by side and this divides by it, so their product depends on radius_
  // alone: a radius of 100 gives the authored size.
  const float ring = 2 * radius_ / side;  // it runs from the hole
  Ring->GetObject().SetLocalScale({ring, ring, 1});
  // Moves effect onto the new target first, because SetTarget below reads its position.
  Follow();
  const float scale = GetObject().LocalScale().x;
  mHighLight->SetTarget(&target, radius_ * scale, effect->LocalPosition() * scale);
  Text_Info->Set(info);

  constexpr float kWhole = 1000, kCloses = 0.35f, kSprings = 0.15f, kApart = 0.1f, kFades = 0.15f, kBeat = 0.8f;
  // A fade-out still running from Hide would otherwise work against the new fade-in.
  for (auto* old : {&comes_, &goes_, &springs_, &taps_}) {
    if (*old) (*old)->Kill();
  }
  Catch(true);
  // The hole starts 1000 wide in radius whatever the target: with radius_ 100, part_ is 10.
  part_ = kWhole / radius_;
  group_->alpha = 0;
  arrow->SetLocalScale({}), NpcTalkPos->SetLocalScale({1, 0, 1});
  comes_ = &Sequence::Make(this).Unscaled();
  // The hole closes slightly too far, to 0.9, in 0.35 s, then springs back to 1 together with the
  // arrow. The text follows at 0.45 s.
  comes_->Append(HoleTo(0.9f, kCloses))
      .Join(AlphaTo(*group_, 1, kFades))
      .Append(HoleTo(1, kSprings).Ease(Ease::OutBack))
      .Join(ScaleTo(*arrow, 1, kSprings).Ease(Ease::OutBack))
      .Insert(kCloses + kApart, ScaleTo(*NpcTalkPos, 1, kSprings).Ease(Ease::OutBack));
  taps_ = &Sequence::Make(this).Unscaled();
  taps_->Wait(kBeat).Loop().OnRound({this, &GuideOneCtrl::Tap});
}

// The start is read on the first step, not when the tween is built: in a sequence, the tween
// before it has changed part_ by then. The -1 means not read yet.
Tween GuideOneCtrl::HoleTo(float part, float seconds) {
  return Tween(seconds,
               [this, from = -1.f, part](float done) mutable {
                 if (from < 0) from = part_;
                 part_ = Lerp(from, part, done);
               })
      .Of(*this);
}

void GuideOneCtrl::Hide(bool pressed) {
  constexpr float kFades = 0.15f, kOpens = 0.2f, kWhole = 1000;
  if (!shown_) return;
  // Comes before the fade, so the player can press things while the dark is still vanishing.
  Catch(false);
  for (auto* old : {&comes_, &springs_, &taps_}) {
    if (*old) (*old)->Kill();
  }
  goes_ = &Sequence::Make(this).Unscaled();
  // After a press the hole opens wide again; otherwise the dark only fades where it is.
  if (pressed) goes_->Append(HoleTo(kWhole / radius_, kOpens));
  goes_->Join(AlphaTo(*group_, 0, pressed ? kOpens : kFades));
}

void GuideOneCtrl::Catch(bool touches) {
  // Acts on a change only, so Hide followed by Deactivated gives dragging back once.
  if (std::exchange(shown_, touches) == touches) return;
  group_->touches = touches;
  if (auto* fingers = EventSystemCtrl::Instance()) fingers->SetDragEnable(!touches);
}

void GuideOneCtrl::FrameStep() {
  // Asked first, because watch may itself call Init or Hide and so change shown_. Even when no
  // longer needed, the object stays active until its fade has ended.
  const bool needed = watch && watch();
  if (shown_ || group_->alpha > 0) return Follow();
  if (!needed) GetObject().SetActive(false);
}

// Hole, hand and line go with their target; the line stays on the screen.
void GuideOneCtrl::Follow() {
  constexpr float kBeside = 86, kEdge = 150;
  // If the target is gone or inactive, the hole keeps its last place and fit.
  if (target_ && target_->GetObject().Active()) {
    Vec2 middle = target_->WorldRect().Centre();
    effect->SetPosition({middle.x, middle.y, effect->Position().z});
    fit_ = std::clamp(target_->GetObject().Scale().x / GetObject().Scale().x, 0.5f,
                      1.f);  // of a window that had to shrink
  }
  const Vec3 at = effect->LocalPosition();
  const float scale = GetObject().LocalScale().x, half = GetObject().GetRect()->Height() / 2;
  const float radius = radius_ * fit_ * part_;
  // Leaves out part_, so the text holds still while the hole closes.
  const float away = radius_ * fit_ + kBeside;
  // The text goes above the target unless that is too near the top. With half 960, at.y 700 and
  // away 186, 886 is beyond 810, so it goes below, to 514.
  NpcTalkPos->SetLocalPosition({0, at.y + away < half - kEdge ? at.y + away : at.y - away, 0});
  mHighLight->circleShaderController->Move(at * scale, radius * scale);
  Rim->SetLocalScale({radius / kRim, radius / kRim, 1});
  // No rim while the hole is still at least twice its size.
  Rim->SetActive(part_ < 2);
}

// Never silence: it shows once more where.
void GuideOneCtrl::Refuse() {
  constexpr int kKnock = 1000018;
  SoundManager::Get().PlayUI(kKnock);
  // While it springs already, or the hole is still wide open, the sound alone must do.
  if (springs_ || (comes_ && part_ > 1.1f)) return;
  // Finished first, as two tweens would otherwise both write part_.
  if (comes_) comes_->Complete();
  springs_ = &Sequence::Make(this).Unscaled();
  springs_->Append(HoleTo(0.92f, 0.06f)).Append(HoleTo(1, 0.2f).Ease(Ease::OutBack));
  if (auto* hand = arrow->GetBelow<StateMachine>()) hand->Play("Point", 0.2f);
  Tap();
}

void GuideOneCtrl::Tap() { Ring->Play(); }

// --- the arrow on the floor ---

void GuideArrowCtrl::Created() { ani_ = GetObject().Find("arrowparent/arrow")->Get<ClipPlayer>(); }

void GuideArrowCtrl::FrameStep() {
  if (!GameLogic::Self()) return;
  const float away = (GameLogic::Self()->position() - pos_).Length();
  // Two limits keep it from flickering at the border: with mindis 5 it goes below 5 and returns
  // only beyond 6.
  const bool show = shown_ ? away >= mindis : away > mindis + 1;
  if (std::exchange(shown_, show) != show) ani_->Play(show ? "guidearrow_show" : "guidearrow_miss");
}
