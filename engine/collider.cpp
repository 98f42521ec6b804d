/*
 * Turns each collider's settings and its object's transform into a convex solid in the world. The
 * shapes are computed anew at each call.
 */
#include "engine/collider.h"

namespace engine {

Convex BoxCollider::Shape() const {
  const Mat4& world = GetObject().World();
  return {world.Point(Centre()),
          {world.right * (size_.x / 2), world.up * (size_.y / 2), world.forward * (size_.z / 2)}};
}

Convex SphereCollider::Shape() const {
  Vec3 scale = GetObject().Scale();
  return Convex::Sphere(GetObject().ToWorld(Centre()), radius_ * std::max({scale.x, scale.y, scale.z}));
}

Convex CapsuleCollider::Shape() const {
  const Mat4& world = GetObject().World();
  Vec3 along = world.right, others[2] = {world.up, world.forward};
  // After the swap, others holds the two axes across the capsule; the longer one scales its
  // radius.
  if (axis_ != Axis::X) std::swap(along, others[axis_ == Axis::Y ? 0 : 1]);
  float radius = radius_ * std::max(others[0].Length(), others[1].Length());
  // Unscaled, height 2 and radius 0.5 give a core of 0.5 to either side.
  float core = std::max(0.f, height_ / 2 * along.Length() - radius);  // a low one is a ball
  return {world.Point(Centre()), {along.Normalized() * core}, radius};
}

}  // namespace engine
