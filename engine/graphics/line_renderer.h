// A band through a few points: beams, arcs, links between two bodies. A picture on it is repeated and moved by its
// material's texture scale and offset.
#pragma once

#include "engine/graphics/renderer.h"

namespace engine {

class LineRenderer : public Renderer {
 public:
  std::vector<Vec3> points;
  bool inWorld = true;  // else the points move with the object
  float width = 1;      // multiplies both
  float startWidth = 0.2f, endWidth = 0.2f;
  Colour startColour{1, 1, 1, 1}, endColour{1, 1, 1, 1};
  float glow = 0;  // 1 only adds light
  float core = 0;  // share of the width that is white

  void SetPoint(size_t index, Vec3 at);  // makes room for it
  void Draw(DrawList& list, DrawScope& scope) override;

  void Fields(engine::Fields& f) {
    Renderer::Fields(f), f(FIELDS(points, inWorld, width, startWidth, endWidth, startColour, endColour, glow, core));
  }
};

}  // namespace engine
