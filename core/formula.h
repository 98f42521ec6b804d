// Formulas that battle and screens share.
#pragma once

#include <cstdint>

namespace Vyx::Util::Formula {

// The share of damage that a defence value takes away on the current map.
float GetDefence(int64_t defence);

// Diamonds that the shop asks for so much gold.
int64_t GetNeedDiamond(int64_t gold);

}  // namespace Vyx::Util::Formula
