/*
 * Builds triangle models out of balls, cones, boxes, plates and tubes. Turned, Box, Plate and Tube
 * lay down corners through Corner, which moves them by `place`, and join them by index with Grid
 * or Triangle; Ball and Cone only prepare a profile for Turned. Sides decides from the size and
 * from `detail` how finely round parts are cut, and BuildModel runs one recipe per detail and
 * chains the results. Corners have to be added before the triangles that name them, because
 * Triangle reads their positions and normals.
 */
#include "engine/shapes.h"

#include <stdexcept>

namespace engine {
namespace {

// Twice the signed area of the triangle, above 0 when a, b, c turn counter-clockwise with x to the
// right and y up.
float Turn(Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

}  // namespace

uint16_t Shapes::Corner(Vec3 position, Vec3 normal) {
  // The index must fit in 16 bits: with 65536 corners present the last one has index 65535.
  if (model_.corners.size() > 0xffff) throw std::runtime_error("a model has at most 65536 corners");
  // Normals turn with the cross products of the axes, so that they stay upright on stretched bodies.
  Vec3 turned = Cross(place.up, place.forward) * normal.x + Cross(place.forward, place.right) * normal.y +
                Cross(place.right, place.up) * normal.z;
  // A mirrored place turns the three products round. With right at (-1, 0, 0) the x normal would
  // come out as +x although that side now lies at -x, so the result is negated.
  if (Dot(Cross(place.right, place.up), place.forward) < 0) turned = -turned;
  model_.corners.push_back({place.Point(position), turned.Normalized(), PackColour(colour)});
  return uint16_t(model_.corners.size() - 1);
}

// Callers may give the corners in either order, since the normals stored with them decide which
// way the triangle faces.
void Shapes::Triangle(uint16_t a, uint16_t b, uint16_t c) {
  Vec3 pa = model_.corners[a].position, pb = model_.corners[b].position, pc = model_.corners[c].position;
  Vec3 face = Cross(pb - pa, pc - pa);
  // The length of `face` is twice the area, so this drops triangles with two corners in one spot.
  // Grid makes them where a ring has shrunk to a point or two lines of a box coincide.
  if (face.SquareLength() < 1e-14f) return;  // at a pole
  // Seen from outside, corners follow each other clockwise; a mirrored place would turn that round.
  Vec3 outward = model_.corners[a].normal + model_.corners[b].normal + model_.corners[c].normal;
  if (Dot(face, outward) < 0) std::swap(b, c);
  for (uint16_t index : {a, b, c}) model_.indices.push_back(index);
}

void Shapes::Grid(size_t first, int columns, int rows) {
  for (int row = 0; row + 1 < rows; ++row) {
    for (int column = 0; column + 1 < columns; ++column) {
      auto at = uint16_t(first + size_t(row * columns + column));
      auto above = uint16_t(at + columns);
      Triangle(at, above, uint16_t(above + 1));
      Triangle(at, uint16_t(above + 1), uint16_t(at + 1));
    }
  }
}

int Shapes::Sides(float radius) const {
  // How far a corner stands off its circle grows with the radius and shrinks with the square of their number.
  float size = radius * std::max({place.right.Length(), place.up.Length(), place.forward.Length()});
  // With `around` 32 and full detail a radius of 0.1 gives 32 * sqrt(0.25) = 16 sides, and from
  // 0.4 on it stays at 32. Tiny or coarse circles keep 6, or `around` if that is less.
  return std::max(int(std::lround(float(around) * detail * std::sqrt(std::min(size / 0.4f, 1.f)))),
                  std::min(around, 6));
}

void Shapes::Turned(std::span<const Vec2> given) {
  std::vector<Vec2> profile(given.begin(), given.end());
  if (profile.size() < 2) return;
  if (profile.front().x > 0) profile.insert(profile.begin(), {0, profile.front().y});
  if (profile.back().x > 0) profile.push_back({0, profile.back().y});

  auto outward = [&](size_t segment) {
    Vec2 along = profile[segment + 1] - profile[segment];
    return Vec2{along.y, -along.x} / std::max(along.Length(), 1e-6f);
  };
  auto dot = [](Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; };
  // Each ring of corners carries the normal of what lies below or above it; soft bends share one.
  std::vector<std::pair<Vec2, Vec2>> rings;
  // Indices into `rings` at which a new smooth stretch begins. A cylinder's closed profile has
  // four points and gives six rings, with breaks at 0, 2, 4 and 6, hence three grids: bottom, wall
  // and top.
  std::vector<size_t> breaks{0};
  for (size_t i = 0; i < profile.size(); ++i) {
    Vec2 below = i > 0 ? outward(i - 1) : outward(i), above = i + 1 < profile.size() ? outward(i) : below;
    if (profile[i].x <= 0 && std::fabs(below.y) > 0.85f) below = above = {0, below.y > 0 ? 1.f : -1.f};
    Vec2 middle = below + above;
    if (dot(below, above) > 0.766f) {
      rings.push_back({profile[i], middle / middle.Length()});
    } else {
      rings.push_back({profile[i], below});
      breaks.push_back(rings.size());
      rings.push_back({profile[i], above});
    }
  }
  breaks.push_back(rings.size());

  float widest = 0;
  for (Vec2 point : profile) widest = std::max(widest, point.x);
  // The last column repeats the first one after a full turn, so Grid can close the surface without
  // wrapping round.
  int sides = Sides(widest), columns = sides + 1;
  size_t first = model_.corners.size();
  for (auto [point, normal] : rings) {
    for (int column = 0; column < columns; ++column) {
      float angle = 2 * kPi * float(column) / float(sides);
      float x = std::sin(angle), z = std::cos(angle);
      Corner({point.x * x, point.y, point.x * z}, {normal.x * x, normal.y, normal.x * z});
    }
  }
  for (size_t i = 0; i + 1 < breaks.size(); ++i) {
    Grid(first + breaks[i] * size_t(columns), columns, int(breaks[i + 1] - breaks[i]));
  }
}

void Shapes::Ball(Vec3 radii) {
  Mat4 before = place;
  // Stretching `place` turns a unit ball into one with these radii; Sides(1) then measures the
  // longest stretched axis.
  place.right = place.right * radii.x;
  place.up = place.up * radii.y;
  place.forward = place.forward * radii.z;
  int rings = std::max(Sides(1) / 2, 3);
  std::vector<Vec2> profile;
  for (int i = 0; i <= rings; ++i) {
    float angle = kPi * float(i) / float(rings);
    // The poles are set to exactly 0, as a rounding error in the sine could make Turned add a
    // further point there.
    profile.push_back({i == 0 || i == rings ? 0 : std::sin(angle), -std::cos(angle)});
  }
  Turned(profile);
  place = before;
}

void Shapes::Cone(float radius, float height, float topRadius) {
  Turned(std::vector<Vec2>{{radius, 0}, {topRadius, height}});
}

void Shapes::Box(Vec3 size, float round) {
  Vec3 half = size / 2;
  round = std::min({round, half.x, half.y, half.z});
  Vec3 core = half - Vec3{round, round, round};
  // Each side is a grid whose lines lie close together at the rounded edges.
  constexpr float kBend = 0.4142f;  // tan 22.5
  bool simple = Sides(round) < 12;
  auto lines = [&](float inner) {
    if (simple) return std::vector<float>{-inner - round, -inner, inner, inner + round};
    // Seen from the core's edge this line lies 0.4142 of `round` sideways and one `round`
    // outwards, which is 22.5 degrees, half way to the 45 degrees where two sides meet. With an
    // inner of 0.8 and a round of 0.2 it lies at 0.883.
    float bend = inner + round * kBend;
    return std::vector<float>{-inner - round, -bend, -inner, inner, bend, inner + round};
  };
  for (int axis = 0; axis < 3; ++axis) {
    for (float side : {-1.f, 1.f}) {
      auto turned = [&](float a, float b, float c) {  // c along the axis
        return axis == 0 ? Vec3{c, a, b} : axis == 1 ? Vec3{b, c, a} : Vec3{a, b, c};
      };
      float reach = axis == 0 ? half.x : axis == 1 ? half.y : half.z;
      size_t first = model_.corners.size();
      for (float b : lines(axis == 0 ? core.z : axis == 1 ? core.x : core.y)) {
        for (float a : lines(axis == 0 ? core.y : axis == 1 ? core.z : core.x)) {
          Vec3 at = turned(a, b, side * reach);
          // The flat grid point is drawn back to the distance `round` from the nearest point of
          // the core: faces stay flat, edges become parts of a cylinder and corners parts of a
          // ball.
          Vec3 nearest{std::clamp(at.x, -core.x, core.x), std::clamp(at.y, -core.y, core.y),
                       std::clamp(at.z, -core.z, core.z)};
          // Without rounding the point lies on the core itself and gives no direction, so the
          // side's own axis is used. Lines then coincide in pairs, and Triangle drops the strips
          // between them.
          Vec3 normal = round > 0 ? (at - nearest).Normalized() : turned(0, 0, side);
          Corner(nearest + normal * round, normal);
        }
      }
      Grid(first, simple ? 4 : 6, simple ? 4 : 6);
    }
  }
}

void Shapes::Plate(std::span<const Vec2> outline, float thickness) {
  size_t count = outline.size();
  if (count < 3) return;
  float front = -thickness / 2, back = thickness / 2;
  auto at = [&](size_t i) { return outline[i % count]; };
  auto flat = [&](float z) {
    size_t first = model_.corners.size();
    for (Vec2 point : outline) Corner({point.x, point.y, z}, {0, 0, z < 0 ? -1.f : 1.f});
    // Ears are cut off one by one until a triangle is left.
    std::vector<uint16_t> left;
    for (size_t i = 0; i < count; ++i) left.push_back(uint16_t(i));
    // `tries` counts the failures in a row. Once it exceeds the number of points left, none of
    // them is an ear and the loop ends, so an outline that crosses itself cannot keep it running.
    for (size_t i = 0, tries = 0; left.size() > 2 && tries <= left.size(); ++i) {
      size_t n = left.size();
      uint16_t a = left[i % n], b = left[(i + 1) % n], c = left[(i + 2) % n];
      bool ear = Turn(at(a), at(b), at(c)) > 0;
      // A point inside the triangle or on its edge forbids the cut.
      for (uint16_t other : left) {
        if (other == a || other == b || other == c) continue;
        ear &=
            Turn(at(a), at(b), at(other)) < 0 || Turn(at(b), at(c), at(other)) < 0 || Turn(at(c), at(a), at(other)) < 0;
      }
      if (!ear) {
        ++tries;
        continue;
      }
      Triangle(uint16_t(first + a), uint16_t(first + b), uint16_t(first + c));
      left.erase(left.begin() + long((i + 1) % n));
      tries = 0;
    }
  };
  flat(front);
  if (thickness <= 0) return;
  flat(back);
  for (size_t i = 0; i < count; ++i) {
    auto outward = [&](size_t from) {
      Vec2 along = at(from + 1) - at(from);
      return Vec2{along.y, -along.x} / std::max(along.Length(), 1e-6f);
    };
    Vec2 own = outward(i), before = outward(i + count - 1), after = outward(i + 1);
    auto shared = [&](Vec2 other) {  // soft bends share their normal
      Vec2 sum = own + other;
      return own.x * other.x + own.y * other.y > 0.766f ? sum / sum.Length() : own;
    };
    size_t first = model_.corners.size();
    for (float z : {front, back}) {
      Corner({at(i).x, at(i).y, z}, {shared(before).x, shared(before).y, 0});
      Corner({at(i + 1).x, at(i + 1).y, z}, {shared(after).x, shared(after).y, 0});
    }
    Grid(first, 2, 2);
  }
}

void Shapes::Tube(std::span<const Vec3> line, float radius, float end) {
  size_t count = line.size();
  if (count < 2) return;
  // A ring repeats its first point as its last, so the neighbours across the seam are line[count -
  // 2] and line[1]. Three points or fewer count as an open line.
  bool ring = count > 3 && (line.front() - line.back()).Length() < 1e-4f;
  auto along = [&](size_t i) {
    Vec3 before = i > 0 ? line[i] - line[i - 1] : ring ? line[i] - line[count - 2] : Vec3{};
    Vec3 after = i + 1 < count ? line[i + 1] - line[i] : ring ? line[1] - line[i] : Vec3{};
    return (before.Normalized() + after.Normalized()).Normalized();
  };
  int sides = Sides(std::max(radius, end)), columns = sides + 1, rows = 0;
  size_t first = model_.corners.size();
  // Any direction across the line will do to start with. The y axis serves unless the line runs
  // nearly along it, when the cross product would shrink towards zero.
  Vec3 forward = along(0), side = Cross(forward, std::fabs(forward.y) < 0.9f ? Vec3{0, 1, 0} : Vec3{1, 0, 0});
  auto addRing = [&](Vec3 centre, float width, float lean) {  // lean: how far the normals point along the line
    float out = std::sqrt(std::max(0.f, 1 - lean * lean));
    for (int column = 0; column < columns; ++column) {
      float angle = 2 * kPi * float(column) / float(sides);
      Vec3 around = side * std::cos(angle) + Cross(forward, side) * std::sin(angle);
      Corner(centre + around * width, around * out + forward * lean);
    }
    ++rows;
  };
  constexpr float kCap[] = {1, 0.87f, 0.5f};  // sines from the tip of a round end to the body
  for (size_t i = 0; i < count; ++i) {
    forward = along(i);
    side = (side - forward * Dot(side, forward)).Normalized();  // carried on without twisting
    float width = Lerp(radius, end, float(i) / float(count - 1));
    if (i == 0 && !ring) {
      // For a width of 0.1 the rings sit 0.1, 0.087 and 0.05 before the end, with radii of 0,
      // 0.049 and 0.087. The far end runs through them backwards, so the rows stay in order for
      // the one Grid below.
      for (float lean : kCap) addRing(line[i] - forward * (width * lean), width * std::sqrt(1 - lean * lean), -lean);
    }
    addRing(line[i], width, 0);
    if (i + 1 == count && !ring) {
      for (int k = 2; k >= 0; --k) {
        addRing(line[i] + forward * (width * kCap[k]), width * std::sqrt(1 - kCap[k] * kCap[k]), kCap[k]);
      }
    }
  }
  Grid(first, columns, rows);
}

template <class V>
std::vector<V> Shapes::SmoothLine(std::span<const V> points, bool closed) const {
  float reach = 0;
  for (const V& point : points) reach = std::max(reach, (point - points.front()).Length());
  int pieces = std::max(int(points.size()) - !closed, 1);
  // Rounded up. An open curve is taken as half a circle, a closed one as a whole: three open
  // points with Sides at 32 give 2 pieces of 8 steps, 17 points in all.
  int steps = (Sides(reach / 2) / (closed ? 1 : 2) + pieces - 1) / pieces;
  int count = int(points.size());
  std::vector<V> result;
  auto at = [&](int i) { return points[size_t(closed ? (i + count) % count : std::clamp(i, 0, count - 1))]; };
  for (int i = 0; i < (closed ? count : count - 1); ++i) {
    V a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
    for (int step = 0; step < steps; ++step) {
      float t = float(step) / float(steps);
      result.push_back(
          (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f);
    }
  }
  // A closed result does not repeat its first point, while Tube needs that repetition to see a
  // ring.
  if (!closed && count) result.push_back(points.back());
  return result;
}

std::vector<Vec2> Shapes::Smooth(std::span<const Vec2> points, bool closed) const { return SmoothLine(points, closed); }
std::vector<Vec3> Shapes::Smooth(std::span<const Vec3> points, bool closed) const { return SmoothLine(points, closed); }

std::shared_ptr<Model> BuildModel(const std::function<void(Shapes&)>& add) {
  std::shared_ptr<Model> model, last;
  for (float detail : Model::kDetails) {
    auto made = std::make_shared<Model>();
    Shapes shapes(*made);
    shapes.detail = detail;
    // `add` runs once per detail with fresh Shapes, so it must set place and colour anew each
    // time.
    add(shapes);
    MeasureModel(*made);
    if (last) last->simpler = made;
    if (!model) model = made;
    last = made;
  }
  return model;
}

void MeasureModel(Model& model) {
  if (model.corners.empty()) return;
  // Starting from a corner rather than from zero keeps the origin out of the bounds of a body that
  // lies away from it.
  model.min = model.max = model.corners[0].position;
  for (const Model::Corner& corner : model.corners) {
    Vec3 p = corner.position;
    model.min = {std::min(model.min.x, p.x), std::min(model.min.y, p.y), std::min(model.min.z, p.z)};
    model.max = {std::max(model.max.x, p.x), std::max(model.max.y, p.y), std::max(model.max.z, p.z)};
  }
}

}  // namespace engine
