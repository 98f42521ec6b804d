// Number helpers of the rules, on 32-bit floats and whole numbers. Angles are degrees.
#pragma once

#include <cmath>
#include <cstdint>
#include <string_view>
#include <type_traits>

#include "core/chance.h"
#include "engine/numbers.h"

namespace Vyx::Util::MathVyx {

inline int CeilToInt(float value) { return engine::ToInt(std::ceil(value)); }
inline int FloorToInt(float value) { return engine::ToInt(std::floor(value)); }
inline int RoundToInt(float value) { return engine::ToInt(std::nearbyint(value)); }  // halves go to the even neighbour
inline int CeilBig(float value) {                                                    // away from zero
  int magnitude = CeilToInt(std::fabs(value));
  return value > 0 ? magnitude : -magnitude;
}

// +1 above zero, else -1: zero too.
template <class T>
constexpr int GetSymbol(T value) {
  return value > 0 ? 1 : -1;
}
constexpr std::string_view GetSymbolString(int64_t value) { return value < 0 ? "-" : "+"; }

inline float Sin(float degrees) { return float(std::sin(double(degrees * 3.1415927f / 180))); }
inline float Cos(float degrees) { return float(std::cos(double(degrees * 3.1415927f / 180))); }
inline float Pow(float base, float exponent) { return float(std::pow(double(base), double(exponent))); }

constexpr float Abs(float value) { return value < 0 ? -value : value; }
constexpr int Abs(int value) { return value == INT32_MIN ? INT32_MAX : value < 0 ? -value : value; }
constexpr int64_t Abs(int64_t value) { return value < 0 ? int64_t(0 - uint64_t(value)) : value; }

// `min` wins when the bounds are crossed.
template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> min, std::type_identity_t<T> max) {
  return value < min ? min : value > max ? max : value;
}
constexpr float Clamp01(float value) { return Clamp(value, 0, 1); }

// Turns by at most `maxDelta` along the shorter way.
inline float MoveTowardsAngle(float current, float target, float maxDelta) {
  float way = std::fmod(target - current, 360.f);
  if (way < 0) way += 360;
  if (way > 180) way -= 360;
  if (Abs(way) < maxDelta) return target;
  return Abs(way) <= maxDelta ? current + way : current + (way < 0 ? -maxDelta : maxDelta);
}

inline int RandomSymbol() { return GameLogic::Random(0, 2) == 1 ? -1 : 1; }
inline bool RandomBool() { return GameLogic::Random(0, 2) == 0; }

}  // namespace Vyx::Util::MathVyx
