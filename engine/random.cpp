/*
 * Draws random numbers from a counter that is mixed into 64 bits. Generator does the arithmetic;
 * Random checks the bounds, then asks a scripted source if one is set, or else its own Generator.
 */
#include "engine/random.h"

#include <random>

namespace engine {

Generator Generator::FromClock() {
  std::random_device device;
  return Generator(uint64_t(device()) << 32 | device());
}

uint64_t Generator::Bits() {
  // A counter through a strong mixing step: every seed is a good one.
  uint64_t z = state_ += 0x9e3779b97f4a7c15;
  z = (z ^ z >> 30) * 0xbf58476d1ce4e5b9;
  z = (z ^ z >> 27) * 0x94d049bb133111eb;
  return z ^ z >> 31;
}

int64_t Generator::Long(int64_t min, int64_t max) {
  if (max <= min) return min;
  // Unsigned, so a span wider than int64_t does not overflow. The upper 64 bits of the product
  // scale the draw: Bits() of 1 << 63 with a span of 10 gives min + 5, and max is out of reach.
  uint64_t span = uint64_t(max) - uint64_t(min);
  return int64_t(uint64_t(min) + uint64_t((unsigned __int128)(Bits()) * span >> 64));
}

int Generator::Int(int min, int max) { return int(Long(min, max)); }

float Generator::Float(float min, float max) {
  if (max <= min) return min;
  float t = float(Bits() >> 40) / float((1 << 24) - 1);
  // Rounding can carry this past max, hence the check below.
  float value = min + (max - min) * t;
  return value > max ? max : value;
}

int64_t Random::Long(int64_t min, int64_t max) {
  if (max <= min) return min;
  return scriptedLong ? scriptedLong(min, max) : generator_.Long(min, max);
}

float Random::Float(float min, float max) {
  if (max <= min) return min;
  return scriptedFloat ? scriptedFloat(min, max) : generator_.Float(min, max);
}

std::string RandomId() {
  static const char* digits = "0123456789abcdef";
  thread_local std::random_device device;  // opening it takes thirty times as long as an id
  std::string id(32, '0');
  for (size_t word = 0; word < id.size(); word += 8) {
    // Lowest digit first: 0x1234abcd is written as dcba4321.
    uint32_t bits = device();
    for (size_t i = 0; i < 8; ++i, bits >>= 4) id[word + i] = digits[bits & 15];
  }
  return id;
}

}  // namespace engine
