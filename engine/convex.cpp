#include "engine/convex.h"

namespace engine {
namespace {

constexpr double kTouch = 1e-5;      // closer than this counts as touching, deeper than this as overlapping
constexpr float kClearance = 1e-4f;  // left between the two by WayOut

// The solids are large beside the gaps that matter here, so all of this file computes in doubles.
struct Point {
  double x = 0, y = 0, z = 0;
  Point operator+(Point b) const { return {x + b.x, y + b.y, z + b.z}; }
  Point operator-(Point b) const { return {x - b.x, y - b.y, z - b.z}; }
  Point operator*(double k) const { return {x * k, y * k, z * k}; }
};
double Dot(Point a, Point b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
Point Cross(Point a, Point b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
Point Wide(Vec3 v) { return {v.x, v.y, v.z}; }
Vec3 Narrow(Point p) { return {float(p.x), float(p.y), float(p.z)}; }

// All differences between a point of b's core and one of a's; the cores overlap where it holds the origin.
struct Difference {
  Point centre;
  Point axes[6];  // of b, then of a
  int ofB = 0, count = 0;

  Difference(const Convex& a, const Convex& b) : centre(Wide(b.centre) - Wide(a.centre)) {
    for (Vec3 axis : b.axes) Add(axis);
    ofB = count;
    for (Vec3 axis : a.axes) Add(axis);
  }
  void Add(Vec3 axis) {
    if (!(axis == Vec3{})) axes[count++] = Wide(axis);
  }
};

// A corner of the difference, named by the directions in which it takes each axis.
struct Corner {
  Point at;
  unsigned signs = 0;
};

Corner Furthest(const Difference& solid, Point direction) {
  Corner corner{solid.centre};
  for (int i = 0; i < solid.count; ++i) {
    bool forward = Dot(solid.axes[i], direction) > 0;
    corner.signs |= unsigned(forward) << i;
    corner.at = forward ? corner.at + solid.axes[i] : corner.at - solid.axes[i];
  }
  return corner;
}

// Up to three corners, and how much of each makes the point nearest to the origin.
struct Nearest {
  Corner corners[3];
  double weights[3] = {1, 0, 0};
  int count = 1;
  Point at;
};

Nearest OnSegment(const Corner& a, const Corner& b) {
  Point along = b.at - a.at;
  double square = Dot(along, along), t = square > 0 ? -Dot(a.at, along) / square : 0;
  if (t <= 0) return {{a}, {1}, 1, a.at};
  if (t >= 1) return {{b}, {1}, 1, b.at};
  return {{a, b}, {1 - t, t}, 2, a.at + along * t};
}

Nearest OnTriangle(const Corner& a, const Corner& b, const Corner& c) {
  Point ab = b.at - a.at, ac = c.at - a.at, normal = Cross(ab, ac);
  double square = Dot(normal, normal);
  if (square > 1e-24) {
    double ofB = Dot(Cross(ac, a.at), normal) / square, ofC = Dot(Cross(a.at, ab), normal) / square;
    double ofA = 1 - ofB - ofC;
    if (ofA >= 0 && ofB >= 0 && ofC >= 0) {
      return {{a, b, c}, {ofA, ofB, ofC}, 3, normal * (Dot(a.at, normal) / square)};
    }
  }
  Nearest best = OnSegment(a, b);
  for (const Nearest& other : {OnSegment(b, c), OnSegment(c, a)}) {
    if (Dot(other.at, other.at) < Dot(best.at, best.at)) best = other;
  }
  return best;
}

// False when the four hold the origin between them.
bool OnTetrahedron(const Corner& a, const Corner& b, const Corner& c, const Corner& d, Nearest& best) {
  bool outside = false;
  auto face = [&](const Corner& p, const Corner& q, const Corner& r, const Corner& opposite) {
    Point normal = Cross(q.at - p.at, r.at - p.at);
    if (-Dot(p.at, normal) * Dot(opposite.at - p.at, normal) > 0) return;
    Nearest here = OnTriangle(p, q, r);
    if (!outside || Dot(here.at, here.at) < Dot(best.at, best.at)) best = here;
    outside = true;
  };
  face(a, b, c, d);
  face(a, b, d, c);
  face(a, c, d, b);
  face(b, c, d, a);
  return outside;
}

// Walks the corners towards the origin, beginning with those that `nearest` holds. False when the origin lies inside.
bool Approach(const Difference& solid, Nearest& nearest) {
  if (nearest.count == 2) nearest = OnSegment(nearest.corners[0], nearest.corners[1]);
  if (nearest.count == 3) nearest = OnTriangle(nearest.corners[0], nearest.corners[1], nearest.corners[2]);
  for (int round = 0; round < 40; ++round) {
    double square = Dot(nearest.at, nearest.at);
    if (square < 1e-14) return false;
    Corner next = Furthest(solid, nearest.at * -1);
    if (square - Dot(nearest.at, next.at) <= 1e-10 * square) return true;
    for (int i = 0; i < nearest.count; ++i) {
      if (nearest.corners[i].signs == next.signs) return true;
    }
    const Corner* c = nearest.corners;
    if (nearest.count == 1) {
      nearest = OnSegment(c[0], next);
    } else if (nearest.count == 2) {
      nearest = OnTriangle(c[0], c[1], next);
    } else {
      Nearest reached;
      if (!OnTetrahedron(c[0], c[1], c[2], next, reached)) return false;
      nearest = reached;
    }
  }
  return true;
}

Nearest Begin(const Difference& solid) {
  Corner corner = Furthest(solid, solid.centre * -1);
  return {{corner}, {1}, 1, corner.at};
}

// The point of b's core that belongs to `nearest`.
Point OnCore(const Difference& solid, const Convex& b, const Nearest& nearest) {
  Point at = Wide(b.centre);
  for (int i = 0; i < solid.ofB; ++i) {
    double along = 0;
    for (int k = 0; k < nearest.count; ++k) {
      along += nearest.corners[k].signs >> i & 1 ? nearest.weights[k] : -nearest.weights[k];
    }
    at = at + solid.axes[i] * along;
  }
  return at;
}

Gap Describe(const Difference& solid, const Convex& b, const Nearest& nearest, Point normal, double distance) {
  return {float(distance), Narrow(normal), Narrow(OnCore(solid, b, nearest) + normal * b.radius)};
}

}  // namespace

bool Overlap(const Convex& a, const Convex& b) {
  Difference solid(a, b);
  Nearest nearest = Begin(solid);
  if (!Approach(solid, nearest)) return true;
  double radius = double(a.radius) + b.radius - kTouch;
  return radius > 0 && Dot(nearest.at, nearest.at) < radius * radius;
}

Gap Between(const Convex& a, const Convex& b) {
  Difference solid(a, b);
  Nearest nearest = Begin(solid);
  double radius = double(a.radius) + b.radius;
  if (!Approach(solid, nearest)) return {float(-radius), {}, a.centre};
  double distance = std::sqrt(Dot(nearest.at, nearest.at));
  return Describe(solid, b, nearest, nearest.at * (-1 / distance), distance - radius);
}

Meeting Sweep(const Convex& a, Vec3 direction, float length, const Convex& b, Gap& gap) {
  Difference solid(a, b);
  Nearest nearest = Begin(solid);
  Point along = Wide(direction), normal;
  double radius = double(a.radius) + b.radius, travelled = 0;
  for (int round = 0; round < 40; ++round) {
    bool apart = Approach(solid, nearest);
    double distance = apart ? std::sqrt(Dot(nearest.at, nearest.at)) : 0;
    if (round == 0 && (!apart || distance < radius - kTouch)) {
      gap = {0, direction * -1, a.centre};
      return Meeting::AtStart;
    }
    if (apart) normal = nearest.at * (-1 / distance);
    double closing = -Dot(along, normal);
    if (distance - radius <= kTouch) {
      // Whoever touches and moves away or along does not meet.
      if (closing <= 1e-6) return Meeting::None;
      travelled += (distance - radius) / std::max(closing, 0.1);
      gap = Describe(solid, b, nearest, normal, std::clamp(travelled, 0.0, double(length)));
      return Meeting::OnTheWay;
    }
    if (closing <= 0) return Meeting::None;
    // Up to here nothing can touch: the plane between the two is not reached earlier. A hair's breadth is left, so that
    // the last round still sees where they meet.
    double step = (distance - radius - kTouch / 2) / closing;
    travelled += step;
    if (travelled > length) return Meeting::None;
    Point shift = along * -step;
    solid.centre = solid.centre + shift;
    for (int i = 0; i < nearest.count; ++i) nearest.corners[i].at = nearest.corners[i].at + shift;
    nearest.at = nearest.at + shift;
  }
  gap = Describe(solid, b, nearest, normal, travelled);
  return Meeting::OnTheWay;
}

Vec3 WayOut(const Convex& a, const Convex& b) {
  auto flat = [](Convex solid) {
    solid.centre.y = 0;
    for (Vec3& axis : solid.axes) axis.y = 0;
    return solid;
  };
  Convex flatA = flat(a), flatB = flat(b);
  Gap gap = Between(flatA, flatB);
  Vec3 out = gap.normal;
  float way = -gap.distance;
  if (out == Vec3{}) {
    // The cores overlap: out through the nearest side of the difference. Two points have no sides.
    Difference solid(flatA, flatB);
    double least = INFINITY;
    out = {1, 0, 0};
    for (int i = 0; i < solid.count; ++i) {
      Point side{solid.axes[i].z, 0, -solid.axes[i].x};
      double size = std::sqrt(Dot(side, side)), reach = 0;
      if (size < 1e-9) continue;
      side = side * (1 / size);
      for (int k = 0; k < solid.count; ++k) reach += std::fabs(Dot(solid.axes[k], side));
      double from = Dot(solid.centre, side);
      if (reach - std::fabs(from) >= least) continue;
      least = reach - std::fabs(from);
      out = Narrow(from > 0 ? side * -1 : side);
    }
    way = (std::isinf(least) ? 0 : float(least)) + a.radius + b.radius;
  }
  // Round ones that meet above or below their widest place are free earlier: come back from outside until they touch.
  Convex outside = a;
  outside.centre += out * (way + 0.01f);
  Gap back;
  if (Sweep(outside, out * -1, way + 0.01f, b, back) == Meeting::OnTheWay) way += 0.01f - back.distance;
  return out * (way + kClearance);
}

}  // namespace engine
