#include "core/rebound.h"

#include "core/heading.h"
#include "engine/physics.h"

namespace Vyx::Util::Utils {
namespace {

constexpr float kRoomStretch = 1.23f;  // rooms are stretched along z

std::optional<engine::Vec3> MeetingPoint(engine::Vec3 from, engine::Vec3 direction, float length,
                                         engine::Collider& wall) {
  for (auto& hit : engine::Physics::Get().Ray(from, direction, length, 1u << wall.GetObject().Layer())) {
    if (hit.collider == &wall) return hit.point;
  }
  return {};
}

// Whether the point lies on a face across z; `edge` says whether the edge between two faces counts as one.
bool MeetsAcrossZ(engine::Vec3 point, engine::Collider& wall, bool edge) {
  const engine::Object& object = wall.GetObject();
  engine::Vec3 size{1, 1, 1}, scale = object.LocalScale(), way = point - object.ToWorld(wall.Centre());
  if (auto* box = dynamic_cast<engine::BoxCollider*>(&wall)) size = box->Size();
  float ratio = (size.x * scale.x) / (size.z * kRoomStretch * scale.z);
  float half = MathVyx::Abs(way.z) * ratio, across = MathVyx::Abs(way.x);
  return way.z != 0 && (edge ? across <= half : across < half);
}

}  // namespace

float ExcuteReboundWall(float heading, engine::Vec3 position, engine::Object& wall) {
  engine::Vec3 direction = GetDirection(heading);
  auto* collider = wall.Get<engine::Collider>();
  auto point = collider ? MeetingPoint(position - direction, direction, 2, *collider) : std::nullopt;
  if (!point) return 0;
  return MeetsAcrossZ(*point, *collider, true) ? 180 - heading : -heading;
}

float ExcuteReboundWall(engine::Vec3 position, float heading, engine::Collider& wall, float offset) {
  engine::Vec3 direction = GetDirection(heading);
  auto point = MeetingPoint(position + direction * offset, direction, 100, wall);
  return point && MeetsAcrossZ(*point, wall, false) ? 180 - heading : -heading;
}

float ExcuteReboundWallRedLine(engine::Object& line, engine::Collider& wall) {
  return ExcuteReboundWall(line.Position(), line.Euler().y, wall, 0);
}

float ExcuteReboundWallSkill(float heading, engine::Vec3 position, engine::Collider& wall) {
  return ExcuteReboundWall(position, heading, wall, -3);
}

}  // namespace Vyx::Util::Utils
