// The chance of all rules.
#pragma once

#include <cstdint>

namespace GameLogic {
// The one source of chance for all rules.
int Random(int min, int max);  // [min, max); equal bounds give min, crossed ones a value in (max, min]
int64_t Random(int64_t min, int64_t max);
float Random(float min, float max);  // [min, max]
}  // namespace GameLogic
