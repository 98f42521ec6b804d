/*
 * Turns the progress of a tween into its eased progress with one closed formula a shape; apart
 * from rounding, all of them give 0 at 0 and 1 at 1.
 */
#include "engine/ease.h"

#include "engine/math.h"

namespace engine {

float Eased(Ease ease, float t) {
  constexpr float kOvershoot = 1.70158f;
  auto power = [](float base, int times) {
    float result = base;
    while (--times) result *= base;
    return result;
  };
  float left = 1 - t;
  switch (ease) {
    case Ease::OutQuad:
      return 1 - left * left;
    case Ease::Linear:
      return t;
    case Ease::InQuad:
      return t * t;
    case Ease::InOutQuad:
      // Both halves give 0.5 at t = 0.5, so the curve has no jump there.
      return t < 0.5f ? 2 * t * t : 1 - 2 * left * left;
    case Ease::OutCubic:
      return 1 - power(left, 3);
    case Ease::OutSine:
      return std::sin(t * kPi / 2);
    case Ease::InOutSine:
      return (1 - std::cos(t * kPi)) / 2;
    case Ease::OutQuint:
      return 1 - power(left, 5);
    case Ease::InBack:
      return t * t * ((kOvershoot + 1) * t - kOvershoot);
    case Ease::OutBack:
      // At t = 0.5 the bracket is about -0.351, so the result is about 1.088: past the end.
      return 1 - left * left * ((kOvershoot + 1) * left - kOvershoot);
  }
  return t;
}

}  // namespace engine
