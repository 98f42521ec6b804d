// How bullets and aiming lines bounce off box walls: the heading after the bounce, in degrees.
#pragma once

#include "engine/math.h"

namespace engine {
class Collider;
class Object;
}  // namespace engine

namespace Vyx::Util::Utils {

// A bullet that stands at the wall. 0 when it does not meet it.
float ExcuteReboundWall(float heading, engine::Vec3 position, engine::Object& wall);
// One that may still be far from it; the look ahead begins `offset` further on.
float ExcuteReboundWall(engine::Vec3 position, float heading, engine::Collider& wall, float offset);
float ExcuteReboundWallRedLine(engine::Object& line, engine::Collider& wall);
float ExcuteReboundWallSkill(float heading, engine::Vec3 position, engine::Collider& wall);

}  // namespace Vyx::Util::Utils
