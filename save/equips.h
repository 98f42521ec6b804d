// The equipment store: everything the player owns from the equipment table, and what of it is worn.
//
// A record is shared by the store and whoever shows it, so one that has been removed can still be read. Change records
// through the operations below: they keep the slots, the counts and the save file right.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <unordered_map>

#include "core/attribute_doors.h"
#include "engine/callback.h"
#include "save/equip_one.h"

namespace engine {
class Json;
}
namespace GameProtocol {
struct CEquipmentItem;
}

namespace LocalSave {

using EquipRef = std::shared_ptr<EquipOne>;

// The position (kind of piece) that each slot takes.
inline constexpr std::array EquipPositions{1, 2, 5, 5, 6, 6};
inline constexpr std::array FichePositions{1, 2, 3, 4, 5, 6, 7};

struct EquipData {
  std::vector<EquipRef> list;                                 // in the order of getting
  std::array<std::string, EquipPositions.size()> wears;       // unique ids; empty slots are empty
  std::array<std::string, FichePositions.size()> fichewears;  // cards

  bool bRefresh = true;                                   // something has changed; whoever shows it clears this
  std::set<int> mEquipExpCanDropList;                     // materials that may drop; grows only
  std::set<int> known;                                    // pieces that were ever owned
  std::optional<std::unordered_map<int, int>> mCombines;  // pieces owned, by equip id; none after a change
  engine::CallbackList<void()> mUpdateAction;
  std::unordered_map<std::string, EquipRef> byUniqueID;
};

// Start-up: reads "localequip.txt". Whoever has nothing yet gets the starting weapon and wears it.
void InitEquips();
// The same for another player, with what such a file holds.
void ReplaceEquips(const engine::Json& theirs);
std::function<std::string()> CopyOfEquips();  // answers what such a file holds, on any thread

// --- looking up ---
EquipRef GetEquipByUniqueID(const std::string& uniqueID);
EquipRef GetPropByID(int equipID);      // the first of that kind, or none
EquipRef GetPropShowByID(int equipID);  // likewise, else one that is not owned, count 0
EquipRef get_by_row_id(uint64_t rowID);

std::vector<EquipRef> GetHaveEquips(bool worn);  // pieces: all, or only those not worn
std::vector<EquipRef> GetHaveEquipsMaterials();
std::vector<EquipRef> GetHaveEquipsConsumables();
std::vector<EquipRef> GetHaveSouldCardes(bool worn = true);            // cards
std::vector<EquipRef> GetProps(TableTool::EquipType type, bool worn);  // eAll: everything that there is some of
std::vector<EquipRef> GetHaveEquipsByType(TableTool::EquipType type);
int Equip_GetNewCount(TableTool::EquipType type = TableTool::eEquip);
int Equip_GetCanWearCount();  // pieces that would fit an empty slot
int Equip_GetCanUpCount();    // worn pieces that can gain a level

// --- getting and losing ---
EquipOne GetNewEquipByID(int equipID, int count);  // not owned yet
void AddEquipInternal(EquipOne one);               // stackables join their stack
void Equip_Remove(const std::string& uniqueID);    // a stack stays, empty
void UpdatePropByIDNumber(int equipID, int count);
void UpdateEquip(const EquipOne& one);  // takes the place of the record with its unique id
void EquipLevelUp(const EquipOne& one);
void EquipQualityUp(EquipOne& one);
void Equip_SetNew(const std::string& uniqueID);  // it has been looked at
void Equip_SetSeen(TableTool::EquipType type);   // all of that type

// --- wearing ---
void EquipWear(const EquipOne& one, int slot);
void EquipUnwear(const std::string& uniqueID);
void FicheWear(const EquipOne& one, int slot);
void FicheUnwear(const std::string& uniqueID);
std::optional<int> Equip_GetCanWearIndex(const EquipOne& one);  // the only slot of its position, else a free one
std::optional<int> Fiche_GetCanWearIndex(const EquipOne& one);
bool Equip_GetCanWear(const EquipOne& one, int slot);  // false beside the same piece in another quality
bool Equip_GetIsEmpty(const EquipOne& one);            // a slot for it is free
std::vector<int> Equip_GetCanWears(int position);
int Equip_GetPositionCount(int position);
int Fiche_GetPositionCount(int position);
int Equip_GetWeapon();  // icons of what is worn; 0 for an empty slot
int Equip_GetCloth();
int Equip_GetPet(int index);
std::vector<EquipRef> Equip_get_equip_babies();
std::vector<int> Equip_GetSkills();
void Equip_Attribute2(core::AttributeSet& hero);  // gives the hero what everything worn gives

// --- fusing, and materials that may drop ---
bool Equip_can_combine(const EquipOne& one);
int Equip_can_combine_count();      // kinds of which there are enough
bool Equip_EverOwned(int equipID);  // also what has become something else since
bool Get_EquipExp_CanDrop(int materialID);
bool Equip_can_drop_equipexp(int materialID);  // something owned needs it

bool GetEquipGuide_mustdrop();  // the player shall find a first piece, to learn what to do with it

// --- the game server ---
void Equip_Set(std::span<const GameProtocol::CEquipmentItem> items);  // its full list takes the place of everything
void SetEquips(std::span<const GameProtocol::CEquipmentItem> items);  // takes only its names for what is here
void Equip_Add(std::span<const GameProtocol::CEquipmentItem> items);  // adds them to what is here

// --- changes ---
void Equip_AddUpdateAction(const engine::Callback<void()>& action);
void Equip_RemoveUpdateAction(const engine::Callback<void()>& action);
bool Equip_GetRefresh();
void Equip_SetRefresh();  // it has been shown

// How often a piece of that position and quality was won, over all time.
int EquipAchieve_GetNewEquipLocal(int position, int quality);
void EquipAchieve_GetNewEquip(int position, int quality);

}  // namespace LocalSave
