// A flat picture in the world.
#pragma once

#include "engine/graphics/renderer.h"

namespace engine {

class SpriteRenderer : public Renderer {
 public:
  std::shared_ptr<Sprite> sprite;  // none: a plain white one
  Colour colour{1, 1, 1, 1};
  Vec2 size;               // world units, apart from the object's scale; 0: the sprite's own, 100 design units a unit
  Vec2 pivot{0.5f, 0.5f};  // which point of it lies at the object
  Facing facing = Facing::Own;
  bool tiled = false;  // repeated along x instead of stretched

  Vec2 DrawnSize() const;
  void Draw(DrawList& list, DrawScope& scope) override;

  void Fields(engine::Fields& f) { Renderer::Fields(f), f(FIELDS(sprite, colour, size, pivot, facing, tiled)); }

 protected:
  float Radius() const override;
};

}  // namespace engine
