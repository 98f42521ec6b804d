/*
 * Draws one picture as a quad, or as a row of quads when tiled, either in the plane of its object
 * or turned to the camera or the floor.
 */
#include "engine/graphics/sprite_renderer.h"

namespace engine {
namespace {
constexpr float kUnitsPerMetre = 100;  // design units of a picture in one world unit
constexpr int kMostTiles = 200;
}  // namespace

Vec2 SpriteRenderer::DrawnSize() const {
  // One side that is set is enough to override the sprite, so a size of 2 by 0 draws nothing.
  if (size.x != 0 || size.y != 0) return size;
  return sprite ? sprite->size / kUnitsPerMetre : Vec2{1, 1};
}

float SpriteRenderer::Radius() const {
  Vec3 scale = GetObject().Scale();
  // The whole diagonal, not half of it, since the pivot may lie in a corner.
  return DrawnSize().Length() * std::max(scale.x, scale.y);
}

void SpriteRenderer::Draw(DrawList& list, DrawScope& scope) {
  Vec2 drawn = DrawnSize();
  if (drawn.x <= 0 || drawn.y <= 0) return;
  Rect uv = sprite ? sprite->uv : Rect{0, 0, 1, 1};
  float tile = drawn.x;
  if (tiled && sprite && sprite->size.y > 0) tile = drawn.y * sprite->size.x / sprite->size.y;
  // A width of 2.5 with tiles of 1 gives 3 quads, the last showing half the picture. The small
  // deduction keeps rounding from adding an empty sliver. Untiled, the tile is the full width and
  // the count is 1.
  int count = std::clamp(int(std::ceil(drawn.x / tile - 0.001f)), 1, kMostTiles);
  Mat4 world = scope.lean * GetObject().World();
  if (facing == Facing::Camera || facing == Facing::Floor) {
    Vec3 scale = GetObject().Scale();
    Vec3 right = facing == Facing::Floor ? Vec3{1, 0, 0} : Cross({0, 1, 0}, scope.look).Normalized();
    Vec3 up = facing == Facing::Floor ? Vec3{0, 0, 1} : Cross(scope.look, right);
    // Its own turn about the axis that leads to the eye is kept.
    float turn = GetObject().LocalEuler().z * kDegToRad, c = std::cos(turn), s = std::sin(turn);
    // Only the axes are replaced; the position stays the leaned one.
    world.right = (right * c + up * s) * scale.x;
    world.up = (up * c - right * s) * scale.y;
  }
  uint32_t packed = PackColour(colour.WithAlpha(colour.a * scope.alpha));
  SortKey key = Key(scope);
  for (int i = 0; i < count; ++i) {
    float from = tile * float(i), to = std::min(from + tile, drawn.x), share = (to - from) / tile;
    Vertex corners[4];
    for (int corner = 0; corner < 4; ++corner) {
      bool right = corner == 1 || corner == 2, top = corner >= 2;
      corners[corner].position =
          world.Point({(right ? to : from) - pivot.x * drawn.x, ((top ? 1.f : 0.f) - pivot.y) * drawn.y, 0});
      corners[corner].uv = {uv.x + (right ? uv.width * share : 0), uv.y + (top ? uv.height : 0)};
      corners[corner].colour = packed;
    }
    list.Quads(key, corners, sprite ? sprite->texture : nullptr, SharedMaterial(), scope.clip);
  }
}

}  // namespace engine
