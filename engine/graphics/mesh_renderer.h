// A model in the world, or a whole body: the mesh renderers below one take over its material and its place in the
// order, as long as they have none of their own. So a hit flash, an element's tint or an outline is set once, on the
// body, and all its parts show it. So is a palette: the texture of a body's material gives its models other colours.
#pragma once

#include <limits>

#include "engine/graphics/renderer.h"

namespace engine {

class MeshRenderer : public Renderer {
 public:
  std::shared_ptr<Model> model;  // none: only the parts below are seen
  Colour colour{1, 1, 1, 1};     // multiplied with the model's
  float outline = 1;             // share of the body's outline; 0: none
  // Degrees by which everything here and below leans away from the camera when drawn, whichever way it has turned: one
  // who looks down steeply still sees a figure's face. About 30 for figures, 0 for walls and things that lie.
  float lean = 0;
  bool castsShadow = false;  // an oval on the floor, below everything else of the sorting layer
  float shadow = 0;          // its radius; 0: measured once, from the models
  int shadowOrder = std::numeric_limits<int>::min();  // where the floor itself lies on the same layer

  void Draw(DrawList& list, DrawScope& scope) override;

  void Fields(engine::Fields& f) {
    Renderer::Fields(f), f(FIELDS(model, colour, outline, lean, castsShadow, shadow, shadowOrder));
  }

 protected:
  float Radius() const override;
  const char* UsualShader() const override { return "Custom/Outline"; }

 private:
  void DrawShadow(DrawList& list, const DrawScope& scope);
  const std::shared_ptr<Model>& Painted(const std::shared_ptr<Texture>& palette);
  InstanceLook look_;  // of the body, for the parts below
  float measured_ = -1;
  std::shared_ptr<Texture> palette_;  // of the body, for the parts below
  std::shared_ptr<Model> painted_, paintedFrom_;
  std::shared_ptr<Texture> paintedBy_;
};

// How bodies with this material look.
InstanceLook LookOf(const Material* material);

}  // namespace engine
