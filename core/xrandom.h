// Random numbers that depend on nothing but their seed: two players with the same seed see the same draws.
#pragma once

#include <cstdint>
#include <span>

class XRandom {
 public:
  XRandom();  // a different seed each time
  explicit XRandom(int64_t seed) { setSeed(seed); }
  void setSeed(int64_t seed);

  int next(int bits);  // 1 to 32 random bits
  int nextInt() { return next(32); }
  int nextInt(int bound);         // [0, bound); throws for a bound below 1
  int nextInt(int min, int max);  // [min, max); min, without a draw, when there is nothing between
  int64_t nextLong();
  bool nextBoolean() { return next(1) != 0; }
  float nextFloat();    // [0, 1)
  double nextDouble();  // [0, 1)
  void nextBytes(std::span<uint8_t> bytes);
  double nextGaussian();  // mean 0, deviation 1

 private:
  uint64_t seed_ = 0;  // 48 bits
  double nextNextGaussian_ = 0;
  bool haveNextNextGaussian_ = false;
};
