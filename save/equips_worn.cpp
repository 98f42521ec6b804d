// The slots of the equipment store: what is worn, what it gives, and what could be.
#include <algorithm>

#include "core/attribute_doors.h"
#include "core/report.h"
#include "save/equips_store.h"

namespace LocalSave {

using namespace equips;

namespace {

constexpr int kStartWeapon = 1010201;

// Clears a slot whose id is unknown, of the wrong kind or already in an earlier slot, and writes
// WearIndex for the rest. A thing without a row cannot be checked for its kind and keeps its slot.
void CheckSlots(std::span<std::string> slots, TableTool::EquipType kind) {
  for (size_t i = 0; i < slots.size(); ++i) {
    EquipRef one = GetEquipByUniqueID(slots[i]);
    if (one && one->data() && one->PropType() != kind) one = nullptr;
    // Searches only the slots before this one. With the same id in slots 2 and 3, slot 2 keeps it,
    // and at 3 the search stops at 2, so 3 is cleared.
    if (one && std::find(slots.begin(), slots.begin() + long(i), slots[i]) == slots.begin() + long(i)) {
      one->WearIndex = int(i);
    } else {
      slots[i].clear();
    }
  }
}

template <class F>
std::vector<int> SlotsWhere(F&& fits) {
  std::vector<int> found;
  for (int slot = 0; slot < int(EquipPositions.size()); ++slot) {
    if (fits(slot)) found.push_back(slot);
  }
  return found;
}

EquipRef InSlot(int slot) { return GetEquipByUniqueID(Store().wears[size_t(slot)]); }

// In slot order, without things whose row is gone.
std::vector<EquipRef> WornPieces() {
  std::vector<EquipRef> found;
  for (int slot = 0; slot < int(EquipPositions.size()); ++slot) {
    if (EquipRef one = InSlot(slot); one && one->data()) found.push_back(one);
  }
  return found;
}

int IconIn(size_t slot) {
  EquipRef one = slot < EquipPositions.size() ? InSlot(int(slot)) : nullptr;
  return one ? one->EquipIcon() : 0;
}

}  // namespace

// --- slots: the same rules for pieces and for cards ---

// A thing stands in one slot at most, and a slot holds only what is owned and of its kind. What claims to be worn and
// is in no slot could neither be worn nor taken off.
void equips::CheckWears() {
  EquipData& store = Store();
  // CheckSlots sets WearIndex only for what it finds in a slot, so old values have to go first.
  for (auto& one : store.list) one->WearIndex = -1;
  CheckSlots(store.wears, TableTool::eEquip);
  CheckSlots(store.fichewears, TableTool::eFiche);
}

// Answers whether the thing is owned, not whether it stood in a slot. WearIndex is one number for
// both arrays, so pass the one that fits the kind of thing.
bool equips::TakeOff(std::span<std::string> slots, const std::string& uniqueID) {
  EquipRef one = GetEquipByUniqueID(uniqueID);
  if (!one) return false;
  std::replace(slots.begin(), slots.end(), uniqueID, std::string());
  one->WearIndex = -1;
  return true;
}

// Works on the stored record, so a copy will do for given. It does not check that the position
// fits the slot; the caller picks one, for instance with Equip_GetCanWearIndex.
bool equips::PutOn(std::span<std::string> slots, const EquipOne& given, int slot) {
  EquipRef one = GetEquipByUniqueID(given.UniqueID);
  if (!one) {
    return core::Reported("LocalSave_Equip", "UniqueID:{0} EquipID:{1} don't int bags.", given.UniqueID, given.EquipID);
  }
  if (slot < 0 || size_t(slot) >= slots.size()) return false;
  // The copy matters: TakeOff clears the slot while still comparing with the id, which would
  // change under it if it were the slot's own string.
  TakeOff(slots, std::string(slots[size_t(slot)]));
  // Empties the slot it stood in before, so moving it from slot 2 to 3 does not leave it in both.
  TakeOff(slots, one->UniqueID);
  slots[size_t(slot)] = one->UniqueID;
  one->WearIndex = slot;
  return true;
}

// Save comes first, so that callbacks already find the refresh flag raised and the old counts
// gone.
void equips::Worn(bool tell) {
  Save();
  Store().mUpdateAction();
  if (tell) Tell();
}

bool equips::Free(int slot) { return Store().wears[size_t(slot)].empty(); }

void equips::GiveStartWeapon() {
  EquipOne weapon;
  weapon.EquipID = kStartWeapon;
  weapon.Count = 1;
  weapon.bNew = false;
  // Before the move below, which leaves weapon without dependable contents.
  Know(weapon);
  if (EquipRef added = Add(std::move(weapon))) PutOn(Store().wears, *added, 0);
  Save();
}

// Nobody fights with bare hands: an account that brings no weapon along gets the first one.
void equips::WearBestWeapon() {
  EquipRef best;
  // Pairs compare quality first, then level: quality 3 at level 1 beats quality 2 at level 20. On
  // a tie the one got earlier stays, since only a greater worth replaces it.
  auto worth = [](const EquipRef& one) { return std::pair(one->Quality(), one->Level); };
  for (const EquipRef& one : Store().list) {
    bool weapon = one->data() && one->PropType() == TableTool::eEquip && one->Position() == EquipPositions[0];
    if (weapon && (!best || worth(best) < worth(one))) best = one;
  }
  if (!best) return GiveStartWeapon();
  PutOn(Store().wears, *best, 0);
  Save();
}

// --- wearing ---

void EquipWear(const EquipOne& one, int slot) {
  if (PutOn(Store().wears, one, slot)) Worn(true);
}
void EquipUnwear(const std::string& uniqueID) {
  if (TakeOff(Store().wears, uniqueID)) Worn(true);
}
void FicheWear(const EquipOne& one, int slot) {
  if (PutOn(Store().fichewears, one, slot)) Worn(false);
}
void FicheUnwear(const std::string& uniqueID) {
  if (TakeOff(Store().fichewears, uniqueID)) Worn(false);
}

// Position 5 gives slots 2 and 3, position 1 only slot 0, and an unknown position an empty list.
std::vector<int> Equip_GetCanWears(int position) {
  return SlotsWhere([&](int slot) { return EquipPositions[size_t(slot)] == position; });
}
std::optional<int> Equip_GetCanWearIndex(const EquipOne& one) {
  auto slots = Equip_GetCanWears(one.Position());
  // A single slot is offered even when taken, since PutOn takes off what is there. With two slots,
  // both taken, there is no answer and the player has to choose.
  if (slots.size() == 1) return slots[0];
  auto free = std::find_if(slots.begin(), slots.end(), Free);
  return free == slots.end() ? std::nullopt : std::optional(*free);
}
// Each card position occurs once, so position 3 is slot 2, free or not.
std::optional<int> Fiche_GetCanWearIndex(const EquipOne& one) {
  auto found = std::find(FichePositions.begin(), FichePositions.end(), one.Position());
  return found == FichePositions.end() ? std::nullopt : std::optional(int(found - FichePositions.begin()));
}
bool Equip_GetCanWear(const EquipOne& one, int slot) {
  if (slot < 0 || slot >= int(EquipPositions.size())) return false;
  return SlotsWhere([&](int other) {
           EquipRef worn = InSlot(other);
           // Dividing by 100 drops the last two digits, in which qualities differ: 1010201 and
           // 1010203 both give 10102. The slot itself is not compared, so a piece may be replaced
           // by its own kind.
           return other != slot && EquipPositions[size_t(other)] == EquipPositions[size_t(slot)] && worn &&
                  worn->EquipID / 100 == one.EquipID / 100;
         })
      .empty();
}
// Two of a kind may be worn side by side.
bool Equip_GetIsEmpty(const EquipOne& one) {
  auto slots = Equip_GetCanWears(one.Position());
  return std::any_of(slots.begin(), slots.end(), Free);
}
int Equip_GetPositionCount(int position) { return int(Equip_GetCanWears(position).size()); }
int Fiche_GetPositionCount(int position) {
  return int(std::count(FichePositions.begin(), FichePositions.end(), position));
}

int Equip_GetWeapon() { return IconIn(0); }
int Equip_GetCloth() { return IconIn(1); }
// Pets stand in slots 4 and 5, so index 0 and 1 are valid; index 2 gives slot 6, for which IconIn
// answers 0.
int Equip_GetPet(int index) { return IconIn(size_t(4 + index)); }
std::vector<EquipRef> Equip_get_equip_babies() {
  auto pieces = WornPieces();
  std::erase_if(pieces, [](auto& one) { return !one->IsBaby(); });
  return pieces;
}

// Skills are joined in slot order, and one that two pieces give appears twice.
std::vector<int> Equip_GetSkills() {
  std::vector<int> all;
  for (auto& one : WornPieces()) {
    auto skills = one->GetSkills();
    all.insert(all.end(), skills.begin(), skills.end());
  }
  return all;
}
void Equip_Attribute2(core::AttributeSet& hero) {
  for (auto& one : WornPieces()) one->EquipWear(hero);
  for (auto& id : Store().fichewears) {
    if (EquipRef one = GetEquipByUniqueID(id)) one->EquipWear(hero);
  }
}

// Each piece is judged alone: two spare weapons and one free weapon slot count as 2.
int Equip_GetCanWearCount() {
  auto pieces = GetHaveEquips(false);
  return int(std::count_if(pieces.begin(), pieces.end(), [](auto& one) { return Equip_GetIsEmpty(*one); }));
}
int Equip_GetCanUpCount() {
  auto pieces = WornPieces();
  return int(std::count_if(pieces.begin(), pieces.end(), [](auto& one) { return one->CanLevelUp(); }));
}

}  // namespace LocalSave
