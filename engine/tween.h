// One value on its way: where to, in how many seconds, and how. A sequence plays it; alone it is a sequence of one:
//
//   Play(MoveTo(panel, {0, 100, 0}, 0.3f).Ease(Ease::OutBack).OnDone({this, &Panel::Shown}));
//
// The way begins at the value that is there when the tween begins. Once what it moves is gone it ends without
// callbacks.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/callback.h"
#include "engine/curve.h"
#include "engine/ease.h"
#include "engine/object.h"

namespace engine {

class Material;

class Tween {
 public:
  // `at` is called with the part of the way done: first 0, last 1, beyond both where the ease overshoots.
  Tween(float seconds, std::function<void(float)> at) : seconds_(seconds > 0 ? seconds : 0), at_(std::move(at)) {}

  Tween Ease(engine::Ease ease) && { return ease_ = ease, std::move(*this); }
  Tween Ease(Curve curve) && { return curve_ = std::move(curve), std::move(*this); }  // from time 0 to 1
  Tween OnDone(Callback<void()> call) && { return onDone_ = std::move(call), std::move(*this); }
  // What it moves.
  Tween Of(Object& object) && { return target_ = object_ = &object, bound_ = true, std::move(*this); }
  Tween Of(Component& component) && {
    return target_ = &component, object_ = &component.GetObject(), bound_ = true, std::move(*this);
  }

 private:
  friend class Sequence;
  bool Gone() const { return bound_ && !target_; }
  void Reach(float part);

  float seconds_;
  std::function<void(float)> at_;
  engine::Ease ease_ = engine::Ease::OutQuad;
  Curve curve_;
  Callback<void()> onDone_;
  Ref<Live> target_;
  Ref<Object> object_;
  bool bound_ = false;
};

// --- where things are, in the world or beside their parent; one axis leaves the others alone ---
Tween MoveTo(Object& object, Vec3 position, float seconds);
Tween MoveTo(Object& object, Axis axis, float position, float seconds);
Tween LocalMoveTo(Object& object, Vec3 position, float seconds);
Tween LocalMoveTo(Object& object, Axis axis, float position, float seconds);
Tween TurnTo(Object& object, Vec3 degrees, float seconds);  // beside its parent, the short way round
Tween ScaleTo(Object& object, float scale, float seconds);
Tween ScaleTo(Object& object, Vec3 scale, float seconds);
Tween ScaleTo(Object& object, Axis axis, float scale, float seconds);
// Swings about z and comes to rest: so many degrees at first, so many swings a second. `randomness` is how much the
// swings differ, 0 to 180.
Tween ShakeTurn(Object& object, float seconds, float degrees = 5, int swings = 10, float randomness = 90);

// --- interface rectangles; objects without one stay as they are ---
Tween AnchoredMoveTo(Object& object, Vec2 position, float seconds);
Tween AnchoredMoveTo(Object& object, Axis axis, float position, float seconds);

// --- what components show, through their public fields ---
Tween ColourTo(Component& component, Colour colour, float seconds);  // its "colour"
Tween AlphaTo(Component& component, float alpha, float seconds);     // its "alpha", else that of its "colour"
Tween FieldTo(Component& component, std::string_view field, float value, float seconds);

// --- any number ---
Tween ValueTo(float from, float to, float seconds, std::function<void(float)> call);
Tween CountTo(int from, int to, float seconds, std::function<void(int)> call);  // rounded

}  // namespace engine
