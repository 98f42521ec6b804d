// The four boxes that the shop sells: a small and a large one with gear, a small and a large one with cards. Windows
// and the test player ask the same functions; an opening is paid, given and on disk in one step.
//
//   BoxOffer offer = NextBox(BoxChoose_DiamondNormal, false);           what it takes now
//   if (auto got = OpenBox(BoxChoose_DiamondNormal, false, offer)) …    none: it was not paid, and nothing was taken
#pragma once

#include <optional>
#include <utility>

#include "save/purse.h"
#include "save/timed_boxes.h"

namespace LocalSave {

enum class BoxPay { Free, Tickets, Diamonds };  // free ones are seen a video for

// What the next opening takes: of one, or of as many as are opened at once.
struct BoxOffer {
  BoxPay pay = BoxPay::Diamonds;
  int free = 0, tickets = 0;  // that the player has
  int price = 0;              // in diamonds; 0: it is not sold
  bool operator==(const BoxOffer&) const = default;
};

TableTool::CurrencyType BoxTicket(TimeBoxType type);
// In diamonds, after so many in a row; the last price of the chapter holds on.
const std::vector<int>& BoxPrices(TimeBoxType type, bool many);
int BoxPrice(const std::vector<int>& prices, int paid);
std::pair<int, int> BoxQualities(TimeBoxType type);  // lowest and highest that it may hold in this chapter

// Gives what has come since. Seconds until the next free one; none: one waits, or they have not begun to come.
std::optional<int64_t> RefillBox(TimeBoxType type);
int BoxWait(TimeBoxType type);    // seconds for one
int FreeBoxes(TimeBoxType type);  // with tickets, and with the one that has come since anybody looked

// `videos`: whether the player can see one; else a free opening is kept, and the box has its price.
BoxOffer NextBox(TimeBoxType type, bool many, int paid = 0, bool videos = true);
bool CanOpenBox(const BoxOffer& offer);
struct OpenedBox {
  Drops list;   // what was in it; of many, each by itself
  BoxPay paid;  // with what in the end
};
// A free opening that was promised for a video holds, even when it has gone meanwhile.
std::optional<OpenedBox> OpenBox(TimeBoxType type, bool many, const BoxOffer& offer);

}  // namespace LocalSave
