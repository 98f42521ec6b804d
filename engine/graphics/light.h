// The light that bodies are drawn in. The oldest one that is on holds for the whole picture; without any, bodies show
// their dark side only.
#pragma once

#include "engine/graphics/graphics.h"
#include "engine/object.h"

namespace engine {

class Light : public Component {
 public:
  Vec3 from{-0.47f, 0.74f, -0.48f};      // in the picture: right, up, away from the eye
  Colour shade{0.84f, 0.75f, 0.84f, 1};  // what the dark side is multiplied with

  void Created() override {
    if (Graphics::Exists()) Graphics::Get().Add(*this);
  }
  void Fields(engine::Fields& f) { f(FIELDS(from, shade)); }
};

}  // namespace engine
