/*
 * Sells keys and gold against diamonds. A direct purchase works out its price, lets Pay take the
 * diamonds and hands the goods over once Pay has succeeded. The exchange that the server is asked
 * about lives in mShop().exchange between two calls: AskForExchange puts it there under a number,
 * and EndExchange takes it out and settles it.
 */
#include "save/exchange.h"

#include <algorithm>
#include <utility>

#include "save/extra.h"
#include "save/local_save.h"
#include "tables/config.h"
#include "tables/registry.h"
#include "tables/shop.h"

namespace LocalSave {
namespace {

// Also keeps the cast to int in range: 0 becomes 1, and 5,000,000,000 becomes 2,147,483,647.
int Price(int64_t diamonds) { return int(std::clamp<int64_t>(diamonds, 1, INT32_MAX)); }  // nothing is ever free

}  // namespace

// --- keys ---

Drops KeysForDiamonds() { return {Keys(GameConfig::GetMaxKeyCount())}; }
Drops PriceOfKeys() { return {Diamonds(Price(GameConfig::GetKeyBuyDiamond()))}; }

std::optional<Got> BuyKeys() {
  if (!Pay(PriceOfKeys())) return {};
  SaveExtra().GetTransID();  // every purchase of keys has a number
  return Give(KeysForDiamonds());
}

// --- gold ---

Drops PriceOfGold(int64_t gold) { return {Diamonds(Price(GetNeedDiamond(gold)))}; }

// It only changes its form: no task counts it as gained.
bool BuyGold(int64_t gold) {
  // The test for gold comes first: Price would turn a request for 0 gold into a charge of 1
  // diamond.
  if (gold <= 0 || !Pay(PriceOfGold(gold))) return false;
  int64_t sum = GetGold();
  AddTo(sum, gold);
  UserInfo_SetGold(sum);
  return true;
}

GoldPack PackOfGold(int pack) {
  const auto& prices = Tables().Shop_Shop();
  return {ShopLocal::gold_time(pack), ShopLocal::buy_golds(pack), prices.get_buy_gold_diamond(pack)};
}

std::optional<Got> BuyGoldPack(int pack) {
  constexpr int kPaid[kGoldPacks] = {30, 80, 200};
  const GoldPack bought = PackOfGold(pack);
  if (bought.gold <= 0 || GetDiamond() < bought.price || !Pay({Diamonds(kPaid[pack])})) return {};
  SaveExtra().GetTransID();  // every purchase has a number
  return Give({Coins(int(std::min<int64_t>(bought.gold, INT32_MAX)))});
}

GoldExchange NextExchange() {
  GoldExchange next = mShop().exchange;
  // An id of 0 means that nothing is pending, so the amount is worked out from today's table. A
  // pending exchange keeps the amount it was asked with.
  if (!next.id) {
    next.gold = int64_t(Tables().Shop_Gold().GetDiamond2Gold()) * GoldExchange::kDiamonds;
  }
  return next;
}

GoldExchange AskForExchange() {
  GoldExchange& asked = mShop().exchange;
  if (!asked.id) {
    asked = NextExchange();
    asked.id = SaveExtra().GetTransID();
    Player::Get().thread.Soon();
  }
  return asked;
}

std::optional<Got> EndExchange(bool agreed) {
  // Taken out before anything is paid, so a second answer finds id 0 and gives nothing. It is gone
  // as well when the answer was no or Pay fails.
  GoldExchange asked = std::exchange(mShop().exchange, {});
  mShop().Refresh();
  Player::Get().thread.Soon();
  if (!agreed || !asked.id || !Pay({Diamonds(GoldExchange::kDiamonds)})) return {};
  return Give({Coins(int(std::min<int64_t>(asked.gold, INT32_MAX)))});
}

}  // namespace LocalSave
