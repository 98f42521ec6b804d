// Headings on the ground: degrees, 0 along +z, growing clockwise toward +x. A heading a looks along (sin a, 0, cos a).
#pragma once

#include "core/math_vyx.h"
#include "engine/math.h"

namespace Vyx::Util::Utils {

float getAngle(float x, float z);  // in [0, 360), cut to two decimals
inline float getAngle(engine::Vec2 direction) { return getAngle(direction.x, direction.y); }
inline float getAngle(engine::Vec3 direction) { return getAngle(direction.x, direction.z); }
inline engine::Vec3 GetDirection(float angle) { return {MathVyx::Sin(angle), 0, MathVyx::Cos(angle)}; }

// Where bullet `index` of `count` flies when they share `allangle` evenly, seen from the middle.
float GetBulletAngle(int index, int count, float allangle);

// A place in the battle in interface units; z is 0.
engine::Vec3 World2Screen(engine::Vec3 position);

// Cut, not rounded, to one, two or three decimals.
float GetFloat1(float value);
float GetFloat2(float value);
float GetFloat3(float value);
inline int Ceil(float value) { return MathVyx::CeilToInt(value); }
inline int Floor(float value) { return MathVyx::FloorToInt(value); }

}  // namespace Vyx::Util::Utils
