/*
 * Prices, offers and opens the four shop boxes, and works out the free ones that have come with
 * time. A fixed table holds what differs between the boxes; prices come from the row of the
 * player's highest open chapter. NextBox proposes a way to pay, CanOpenBox checks it, and OpenBox
 * draws, takes payment and gives. The counts and timers themselves are kept by the timed box
 * functions, and RefillBox has to be called for elapsed time to turn into stored boxes.
 */
#include "save/shop_boxes.h"

#include <algorithm>

#include "core/game_time.h"
#include "core/report.h"
#include "save/local_save.h"
#include "tables/registry.h"

namespace LocalSave {
namespace {

using TableTool::Drop_DropModel;

constexpr const char* kTag = "ShopBoxes";

struct Box {
  TimeBoxType type;
  TableTool::CurrencyType ticket;
  int seconds;  // until it is free again
  int atOnce;
  bool large;  // its prices; card boxes cost what chests do
  Drops (Drop_DropModel::*draw)(int);
};
constexpr Box kBoxes[] = {
    {BoxChoose_DiamondNormal, TableTool::DiamondBoxNormal, 300, 10, false, &Drop_DropModel::GetDiamondBoxNormal},
    {BoxChoose_DiamondLarge, TableTool::DiamondBoxLarge, 1800, 10, true, &Drop_DropModel::GetDiamondBoxLarge},
    {BoxChoose_FicheNormal, TableTool::FicheBoxNormal, 300, 9, false, &Drop_DropModel::GetFicheBoxNormal},
    {BoxChoose_FicheLarge, TableTool::FicheBoxLarge, 300, 9, true, &Drop_DropModel::GetFicheBoxLarge},
};
const Box& Of(TimeBoxType type) {
  auto found = std::ranges::find(kBoxes, type, &Box::type);
  // An unknown type is treated as the small gear box.
  return found == std::end(kBoxes) ? kBoxes[0] : *found;
}

// Of many at once, tickets pay when the player has more than this; the button that has them counts to ten for all.
constexpr int kTicketsShown = 9;

// Large and normal boxes have rows of different types, so `use` must accept both, as well as a
// null pointer when the chapter has no row. decltype(auto) lets BoxPrices hand on a reference to
// the row's own list; plain auto would return a copy.
template <class F>
decltype(auto) WithRow(const Box& box, F&& use) {
  auto& tables = Tables();
  int chapter = Stage_GetStage();
  auto* large = box.large ? tables.Box_SilverBox().GetBeanById(chapter) : nullptr;
  auto* normal = box.large ? nullptr : tables.Box_SilverNormalBox().GetBeanById(chapter);
  return large ? use(large) : use(normal);
}

}  // namespace

TableTool::CurrencyType BoxTicket(TimeBoxType type) { return Of(type).ticket; }
int BoxWait(TimeBoxType type) { return Of(type).seconds; }

// --- what it takes ---

const std::vector<int>& BoxPrices(TimeBoxType type, bool many) {
  // Static, because a reference to it leaves the function.
  static const std::vector<int> kNone;
  return WithRow(Of(type), [&](auto* row) -> const std::vector<int>& {
    if (!row) return kNone;
    return many ? row->Price2 : row->Price1;
  });
}

int BoxPrice(const std::vector<int>& prices, int paid) {
  if (prices.empty()) return 0;
  // With prices 100, 150, 200, paid 0 gives 100, paid 1 gives 150, and paid 2 or more stays at
  // 200; a negative count is taken as 0.
  return prices[std::min(size_t(std::max(paid, 0)), prices.size() - 1)];
}

std::optional<int64_t> RefillBox(TimeBoxType type) {
  if (IsTimeBoxMax(type)) return {};
  if (GetTimeBoxTime(type) == TimeBoxOne::kNotStarted) {
    // After a new installation the server knows that they come, and the phone does not know since when.
    if (!mGuideData().is_system_open(GAME_SYSTEM_DIAMONDBOX)) return {};
    SetTimeBoxTime(type, 0);
  }
  const int64_t began = GetTimeBoxTime(type), each = BoxWait(type), now = Vyx::Util::Utils::GetTimeStamp(),
                periods = (now - began) / each;
  // With 300 s per box, begun at 1000: at 1200 there are 100 s to go. At 1700 two periods are
  // over, the start moves to 1600 and the 100 s already waited still count.
  if (periods < 1) return began + each - now;
  SetTimeBoxTime(type, began + periods * each);
  Modify_TimeBoxCount(type, int(std::min<int64_t>(periods, INT32_MAX)), false);
  return {};
}

int FreeBoxes(TimeBoxType type) {
  const int64_t began = GetTimeBoxTime(type);
  // Counts one box at most, however long ago the wait ended, and does not store it; RefillBox does
  // that.
  const bool come = !IsTimeBoxMax(type) && began != TimeBoxOne::kNotStarted &&
                    Vyx::Util::Utils::GetTimeStamp() - began >= BoxWait(type);
  return GetDiamondBoxFreeCount(type) + come;
}

BoxOffer NextBox(TimeBoxType type, bool many, int paid, bool videos) {
  BoxOffer offer{BoxPay::Diamonds, GetTimeBoxCount(type), GetDiamondExtraCount(type), 0};
  offer.price = BoxPrice(BoxPrices(type, many), paid);
  // A free opening goes before tickets, tickets before diamonds. Ten at once with 9 tickets is
  // offered for diamonds, with 10 for tickets; a single box needs one. The price is filled in
  // either way.
  if (!many && videos && offer.free > 0) {
    offer.pay = BoxPay::Free;
  } else if (offer.tickets > (many ? kTicketsShown : 0)) {
    offer.pay = BoxPay::Tickets;
  }
  return offer;
}

bool CanOpenBox(const BoxOffer& offer) {
  return offer.pay != BoxPay::Diamonds || (offer.price > 0 && GetDiamond() >= offer.price);
}

// --- opening ---

std::optional<OpenedBox> OpenBox(TimeBoxType type, bool many, const BoxOffer& offer) {
  if (!CanOpenBox(offer)) return {};
  const Box& box = Of(type);
  const int count = many ? box.atOnce : 1;
  Drops list = (Tables().Drop_Drop().*box.draw)(count);
  // Drawing comes before paying, so an empty draw costs nothing.
  if (list.empty()) {
    core::Reported(kTag, "nothing is in the box {0}: it stays shut.", int(type));
    return {};
  }
  // Nine tickets open nine boxes, although their button still shows the price.
  const bool free = offer.pay == BoxPay::Free, tickets = !free && GetDiamondExtraCount(type) >= count;
  if (free) {
    // Modify_TimeBoxCount does not stop at zero when it subtracts, hence the check.
    if (GetTimeBoxCount(type) > 0) Modify_TimeBoxCount(type, -1, false);
  } else if (!Pay({tickets ? Currency(box.ticket, count) : Diamonds(offer.price)})) {
    return {};
  }
  Give(list);
  DailyTasks::UpdateTaskProgress(DailyTasks::ChestsOpened, count);
  return OpenedBox{std::move(list), free ? BoxPay::Free : tickets ? BoxPay::Tickets : BoxPay::Diamonds};
}

// --- what is in it ---

std::pair<int, int> BoxQualities(TimeBoxType type) {
  const Box& box = Of(type);
  int drop = box.large ? Drop_DropModel::kFicheLarge : Drop_DropModel::kFicheNormal;
  // Gear boxes take their drop from the chapter's row, card boxes have fixed ones; 0 stands for no
  // row and gives the pair 0, 0.
  if (type == BoxChoose_DiamondNormal || type == BoxChoose_DiamondLarge) {
    drop = WithRow(box, [](auto* row) { return row ? row->SingleDrop : 0; });
  }
  return drop ? Tables().Drop_Drop().GetQualities(drop) : std::pair{0, 0};
}

}  // namespace LocalSave
