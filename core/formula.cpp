#include "core/formula.h"

#include "core/math_vyx.h"

namespace Vyx::Util::Formula {

float GetDefence(int64_t defence, int64_t standardDefence) {
  return float(defence) / (float(defence + standardDefence) + 100);
}

// The price lies on the line through nothing and the three packs of gold, the last stretch going on.
int64_t GetNeedDiamond(int64_t gold, const GoldPrices& prices) {
  auto& golds = prices.golds;
  if (golds[0] <= 0) {  // no harvest yet, so the packs are empty
    int64_t rate = std::max<int64_t>(prices.goldPerDiamond, 1);
    return std::max<int64_t>(gold / rate + (gold % rate > 0), 1);
  }
  size_t pack = gold <= golds[0] ? 0 : gold <= golds[1] ? 1 : 2;
  int64_t fromGold = pack ? golds[pack - 1] : 0, fromDiamonds = pack ? prices.diamonds[pack - 1] : 0;
  float share = float(gold - fromGold) / float(golds[pack] - fromGold);
  return fromDiamonds + MathVyx::CeilToInt(share * float(prices.diamonds[pack] - fromDiamonds));
}

}  // namespace Vyx::Util::Formula
