// What a moving thing leaves behind: a band along the way of its object in the last moments, thinning out toward its
// end. It begins anew each time it is shown.
#pragma once

#include "engine/graphics/renderer.h"

namespace engine {

class TrailRenderer : public Renderer {
 public:
  float time = 0.3f;  // seconds of game time that it reaches back
  float startWidth = 0.2f, endWidth = 0;
  Colour startColour{1, 1, 1, 1}, endColour{1, 1, 1, 0};
  float glow = 0;  // 1 only adds light
  float core = 0;  // share of the width that is white

  void Clear() { way_.clear(); }

  void Activated() override { Clear(); }
  void AfterFrameStep() override;
  void Draw(DrawList& list, DrawScope& scope) override;

  void Fields(engine::Fields& f) {
    Renderer::Fields(f), f(FIELDS(time, startWidth, endWidth, startColour, endColour, glow, core));
  }

 private:
  struct Place {
    Vec3 at;
    float when;
  };
  std::vector<Place> way_;  // oldest first
};

}  // namespace engine
