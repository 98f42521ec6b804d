// What the game server says about the player's equipment.
#include <algorithm>
#include <unordered_set>

#include "core/ask.h"
#include "engine/numbers.h"
#include "net/equipment_item.h"
#include "save/doors.h"
#include "save/equips_store.h"

namespace LocalSave {

using namespace equips;
using core::Ask;
using GameProtocol::CEquipmentItem;

namespace {

// The server's fragment number becomes Count. The row id keeps its 64 bits, while the other
// numbers are narrowed by ToInt.
EquipOne FromServer(const CEquipmentItem& item, std::string id) {
  EquipOne one;
  one.UniqueID = std::move(id);
  TakeOver(one, item.m_nRowID, engine::ToInt(item.m_nEquipID), engine::ToInt(item.m_nLevel),
           engine::ToInt(item.m_nFragment));
  return one;
}

}  // namespace

// Matches each item by row id, then, for stackables, by equip id. What matches keeps its unique id
// and so its slot; the rest is added as new, and whatever the list does not mention is dropped.
void Equip_Set(std::span<const CEquipmentItem> items) {
  EquipData& store = Store();
  std::unordered_map<uint64_t, EquipRef> byRow;
  std::unordered_map<int, EquipRef> stacks;
  auto know = [&](const EquipRef& one) {
    if (one->RowID) byRow.emplace(one->RowID, one);
    if (one->Overlying()) stacks.emplace(one->EquipID, one);
  };
  std::ranges::for_each(store.list, know);
  std::unordered_set<const EquipOne*> theirs;
  for (const CEquipmentItem& item : items) {
    // With a new id: the server's is one that it made before the device knew the thing.
    EquipOne told = FromServer(item, "");
    if (!told.data()) continue;
    auto row = byRow.find(told.RowID);
    auto stack = stacks.find(told.EquipID);
    EquipRef one = row != byRow.end() ? row->second : stack != stacks.end() ? stack->second : nullptr;
    if (one) {
      TakeOver(*one, told.RowID, told.EquipID, told.Level, told.Count);
    } else {
      told.bNew = false;
      // Registered at once, so a second item with the same row id or stack finds this record
      // instead of adding another.
      know(one = Add(std::move(told)));
    }
    Know(*one);
    theirs.insert(one.get());
  }
  // List and map have to lose a record together. The slots may still name it, which is why
  // CheckWears follows.
  std::erase_if(store.list, [&](const EquipRef& one) {
    if (theirs.contains(one.get())) return false;
    store.byUniqueID.erase(one->UniqueID);
    return true;
  });
  CheckWears();
  if (Free(0)) WearBestWeapon();
  Worn(true);
}

// Works in two passes: by unique id, then by equip id for records still without a name. Levels and
// counts in the items are ignored.
void SetEquips(std::span<const CEquipmentItem> items) {
  for (const CEquipmentItem& item : items) {
    if (EquipRef one = GetEquipByUniqueID(item.m_nUniqueID)) one->RowID = item.m_nRowID;
  }
  std::unordered_set<uint64_t> named;
  std::unordered_map<int, EquipRef> unnamed;
  // A piece that nobody is telling the server about is one that it made itself: the weapon that a player begins with.
  bool allTold = Ask<Requests>().IsEmpty();
  for (auto& one : Store().list) {
    if (one->RowID) named.insert(one->RowID);
    if (!one->RowID && (one->Overlying() || allTold)) unnamed.emplace(one->EquipID, one);
  }
  for (const CEquipmentItem& item : items) {
    auto found = unnamed.find(engine::ToInt(item.m_nEquipID));
    // A row id that some record already bears is not given out twice. Erasing the entry below
    // likewise keeps a record from being named twice.
    if (found == unnamed.end() || named.contains(item.m_nRowID)) continue;
    found->second->RowID = item.m_nRowID;
    unnamed.erase(found);
  }
  Save();
}

void Equip_Add(std::span<const CEquipmentItem> items) {
  for (const CEquipmentItem& item : items) AddEquipInternal(FromServer(item, item.m_nUniqueID));
}

}  // namespace LocalSave
