/*
 * Opens things the player owns: the thing is paid as its own price, then its contents are given.
 * The table kOpened decides what an id holds: a hero, one card of a quality, or, with neither, a
 * gift from StoreManager's list. OpenThing answers pieces for the window to show.
 */
#include "save/gifts.h"

#include <algorithm>

#include "core/chance.h"
#include "core/report.h"
#include "save/equips.h"
#include "save/heroes.h"
#include "save/purse.h"
#include "tables/equipment.h"
#include "tables/registry.h"

namespace LocalSave {

namespace {

struct Opened {
  int id;
  int cards;  // one of this quality
  int hero;   // or this one is free
};
constexpr Opened kOpened[] = {{10005, 0, 0}, {10007, 5, 0},    {10008, 4, 0},
                              {10009, 3, 0}, {20000, 0, 1003}, {20001, 0, 1004}};

const Opened* Find(int equipID) {
  auto* found = std::ranges::find(kOpened, equipID, &Opened::id);
  return found == std::end(kOpened) ? nullptr : found;
}

// All that may lie in it.
std::vector<core::GiftLists::Gift> Inside(const Opened& one) {
  std::vector<core::GiftLists::Gift> list;
  if (one.cards) {
    const auto& table = Tables().Equip_equip();
    for (int card : table.GetFiches(TableTool::eFiche, one.cards)) list.push_back({card, 1});
  } else if (StoreManager* store = StoreManager::Instance()) {
    // Without a StoreManager the list stays empty, and OpenThing then leaves the thing shut.
    list.assign(store->gift6.begin(), store->gift6.end());
  }
  return list;
}

}  // namespace

bool CanOpen(int equipID) { return Find(equipID) != nullptr; }
int SealOf(int hero) {
  auto* found = std::ranges::find(kOpened, hero, &Opened::hero);
  // The rows without a hero hold 0, so asking for hero 0 would otherwise find 10005.
  return hero && found != std::end(kOpened) ? found->id : 0;
}
// CanOpen goes first because Find answers null for an unknown id.
bool HoldsHero(int equipID) { return CanOpen(equipID) && Find(equipID)->hero; }

std::vector<EquipOne> OpenThing(int equipID) {
  const Opened* one = Find(equipID);
  if (!one) return {};
  if (one->hero) {
    if (!Pay({Thing(equipID, 1)})) return {};
    mHeroData().UnlockHero(one->hero);
    return {GetNewEquipByID(equipID, 1)};
  }
  // Looked into before Pay, so a thing with nothing in it is not used up.
  auto inside = Inside(*one);
  if (inside.empty()) return core::Reported("LocalSave_Gifts", "nothing lies in {0}: it stays shut", equipID);
  if (!Pay({Thing(equipID, 1)})) return {};
  const auto& gift = inside[size_t(GameLogic::Random(0, int(inside.size())))];
  Give({Thing(gift.EquipID, gift.Count)});
  return {GetNewEquipByID(gift.EquipID, gift.Count)};
}

}  // namespace LocalSave
