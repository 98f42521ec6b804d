// Random numbers. The order in which the rules draw is part of the rules, so they all draw from Random::Get();
// particles, shakes and sounds draw from a Generator of their own.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/service.h"

namespace engine {

class Generator {
 public:
  explicit Generator(uint64_t seed) : state_(seed) {}
  static Generator FromClock();

  uint64_t Bits();
  int Int(int min, int max);               // [min, max); min when there is nothing between
  int64_t Long(int64_t min, int64_t max);  // the same
  float Float(float min, float max);       // [min, max]

 private:
  uint64_t state_;
};

class Random : public Service<Random> {
 public:
  Random() : generator_(Generator::FromClock()) {}
  void Seed(uint64_t seed) { generator_ = Generator(seed); }

  int Int(int min, int max) { return int(Long(min, max)); }
  int64_t Long(int64_t min, int64_t max);
  float Float(float min, float max);

  // A scripted source for tests: each answers one draw between its bounds.
  std::function<int64_t(int64_t min, int64_t max)> scriptedLong;
  std::function<float(float min, float max)> scriptedFloat;

 private:
  Generator generator_;
};

// 32 lower-case hex digits, different each time.
std::string RandomId();

}  // namespace engine
