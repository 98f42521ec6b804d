// Distances, sweeps and push-out between convex solids. Every collider is one: a core that up to three axes span, and a
// radius around it. So what keeps two of them apart is again such a solid (one grown by the other), and all questions
// become questions about it and one point.
#pragma once

#include "engine/math.h"

namespace engine {

struct Convex {
  Vec3 centre;
  Vec3 axes[3];  // from the centre of the core to the middle of its sides; unused ones are zero
  float radius = 0;

  static Convex Box(Vec3 centre, Vec3 halfSize, Quat rotation) {
    return {centre,
            {rotation * Vec3{halfSize.x, 0, 0}, rotation * Vec3{0, halfSize.y, 0}, rotation * Vec3{0, 0, halfSize.z}}};
  }
  static Convex Sphere(Vec3 centre, float radius) { return {centre, {}, radius}; }
  static Convex Capsule(Vec3 end, Vec3 otherEnd, float radius) {
    return {(end + otherEnd) / 2, {(otherEnd - end) / 2}, radius};
  }

  Vec3 Extent() const {  // half the size of the box around it
    auto reach = [this](float a, float b, float c) { return std::fabs(a) + std::fabs(b) + std::fabs(c) + radius; };
    return {reach(axes[0].x, axes[1].x, axes[2].x), reach(axes[0].y, axes[1].y, axes[2].y),
            reach(axes[0].z, axes[1].z, axes[2].z)};
  }
};

bool Overlap(const Convex& a, const Convex& b);

struct Gap {
  float distance = 0;  // between the surfaces; negative when they overlap
  Vec3 normal;         // of b's surface, towards a; zero when the cores overlap
  Vec3 point;          // on b's surface
};
Gap Between(const Convex& a, const Convex& b);

enum class Meeting { None, AtStart, OnTheWay };
// Moves a along a unit direction until it touches b. `gap` then tells how far it went, and where they touch.
Meeting Sweep(const Convex& a, Vec3 direction, float length, const Convex& b, Gap& gap);

// The shortest way in x and z by which a leaves b, which it overlaps.
Vec3 WayOut(const Convex& a, const Convex& b);

}  // namespace engine
