/*
 * Turns ground directions into headings, spreads bullets over an arc and projects battle positions
 * into interface units.
 */
#include "core/heading.h"

#include "core/report.h"
#include "core/screen_doors.h"

namespace Vyx::Util::Utils {
namespace {

// Goes through an int, so value * steps must fit one: 1.239 with 100 steps gives 123, then 1.23.
float Cut(float value, float steps) { return float(engine::ToInt(value * steps)) / steps; }

}  // namespace

float GetFloat1(float value) { return Cut(value, 10); }
float GetFloat2(float value) { return Cut(value, 100); }
float GetFloat3(float value) { return Cut(value, 1000); }

// atan2 counts from +x toward +z; the negative factor and the 90 turn that around. (-1, 0) gives
// -90, then 270.
float getAngle(float x, float z) {
  float angle = float(std::atan2(double(z), double(x))) * -57.29578f + 90;
  return GetFloat2(std::fmod(angle + 360, 360.f));
}

float GetBulletAngle(int index, int count, float allangle) {
  if (allangle >= 360) {
    core::Reported("Utils.GetBulletAngle", "allangle：{0} >= 360f!!!", allangle);
  }
  // Three bullets over 60 degrees get -30, 0 and 30. A lone bullet must skip the division by count
  // - 1.
  return count < 2 ? 0 : allangle / float(count - 1) * float(index) - allangle * 0.5f;
}

engine::Vec3 World2Screen(engine::Vec3 position) {
  auto& view = core::Ask<core::View>();
  engine::Vec3 point = view.WorldToViewport(position);
  return {point.x * float(view.Width()), point.y * float(view.Height()), 0};
}

}  // namespace Vyx::Util::Utils
