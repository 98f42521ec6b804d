// The battle's camera. It hangs on a rig that follows the hero into the depth of the room with a lag, stays within a
// fixed range sideways, and shows the same width on every screen.
#pragma once

#include "core/single.h"
#include "core/undo.h"
#include "engine/callback.h"
#include "engine/graphics/camera.h"
#include "engine/state_machine.h"

class EntityBase;

// The zoom that opens a run.
class CameraStartCtrl : public engine::Live {
 public:
  static constexpr float kFrom = 6, kTo = 10.5f;  // half of the height that is seen, on a screen of the design's shape
  engine::Callback<void()> OnEnd;

  explicit CameraStartCtrl(engine::Camera& camera) : camera_(&camera) {}
  void Begin();

 private:
  void Step(float delta);
  engine::Ref<engine::Camera> camera_;
  float starttime_ = 0;
  core::Undo zooming_;
};

class CameraControlM : public core::Single<CameraControlM> {
 public:
  float minx = 0, maxx = 0;  // where the rig may stand
  engine::Ref<engine::Object> uiCamera;

  // --- place ---
  void ResetCameraPosition(float behind = 0);  // to the hero, at once, or so far behind where it belongs
  void CameraPositionZero() { GetObject().SetPosition({}); }
  void SetCameraPosition(engine::Vec3 position) { GetObject().SetPosition(position); }
  void Visit(engine::Vec3 place, float seconds);  // looks there instead of at the hero
  void SetCameraSpeed(float speed) { speed_ = speed; }
  void ResetCameraSpeed() { speed_ = kSpeed; }

  // --- how much is seen ---
  void ResetCameraSize();
  void PlayStartAnimate(engine::Callback<void()> done = {});

  void Created() override;
  void FixedStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(minx, maxx))("uiCamera", uiCamera, engine::Need::Optional); }

 private:
  static constexpr float kSpeed = 30;
  engine::Vec3 Aim(const EntityBase& hero) const;
  static float ToSee(const EntityBase& hero);
  static float Aside(const EntityBase& hero);
  void SetCameraRound(engine::Vec3 at);
  void ScreenResized();

  float speed_ = kSpeed;
  engine::Vec3 visited_;
  float visits_ = 0;  // seconds that are left of it
  float lead_ = 0;    // so far ahead of the hero it stands, until that has walked; longer to see everybody
  float aside_ = 0;   // to a large figure at a side wall
  engine::Ref<engine::Camera> m_Camera_;
  engine::Own<CameraStartCtrl> mStartCtrl_;
  float shape_ = 1;  // of the screen for which the camera is set
};

// Circles after something for ever, as a bird does.
class SeagullFollowController : public engine::Component {
 public:
  engine::Ref<engine::Object> targetTransform;
  float speed = 1, dampTime = 2;
  float scatter = 0, scatterSpeed = 1;  // how far and fast its aim sways
  float orthoCamScale = 1;
  bool isUseOffset = false;
  engine::Vec3 offset;

  void FirstRun() override;
  void FrameStep() override;
  void Fields(engine::Fields& f);

 private:
  engine::Ref<engine::StateMachine> animation_;
};
