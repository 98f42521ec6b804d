// Casts through the colliders of the scene, and what touches what. There are no forces: things move by setting their
// position, and after each fixed step those that stand in a wall are pushed out of it, in x and z.
//
//   for (const Hit& hit : Physics::Get().SweepSphere(from, 0.5f, forward, 3, Layers::Get().Mask({"Player"}))) ...
//
// Casts see every enabled collider of an active object as it stands now, triggers included.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/collider.h"
#include "engine/layers.h"
#include "engine/service.h"

namespace engine {

struct Hit {
  float distance = 0;
  Vec3 point;   // on the surface
  Vec3 normal;  // of the surface
  Ref<Collider> collider;
  Ref<Object> object;
};

// Nearest first. Its memory goes back to physics at the end, so casts of a steady frame allocate nothing.
class Hits {
 public:
  Hits();
  Hits(Hits&&) noexcept = default;
  Hits& operator=(Hits&& other) noexcept {
    list_.swap(other.list_);
    return *this;
  }
  ~Hits();

  size_t size() const { return list_.size(); }
  bool empty() const { return list_.empty(); }
  const Hit& operator[](size_t i) const { return list_[i]; }
  auto begin() const { return list_.begin(); }
  auto end() const { return list_.end(); }

 private:
  friend class Physics;
  std::vector<Hit> list_;
};

// What the contact hooks of a component get.
struct Contact {
  Collider& own;
  Collider& other;
  Object& object;                // of the other collider
  std::span<const Vec3> points;  // where solid ones touch; empty when either is a trigger
};

class Physics : public Service<Physics> {
 public:
  Physics();
  ~Physics();

  // The direction needs no particular length. A ray does not see colliders that it starts in.
  Hits Ray(Vec3 origin, Vec3 direction, float length, uint32_t layers = kAllLayers);
  // Sweeps may have length 0. What they overlap at the start is hit at distance 0, with the normal against the
  // direction and the start centre as its point.
  Hits SweepBox(Vec3 centre, Vec3 halfSize, Quat rotation, Vec3 direction, float length, uint32_t layers = kAllLayers);
  Hits SweepSphere(Vec3 centre, float radius, Vec3 direction, float length, uint32_t layers = kAllLayers);
  Hits SweepCapsule(Vec3 end, Vec3 otherEnd, float radius, Vec3 direction, float length, uint32_t layers = kAllLayers);

  // The end of a fixed step: finds contacts, pushes bodies out of what their layers may not enter, then calls the
  // contact hooks of the components beside each collider.
  void Step();

 private:
  friend class Collider;
  friend class Hits;
  Hits Cast(const Convex& shape, Vec3 direction, float length, uint32_t layers, bool ray);
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
