/*
 * Remembers where its object has been and draws a ribbon through those places. AfterFrameStep
 * records and forgets places, while Draw builds the band from the object's present position back
 * to the age `time`.
 */
#include "engine/graphics/trail_renderer.h"

#include "engine/clock.h"
#include "engine/graphics/ribbon.h"

namespace engine {
namespace {
constexpr float kStep = 0.08f;  // world units between two remembered places
}

void TrailRenderer::AfterFrameStep() {
  float now = Clock::Get().Time();
  Vec3 at = GetObject().Position();
  // One place older than the trail stays: its end lies between that and the next.
  size_t old = 0;
  while (old + 1 < way_.size() && way_[old + 1].when <= now - time) ++old;
  way_.erase(way_.begin(), way_.begin() + long(old));
  // Places closer than a step are skipped; Draw starts at the object itself, so the gap does not
  // show.
  if (way_.empty() || (at - way_.back().at).SquareLength() >= kStep * kStep) way_.push_back({at, now});
}

void TrailRenderer::Draw(DrawList& list, DrawScope& scope) {
  if (way_.empty() || time <= 0) return;
  static std::vector<RibbonPoint> band;
  band.clear();
  float now = Clock::Get().Time();
  auto add = [&](Vec3 at, float age) {
    float along = Clamp01(age / time);
    Colour colour = Lerp(startColour, endColour, along);
    band.push_back(
        {at, Lerp(startWidth, endWidth, along), PackColour(colour.WithAlpha(colour.a * scope.alpha)), along});
  };
  add(GetObject().Position(), 0);
  for (size_t i = way_.size(); i-- > 0;) {
    float age = now - way_[i].when;
    if (age <= time) {
      add(way_[i].at, age);
      continue;
    }
    Vec3 newer = band.back().at;
    float newerAge = i + 1 < way_.size() ? now - way_[i + 1].when : 0;
    // Cuts the band exactly at `time`: with 0.3, and places aged 0.25 and 0.35, it ends halfway
    // between them. The older age is above `time` and the newer is not, so the divisor is never
    // zero.
    add(Lerp(newer, way_[i].at, (time - newerAge) / (age - newerAge)), time);
    break;
  }
  if ((band.front().at - band.back().at).SquareLength() < 1e-6f) return;  // it stands still
  const std::shared_ptr<Material>& material = SharedMaterial();
  bool plain = !material || !material->texture;
  AddRibbon(list, Key(scope), band, {glow, core, plain, nullptr, material}, scope);
}

}  // namespace engine
