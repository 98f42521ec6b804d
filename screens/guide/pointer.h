// The hand of a tour through the menu (tour.h): dark all around, a hole over the one thing that can be pressed, a line
// that says why. It follows its target, and knocks when somebody touches the dark.
#pragma once

#include <functional>
#include <vector>

#include "engine/clip_player.h"
#include "engine/graphics/particle_system.h"
#include "engine/sequence.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer_events.h"
#include "ui/label.h"

class HighLightMask;

// Draws the hole, by the material of the mask on the same object.
class CircleShaderController : public engine::Component {
 public:
  void InitHightObject(engine::Vec3 center, float radius);
  void Move(engine::Vec3 center, float radius);

 private:
  std::shared_ptr<engine::Material> _material;
};

// The dark. A touch on the target goes through, all others end here.
class HighLightMask : public engine::Graphic, public engine::PointerDownHandler {
 public:
  engine::Ref<CircleShaderController> circleShaderController;
  engine::Callback<void()> onRefuse;

  void SetTarget(engine::RectTransform* target, float radius, engine::Vec3 center);
  bool CatchesAt(engine::Vec2 pixel) const override;
  void OnPointerDown(const engine::PointerEvent&) override { onRefuse(); }

  void Created() override;

 private:
  engine::Ref<engine::RectTransform> _target;
};

class GuideOneCtrl : public engine::Component {
 public:
  static constexpr const char* kTemplate = "UIPanel/GuideUI/guide";

  engine::Ref<engine::Object> effect, container, arrow, Hand, NpcTalkPos, Rim;
  engine::Ref<engine::ParticleSystem> Ring;
  engine::Ref<HighLightMask> mHighLight;
  engine::Ref<Label> Text_Info;
  std::vector<float> guideMaskRadius;  // of the holes; a step says which

  std::function<bool()> watch;  // each frame, shown or not; false when it is not needed any more

  void Init(engine::RectTransform& target, std::string_view info, int index, int lightindex);
  void Hide(bool pressed);  // touches go through at once
  bool Shown() const { return shown_; }
  engine::RectTransform* Target() const { return shown_ ? target_.get() : nullptr; }
  // Whether a touch on its middle would press it if there were no pointer.
  bool CanBePressed(const engine::RectTransform& target) const;

  void Created() override;
  void FrameStep() override;
  void Deactivated() override { Catch(false); }
  void Fields(engine::Fields& f) {
    f(FIELDS(effect, container, arrow, Hand, NpcTalkPos, Rim, Ring, mHighLight, Text_Info, guideMaskRadius));
  }

 private:
  void Catch(bool touches);
  void Follow();
  void Refuse();
  void Tap();                                       // a ring runs from the hole
  engine::Tween HoleTo(float part, float seconds);  // of its size

  engine::Ref<engine::RectTransform> target_;
  engine::Ref<engine::Sequence> comes_, goes_, springs_, taps_;
  engine::Ref<engine::CanvasGroup> group_;
  float ringStartSize_ = 1;
  float radius_ = 0, fit_ = 1, part_ = 1;  // of the hole, as the target is scaled, and how far it has closed
  bool shown_ = false;
};

// Lies on the floor of a room and steps aside while the hero is near.
class GuideArrowCtrl : public engine::Component {
 public:
  float mindis = 5;

  void Created() override;
  void FirstRun() override { pos_ = GetObject().Position(), shown_ = true; }
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(mindis)); }

 private:
  engine::Ref<engine::ClipPlayer> ani_;
  engine::Vec3 pos_;
  bool shown_ = true;
};

// Marks the hand that only taps: everything else can be pressed, too.
class GuideNoMaskCtrl : public engine::Component {};
