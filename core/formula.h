// Formulas that battle and screens share.
#pragma once

#include <array>
#include <cstdint>

namespace Vyx::Util::Formula {

// The share of damage that a defence value takes away on a map of this standard defence.
float GetDefence(int64_t defence, int64_t standardDefence);

// What the shop asks for gold: its three packs and their diamonds, and the exchange rate for who has no packs yet.
struct GoldPrices {
  std::array<int64_t, 3> golds{}, diamonds{};
  int64_t goldPerDiamond = 1;
};
// Diamonds for so much gold.
int64_t GetNeedDiamond(int64_t gold, const GoldPrices& prices);

}  // namespace Vyx::Util::Formula
