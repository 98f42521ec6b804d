#include "core/formula.h"

#include "core/math_vyx.h"

namespace Vyx::Util::Formula {

float GetDefence(int64_t defence) {
  int64_t standard = core::Ask<core::Prices>().GetStandardDefence();
  return float(defence) / (float(defence + standard) + 100);
}

// The price lies on the line through nothing and the three packs of gold, the last stretch going on.
int64_t GetNeedDiamond(int64_t gold) {
  auto& prices = core::Ask<core::Prices>();
  int64_t golds[] = {0, prices.buy_golds(0), prices.buy_golds(1), prices.buy_golds(2)};
  if (golds[1] <= 0) {  // no harvest yet, so the packs are empty: the plain exchange rate
    int64_t rate = std::max<int64_t>(prices.GetDiamond2Gold(), 1);
    return std::max<int64_t>(gold / rate + (gold % rate > 0), 1);
  }
  int pack = gold <= golds[1] ? 0 : gold <= golds[2] ? 1 : 2;
  int64_t cheaper = pack ? prices.get_buy_gold_diamond(pack - 1) : 0;
  int64_t dearer = prices.get_buy_gold_diamond(pack);
  float share = float(gold - golds[pack]) / float(golds[pack + 1] - golds[pack]);
  return cheaper + MathVyx::CeilToInt(share * float(dearer - cheaper));
}

}  // namespace Vyx::Util::Formula
