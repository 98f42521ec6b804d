/*
 * Works out attribute values in which 10000 stands for 100 percent; a change is taken back by
 * passing its negative.
 */
#include "battle/attribute_values.h"

#include <algorithm>

#include "core/chance.h"
#include "core/lists.h"

using engine::Plus;
using engine::Times;
using engine::ToLong;

namespace {

// `value` with a percent on top, as a share of `one`.
float Raised(int64_t value, int64_t percent, float one) { return float(Times(value, Plus(10000, percent))) / one; }

}  // namespace

int64_t ValueBase::Value() const { return ToLong(Raised(count_, percent_, 10000)); }

float ValueFloatBase::Value() const {
  return IsPercent() ? float(percent_) / 10000 : Raised(count_, percent_, 100000000);
}
int64_t ValueFloatBase::ValueLong() const {
  return IsPercent() ? percent_ : Times(count_, Plus(10000, percent_)) / 10000;
}

float ValueReduce::Value() const {
  if (chances_.empty()) return 0;
  // Chances combine by what each one lets through: 2000 and 5000 leave 0.8 * 0.5 = 0.4, so the
  // result is 0.6.
  float spared = 1;
  for (int64_t chance : chances_) spared *= float(chance) / -10000 + 1;
  return 1 - spared;
}
void ValueReduce::UpdateValue(int64_t chance) {
  if (chance > 0) {
    chances_.push_back(chance);
  } else {
    core::EraseFirst(chances_, Times(chance, -1));
  }
}

void ValueMult::UpdateValue(int64_t change) {
  // A loss divides by what the same gain multiplied with: 2500 takes 1000 to 1250, and -2500
  // divides that by 1.25 again.
  value_ = change > 0 ? ToLong(Raised(value_, change, 10000)) : ToLong(float(value_) / (float(10000 - change) / 10000));
}

// The sum is made in double, so the largest int as max_ does not overflow here.
int ValueRange::Value() const { return Enable() ? GameLogic::Random(min_, engine::ToInt(double(max_) + 1)) : 0; }
