/*
 * Counts tries back from the time passed since the last look: Use, Add and Wait all go through
 * Left, which first credits what is due.
 */
#include "save/refill.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/clock.h"

namespace LocalSave {

Refill::Refill(int left) : left(left), seen_(engine::Clock::Exists() ? engine::Clock::Get().RealTime() : 0) {}

int Refill::Left(const Rule& rule) {
  const double now = engine::Clock::Get().RealTime();
  double passed = now - std::exchange(seen_, now);
  if (wait_ < 0) wait_ = rule.first;
  int count = std::clamp(left, 0, rule.most);
  // With 2 left of 5, 300 seconds to wait and 1800 for each after that, 2500 seconds bring two and
  // leave 1400 to wait.
  while (count < rule.most && passed >= wait_) {
    passed -= std::exchange(wait_, rule.seconds);
    ++count;
  }
  if (count < rule.most) wait_ -= passed;
  Set(count);
  return left;
}

bool Refill::Use(const Rule& rule) {
  if (Left(rule) == 0) return false;
  Set(left - 1);
  return true;
}

void Refill::Add(const Rule& rule, int count) { Set(std::min(Left(rule) + count, rule.most)); }

int Refill::Wait(const Rule& rule) { return Left(rule) < rule.most ? int(std::ceil(wait_)) : 0; }

void Refill::Set(int count) {
  if (std::exchange(left, count) != count) Refresh();
}

}  // namespace LocalSave
