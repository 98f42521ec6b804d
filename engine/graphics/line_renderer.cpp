/*
 * Makes one band of the points at each draw, in world space, with colour and width blended from
 * start to end, and hands it to AddRibbon.
 */
#include "engine/graphics/line_renderer.h"

#include "engine/graphics/ribbon.h"

namespace engine {

void LineRenderer::SetPoint(size_t index, Vec3 at) {
  // New places before the index get the same position, so no stretch runs to the origin.
  if (points.size() <= index) points.resize(index + 1, at);
  points[index] = at;
}

void LineRenderer::Draw(DrawList& list, DrawScope& scope) {
  static std::vector<RibbonPoint> band;
  band.clear();
  for (size_t i = 0; i < points.size(); ++i) {
    // By index, not length: three points get 0, 0.5 and 1.
    float along = points.size() > 1 ? float(i) / float(points.size() - 1) : 0;
    Colour colour = Lerp(startColour, endColour, along);
    band.push_back({inWorld ? points[i] : GetObject().ToWorld(points[i]), Lerp(startWidth, endWidth, along) * width,
                    PackColour(colour.WithAlpha(colour.a * scope.alpha)), along});
  }
  const std::shared_ptr<Material>& material = SharedMaterial();
  bool plain = !material || !material->texture;
  AddRibbon(list, Key(scope), band, {glow, core, plain, nullptr, material}, scope);
}

}  // namespace engine
