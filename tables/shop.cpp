/*
 * Prices gold for diamonds and runs the mystic shop. Init turns its two tables into weighted
 * pickers, from which GetRandomShopType and GetListByStage draw the type and the products.
 * RandomShop and AddRatio work on the chance that it appears, which is kept with the player as
 * MysticShopData and so lasts from room to room.
 */
#include "tables/shop.h"

#include <algorithm>

#include "core/chance.h"
#include "core/report.h"
#include "core/run_doors.h"
#include "engine/numbers.h"
#include "tables/doors.h"
#include "tables/registry.h"

namespace TableTool {
namespace {

using core::Ask, core::Reported;

constexpr const char* kTag = "Shop_MysticShopModel_Extra";
constexpr int kBossRoom = 3;

const Shop_MysticShopShow* ShowRow(int stage) { return Tables().Shop_MysticShopShow().GetBeanById(stage); }

}  // namespace

void Shop_MysticShopModel::Init() {
  // A row goes into one picker for each pair of its stages and slots: two stages and three slots
  // make six entries of the same weight.
  for (const Shop_MysticShop& row : GetAllBeans())
    for (int stage : row.Stage)
      for (int slot : row.Position) products_[stage].slots[slot][row.ShopType].Add(row.ID, row.Weights);
  for (const Shop_MysticShopShow& row : Tables().Shop_MysticShopShow().GetAllBeans()) {
    Picker& types = types_[row.ID] = {};
    // Types count from 1, so the first weight is that of type 1.
    for (size_t i = 0; i < row.ShopTypeProb.size(); ++i) types.Add(int(i) + 1, row.ShopTypeProb[i]);
  }
}

bool Shop_MysticShopModel::RandomShop(int stage, int roomid, int roomtype) {
  if (roomtype == kBossRoom) return false;
  const Shop_MysticShopShow* row = ShowRow(stage);
  if (!row) return Reported(kTag, "RandomShop stage:[{0}] is not in Shop_MysticShopShow.xls", stage);
  if (row->ShowRoom.size() != 2)
    return Reported(kTag, "RandomShop stage:[{0}].ShowRoom.Length[{1}] != 2", stage, row->ShowRoom.size());
  // Both ends of ShowRoom count. A room outside them neither draws nor raises the chance.
  if (roomid == 0 || roomid < row->ShowRoom[0] || roomid > row->ShowRoom[1]) return false;

  Player& player = Ask<Player>();
  MysticShopData chance = player.GetMysticShop();
  // A chance saved in another chapter does not carry over.
  if (chance.stage != stage) chance = {stage, row->ShowProb};
  bool shown = GameLogic::Random(0, 10000) < chance.rate;
  // With ShowProb 1000 and AddProb 500, misses lead to 1500, then 2000, and a hit goes back to
  // 1000. The sum is made in double, so it cannot overflow an int.
  chance.rate = shown ? row->ShowProb : engine::ToInt(double(chance.rate) + row->AddProb);
  player.SetMysticShop(chance);
  return shown;
}

void Shop_MysticShopModel::AddRatio(int stage) {
  const Shop_MysticShopShow* row = ShowRow(stage);
  if (!row) {
    Reported(kTag, "AddRatio stage:[{0}] is not in Shop_MysticShopShow.xls", stage);
    return;
  }
  MysticShopData chance = Ask<Player>().GetMysticShop();
  chance.rate = engine::ToInt(double(chance.rate) + row->AddProb);
  Ask<Player>().SetMysticShop(chance);
}

int Shop_MysticShopModel::GetRandomShopType() {
  int stage = Ask<core::RunState>().Level_CurrentStage();
  auto types = types_.find(stage);
  // Weights that add up to 0 count as no entry, so nothing is drawn from an empty picker.
  if (types == types_.end() || !types->second.GetAllWeight())
    return Reported(kTag, "stage {0} is not in mCountList!", stage);
  return types->second.GetRandom();
}

int Shop_MysticShopModel::GetSellCount(int shoptype) {
  constexpr int kSlots[] = {1, 2, 2, 3, 3};
  if (shoptype < 1 || shoptype > int(std::size(kSlots)))
    return Reported(kTag, "the shoptype:{0} is not in mSellCounts!", shoptype);
  return kSlots[shoptype - 1];
}

std::vector<const Shop_MysticShop*> Shop_MysticShopModel::GetListByStage(int stage, int shoptype) {
  auto products = products_.find(stage);
  if (products == products_.end()) return Reported(kTag, "GetListByStage[{0}] is not in mList.", stage);
  std::vector<const Shop_MysticShop*> list;
  for (int slot = 1, count = GetSellCount(shoptype); slot <= count; ++slot) {
    const Picker& picker = products->second.slots[slot][shoptype];
    if (picker.GetAllWeight()) {
      list.push_back(GetBeanById(picker.GetRandom()));
    } else {
      // The slot is left out, so the list may be shorter than GetSellCount and an index in it is
      // no slot number.
      Reported(kTag, "stage {0} has nothing for slot {1} of shop type {2}", stage, slot, shoptype);
    }
  }
  return list;
}

int Shop_ShopModel::get_buy_gold_diamond(int index) const {
  if (index < 0 || index > 2) return 0;
  const Shop_Shop* row = GetBeanById(101 + index);
  return row ? engine::ToInt(row->Price) : Reported("Shop_ShopModel_Extra", "there is no gold pack {0}", index);
}

int Shop_GoldModel::GetDiamond2Gold() const { return GetGold(Ask<Player>().MaxLevel()); }

int Shop_GoldModel::GetGold(int level) const {
  std::span<const Shop_Gold> rows = GetAllBeans();
  if (rows.empty()) return Reported("Shop_GoldModel_Extra", "gold has no price");
  // Needs the rows sorted by Level. With levels 1, 5 and 10, level 7 finds the row of 10 and takes
  // the price of the row of 5 before it; a level below the first row gets the first price.
  auto above = std::partition_point(rows.begin(), rows.end(), [&](auto& row) { return row.Level <= level; });
  return above == rows.begin() ? rows.front().Price : above[-1].Price;
}

}  // namespace TableTool
