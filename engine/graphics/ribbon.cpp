#include "engine/graphics/ribbon.h"

namespace engine {
namespace {

constexpr int kEndCorners = 5;  // of a round end, between its two sides

struct Mesh {
  std::vector<Vertex> corners;
  std::vector<uint16_t> indices;
};

// The white middle lies a little nearer than the band, which would cover it now and then.
void Build(Mesh& mesh, std::span<const RibbonPoint> points, float share, bool white, const RibbonLook& look, Vec3 eye) {
  constexpr float kAbove = 0.01f;
  const Vec3 above = white ? eye * -kAbove : Vec3{};
  mesh.corners.clear();
  mesh.indices.clear();
  Vec3 side;  // of the first piece that has a length
  for (size_t i = 1; i < points.size() && side == Vec3{}; ++i) {
    side = Cross(eye, points[i].at - points[i - 1].at).Normalized();
  }
  auto corner = [&](const RibbonPoint& point, Vec3 offset, float across) {
    uint32_t colour = white ? point.colour | 0xffffff : point.colour;
    mesh.corners.push_back({point.at + offset + above, {point.along, across}, colour, white ? 0 : look.glow});
    return uint16_t(mesh.corners.size() - 1);
  };
  auto end = [&](const RibbonPoint& point, Vec3 out, uint16_t from, uint16_t to) {
    uint16_t last = from;
    float radius = point.width * share / 2;
    for (int i = 1; i <= kEndCorners; ++i) {
      float angle = kPi * float(i) / (kEndCorners + 1);
      Vec3 offset = (side * std::cos(angle) + out * std::sin(angle)) * radius;
      uint16_t next = corner(point, offset, 0.5f + std::cos(angle) / 2);
      for (uint16_t index : {to, last, next}) mesh.indices.push_back(index);
      last = next;
    }
  };
  for (size_t i = 0; i < points.size(); ++i) {
    Vec3 along = points[std::min(i + 1, points.size() - 1)].at - points[i > 0 ? i - 1 : 0].at;
    Vec3 turned = Cross(eye, along).Normalized();
    if (turned != Vec3{}) side = turned;  // a band that runs straight at the camera keeps its last side
    Vec3 offset = side * (points[i].width * share / 2);
    uint16_t left = corner(points[i], offset, 1), right = corner(points[i], -offset, 0);
    if (i > 0) {
      for (int index : {left - 2, left - 1, left + 1, left + 1, left + 0, left - 2}) {
        mesh.indices.push_back(uint16_t(index));
      }
    }
    if (!look.round || (i > 0 && i + 1 < points.size())) continue;
    Vec3 out = Cross(side, eye).Normalized();
    end(points[i], i == 0 ? -out : out, left, right);
    if (i == 0) {  // the next pair must follow its predecessor directly
      corner(points[i], offset, 1);
      corner(points[i], -offset, 0);
    }
  }
}

}  // namespace

void AddRibbon(DrawList& list, const SortKey& key, std::span<const RibbonPoint> points, const RibbonLook& look,
               const DrawScope& scope) {
  if (points.size() < 2) return;
  static Mesh mesh;  // its memory serves every ribbon
  Build(mesh, points, 1, false, look, scope.look);
  list.Triangles(key, mesh.corners, mesh.indices, look.texture, look.material, scope.clip);
  if (look.core <= 0) return;
  Build(mesh, points, look.core, true, look, scope.look);
  list.Triangles(key, mesh.corners, mesh.indices, nullptr, nullptr, scope.clip);
}

}  // namespace engine
