/*
 * Turns a 48-bit state into random numbers of several types. Each draw goes through next(), which
 * steps seed_ once and returns its top bits. How many draws a method takes, and in which order,
 * shapes everything that follows from the same seed.
 */
#include "core/xrandom.h"

#include <stdexcept>

#include "engine/clock.h"

namespace {

constexpr uint64_t kMultiplier = 0x5DEECE66D;
constexpr uint64_t kMask = (uint64_t(1) << 48) - 1;

int64_t FreshSeed() {
  // Multiplied on each call, so the seed changes even while the clock stands still.
  static uint64_t spreader = 8682522807148012;
  spreader *= 181783497276652981;
  return int64_t(spreader ^ uint64_t(engine::Clock::Get().LocalTicks()) * 100);
}

}  // namespace

XRandom::XRandom() : XRandom(FreshSeed()) {}

void XRandom::setSeed(int64_t seed) {
  seed_ = (uint64_t(seed) ^ kMultiplier) & kMask;
  // Otherwise the first Gaussian after a new seed could still come from the old one.
  haveNextNextGaussian_ = false;
}

int XRandom::next(int bits) {
  seed_ = (seed_ * kMultiplier + 11) & kMask;
  return int(uint32_t(seed_ >> (48 - bits)));
}

int XRandom::nextInt(int bound) {
  if (bound <= 0) throw std::invalid_argument("bound must be positive");
  int64_t draw = next(31);
  if ((bound & (bound - 1)) == 0) return int(bound * draw >> 31);
  // The last, incomplete round of remainders would favour the small ones.
  while (draw - draw % bound + bound - 1 > INT32_MAX) draw = next(31);
  return int(draw % bound);
}

int XRandom::nextInt(int min, int max) {
  if (max <= min) return min;
  int64_t draw = next(32);
  // In 64 bits, since neither the negated lowest int nor the widest range fits in 32.
  return int(min + (draw < 0 ? -draw : draw) % (int64_t(max) - min));
}

int64_t XRandom::nextLong() {
  // Drawn in its own statement, because the operands of + have no fixed order.
  uint64_t high = uint64_t(next(32)) << 32;
  return int64_t(high + uint64_t(int64_t(next(32))));
}

float XRandom::nextFloat() { return float(next(24)) * 0x1p-24f; }

double XRandom::nextDouble() {
  int64_t high = int64_t(next(26)) << 27;
  return double(high + next(27)) * 0x1p-53;
}

void XRandom::nextBytes(std::span<uint8_t> bytes) {
  uint32_t draw = 0;
  for (size_t i = 0; i < bytes.size(); ++i, draw >>= 8) {
    if (i % 4 == 0) draw = uint32_t(next(32));
    bytes[i] = uint8_t(draw);
  }
}

double XRandom::nextGaussian() {
  if (haveNextNextGaussian_) {
    haveNextNextGaussian_ = false;
    return nextNextGaussian_;
  }
  double p, q, square;
  do {
    p = 2 * nextDouble() - 1;
    q = 2 * nextDouble() - 1;
    square = p * p + q * q;
  } while (square >= 1 || square == 0);
  double factor = std::sqrt(-2 * std::log(square) / square);
  nextNextGaussian_ = q * factor;
  haveNextNextGaussian_ = true;
  return p * factor;
}
