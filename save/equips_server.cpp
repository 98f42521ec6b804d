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

EquipOne FromServer(const CEquipmentItem& item, std::string id) {
  EquipOne one;
  one.UniqueID = std::move(id);
  TakeOver(one, item.m_nRowID, engine::ToInt(item.m_nEquipID), engine::ToInt(item.m_nLevel),
           engine::ToInt(item.m_nFragment));
  return one;
}

void DropInvalid(bool knownOnesToo) {
  for (auto& id : std::exchange(Store().invalids, {})) {
    EquipRef one = GetEquipByUniqueID(id);
    if (one && (one->RowID == 0 || knownOnesToo)) Remove(id);
  }
  CheckWears();
}

}  // namespace

void Equip_Set(std::span<const CEquipmentItem> items, bool accountChanged) {
  if (items.empty() && !accountChanged) return;
  EquipData& store = Store();
  std::unordered_map<uint64_t, EquipRef> byRow(store.list.size() + items.size());
  std::unordered_map<int, EquipRef> stacks;
  std::unordered_map<std::string, EquipRef> unanswered;  // told to the server, which has not told its own name for them
  for (auto& one : store.list) {
    if (one->RowID) byRow.emplace(one->RowID, one);
    if (!one->RowID && !one->Overlying()) unanswered.emplace(one->UniqueID, one);
    if (one->Overlying()) stacks.emplace(one->EquipID, one);
  }
  // What was won since the server made its list is still on its way to it. Another account has nothing on its way here.
  bool waits = !accountChanged && !Ask<Requests>().IsEmpty();
  auto find = [&](const CEquipmentItem& item) {
    auto mine = unanswered.find(item.m_nUniqueID);
    if (mine != unanswered.end() || !waits || items.size() > 1) return mine;
    // The weapon that a new player began with, under the server's name.
    auto first = std::find_if(store.list.begin(), store.list.end(),
                              [&](auto& one) { return !one->RowID && one->EquipID == engine::ToInt(item.m_nEquipID); });
    return first == store.list.end() ? mine : unanswered.find((*first)->UniqueID);
  };
  std::unordered_set<uint64_t> rows(items.size());
  store.byUniqueID.reserve(store.list.size() + items.size());
  for (const CEquipmentItem& item : items) {
    rows.insert(item.m_nRowID);
    // With a new id: the server's is one that it made before the device knew the thing.
    EquipOne told = FromServer(item, "");
    auto known = byRow.find(told.RowID);
    if (known != byRow.end()) {
      TakeOver(*known->second, told.RowID, told.EquipID, told.Level, told.Count);
      continue;
    }
    if (!told.data()) continue;
    if (auto mine = find(item); mine != unanswered.end()) {
      TakeOver(*mine->second, told.RowID, told.EquipID, told.Level, told.Count);
      byRow.emplace(told.RowID, mine->second);
      unanswered.erase(mine);
      continue;
    }
    auto stack = stacks.find(told.EquipID);
    if (stack != stacks.end()) {
      stack->second->RowID = told.RowID;
      stack->second->Count = told.Count;
      continue;
    }
    told.bNew = false;
    EquipRef added = Add(std::move(told));
    byRow.emplace(added->RowID, added);
    if (added->Overlying()) stacks.emplace(added->EquipID, added);
  }

  EquipRef matched;
  store.invalids.clear();
  for (auto& one : store.list) {
    CanDrop(*one);
    if (rows.contains(one->RowID)) {
      matched = one;
    } else {
      store.invalids.push_back(one->UniqueID);
    }
  }
  bool armed = !Free(0);
  if (!waits) DropInvalid(true);
  if (items.size() == 1 && armed && matched && Free(0)) {
    // The weapon that a new player began with has come back with the server's name.
    if (auto slot = Equip_GetCanWearIndex(*matched)) PutOn(store.wears, *matched, *slot);
  }
  store.bInitWear = true;
  CheckWears();
  if (Free(0)) WearBestWeapon();
  Worn(true);
}

void SetEquips(std::span<const CEquipmentItem> items) {
  for (const CEquipmentItem& item : items) {
    EquipOne one = FromServer(item, item.m_nUniqueID);
    if (one.data() && !one.Overlying()) AddEquipInternal(std::move(one));
  }
}

void Equip_Add(std::span<const CEquipmentItem> items) {
  for (const CEquipmentItem& item : items) AddEquipInternal(FromServer(item, item.m_nUniqueID));
}

void check_invalid() {
  if (Store().invalids.empty()) return;
  DropInvalid(false);
  Save();
}

}  // namespace LocalSave
