// What is sold to a player who has run out: keys for diamonds, gold for diamonds. Each is paid and given in one step,
// for the windows and for the test player alike.
#pragma once

#include <optional>

#include "save/harvest.h"
#include "save/purse.h"

namespace LocalSave {

// As many keys as come back by themselves.
Drops KeysForDiamonds();
Drops PriceOfKeys();
std::optional<Got> BuyKeys();  // none: too few diamonds, and nothing was paid

// Exactly so much gold.
Drops PriceOfGold(int64_t gold);
bool BuyGold(int64_t gold);

// The shop's three packs: so many hours of the harvest, whatever it brings by now.
struct GoldPack {
  int hours = 0;
  int64_t gold = 0;
  int price = 0;
};
constexpr int kGoldPacks = 3;
GoldPack PackOfGold(int pack);
std::optional<Got> BuyGoldPack(int pack);  // none: too few diamonds, and nothing was paid

// A pack of gold that the game server is asked about first. An exchange that nobody has answered stays the same one,
// number and all, so that the server never counts it twice.
GoldExchange NextExchange();                  // what is on offer
GoldExchange AskForExchange();                // the same, with the number that it goes to the server under
std::optional<Got> EndExchange(bool agreed);  // somebody has answered: it is paid and given, or forgotten

}  // namespace LocalSave
