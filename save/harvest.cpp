/*
 * Turns the time since the last collection into gold and materials that wait in the save until
 * they are taken. Two moments drive it: startservertime tells when the hour is over,
 * beforeexcutetime how far the minutes have been turned into rewards, so counting can happen more
 * often than collecting. Get_to_pack runs the whole path: count, list, give, clear.
 */
#include "save/harvest.h"

#include "core/chance.h"
#include "core/formula.h"
#include "core/game_time.h"
#include "core/notify_const.h"
#include "core/report.h"
#include "core/screen_doors.h"
#include "core/weight_random.h"
#include "engine/numbers.h"
#include "save/doors.h"
#include "save/local_save.h"
#include "tables/config.h"
#include "tables/registry.h"
#include "tables/shop.h"

namespace LocalSave {
namespace {

using core::Ask;
using TableTool::DropData, TableTool::PropType;
using Vyx::Util::Utils::GetTimeStamp;

constexpr int64_t kMinute = 60, kDay = 86400;
constexpr int64_t kInterval = 60 * kMinute;  // between two collections

bool TimeIsKnown() { return core::NetTime() > 0 || !Ask<GameServer>().IsSet(); }
void Tell() { Ask<core::Screens>().SendNotification(NotifyConst::MainUI::HarvestUpdate); }

}  // namespace

HarvestData& mHarvest() { return Data().mHarvest; }

// A moment that is missing or lies in the future, where a wrong clock has left it, counts as now: nobody waits for
// longer than an hour.
bool HarvestData::is_available() {
  if (!Card_GetHarvestAvailable() || !TimeIsKnown()) return false;
  const int64_t now = GetTimeStamp();
  auto settle = [now](int64_t& moment) { return moment <= 0 || moment > now ? (moment = now, true) : false; };
  // Two variables, so that both moments are settled: with || between the calls the second would be
  // skipped whenever the first had to be set.
  const bool began = settle(startservertime), counted = settle(beforeexcutetime);
  if (began || counted) Refresh();
  return true;
}

void HarvestData::init_last_time(int64_t time) {
  startservertime = time;
  if (beforeexcutetime < 0) beforeexcutetime = time;
  Refresh();
}

// is_available has to come first, for it sets a missing startservertime to now; the difference is
// then 0 and not the whole timestamp.
int64_t HarvestData::harvest_time() { return is_available() ? GetTimeStamp() - startservertime : 0; }
int64_t HarvestData::wait_time() { return std::max<int64_t>(kInterval - harvest_time(), 0); }
bool HarvestData::can_reward() { return is_available() && wait_time() == 0; }

int HarvestData::current_refresh_minutes() {
  if (!is_available()) return 0;
  int64_t longest = GameConfig::GetHarvestMaxDay() * kDay;
  // Time past the longest absence brings nothing: end stops at startservertime plus that span, so
  // further calls find no new minutes until a collection moves startservertime.
  int64_t end = harvest_time() > longest ? startservertime + longest : GetTimeStamp();
  // What lies before the last collection was collected then, or was beyond the longest absence. Seconds stay.
  beforeexcutetime = std::max(beforeexcutetime, startservertime - kMinute + 1);
  // Whole minutes are counted and the mark moves by just those. From 1000 to an end of 1150 it is
  // 150 / 60 = 2, the mark goes to 1120 and the other 30 seconds count next time.
  int64_t minutes = (end - beforeexcutetime) / kMinute;
  beforeexcutetime += minutes * kMinute;
  return engine::ToInt(double(minutes));
}

bool HarvestData::refresh_rewards() {
  int minutes = current_refresh_minutes(), level = Card_GetHarvestLevel();
  if (minutes <= 0) return false;
  auto* row = Tables().Drop_harvest().GetBeanById(level);
  if (!row) return core::Reported("LocalSave_Harvest", "refresh_rewards Drop_harvest ID:{0} is not in excel.", level);

  gold = engine::ToInt(double(gold) + double(minutes) * row->GoldDrop);
  Refresh();
  Vyx::Util::WeightRandom materials;
  for (auto [id, weight] : {std::pair(30101, 10), {30102, 10}, {30103, 17}, {30104, 17}}) materials.Add(id, weight);
  std::map<int, bool> wanted;  // asked once each: the answer goes through everything owned
  for (int i = 0; i < minutes; ++i) {
    // One roll a minute: with an EquipExp of 500 a roll of 499 goes on to draw a material, and one
    // of 500 does not.
    if (GameLogic::Random(0, 10000) >= row->EquipExp) continue;
    int id = materials.GetRandom();
    auto [known, isNew] = wanted.try_emplace(id);
    if (isNew) known->second = Equip_can_drop_equipexp(id);
    if (known->second) AddItem({PropType::eEquip, id, 1});
  }
  return true;
}

void HarvestData::AddItem(const DropData& item) {
  auto [waiting, isNew] = mItems.try_emplace(item.id, item);
  if (!isNew) AddTo(waiting->second.count, item.count);
  Refresh();
}

TableTool::Drops HarvestData::GetList() const {
  TableTool::Drops list;
  if (gold > 0) list.emplace_back(PropType::eCurrency, TableTool::Gold, gold);
  for (auto& [id, item] : mItems)
    if (item.count > 0) list.push_back(item);
  return list;
}

Got HarvestData::Get_to_pack() {
  if (!can_reward()) return {};
  refresh_rewards();
  Got got = Give(GetList());
  Clear();
  Tell();
  return got;
}

void HarvestData::Clear() {
  gold = 0;
  mItems.clear();
  // The next hour starts here. beforeexcutetime stays, so that seconds short of a minute carry
  // over.
  startservertime = GetTimeStamp();
  Refresh();
}

void HarvestData::Unlock() {
  Clear();
  // Time before the card must not count; otherwise up to 59 seconds of it would pass the limit in
  // current_refresh_minutes.
  beforeexcutetime = startservertime;
  Tell();
}

// --- the shop's gold ---

ShopLocal& mShop() { return Data().mShopLocal; }

int ShopLocal::gold_time(int index) {
  constexpr int kHours[] = {8, 24, 72};
  return index >= 0 && index < 3 ? kHours[index] : 0;
}
// The card's gold is taken per minute: 5 of it make 5 * 8 * 60 = 2400 for pack 0. An index outside
// 0 to 2 gives 0.
int64_t ShopLocal::buy_golds(int index) { return int64_t(Card_GetHarvestGold()) * gold_time(index) * 60; }

int64_t GetNeedDiamond(int64_t gold) {
  Vyx::Util::Formula::GoldPrices prices;
  for (int pack = 0; pack < 3; ++pack) {
    prices.golds[size_t(pack)] = ShopLocal::buy_golds(pack);
    prices.diamonds[size_t(pack)] = Tables().Shop_Shop().get_buy_gold_diamond(pack);
  }
  prices.goldPerDiamond = Tables().Shop_Gold().GetDiamond2Gold();
  return Vyx::Util::Formula::GetNeedDiamond(gold, prices);
}

}  // namespace LocalSave
