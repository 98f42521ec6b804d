// The purse: whatever the player pays or is given goes through here, and is on disk a moment later.
//
//   if (!LocalSave::Pay({LocalSave::Coins(120), {PropType::eEquip, 30101, 3}})) …  nothing was taken
//   auto got = LocalSave::Give(Boxes().GetDrops(id));                             it is the player's now
//   ShowGot(got, from);                                                           and only now it flies
//
// Prices and prizes are lists of one kind. Windows pay with Buy (screens/main/purse.h), which sells what is missing.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/callback.h"
#include "save/equip_one.h"
#include "save/store.h"
#include "tables/drops.h"

namespace LocalSave {

using TableTool::Drops;

inline TableTool::DropData Currency(TableTool::CurrencyType type, int count) {
  return {TableTool::PropType::eCurrency, type, count};
}
inline TableTool::DropData Coins(int count) { return Currency(TableTool::Gold, count); }
inline TableTool::DropData Diamonds(int count) { return Currency(TableTool::Diamond, count); }
inline TableTool::DropData Keys(int count) { return Currency(TableTool::Key, count); }
inline TableTool::DropData Thing(int id, int count) { return {TableTool::PropType::eEquip, id, count}; }

// --- paying ---
// Currencies, openings of boxes, stacks and pieces; of equal pieces the lowest that nobody wears goes.
bool Pay(const Drops& price);                    // all of it; or false, and nothing was taken
Drops Missing(const Drops& price);               // what is lacking; nothing when Pay would take it
int64_t Owned(const TableTool::DropData& what);  // how many there are to pay with

// --- being given something ---
struct NewLevel {
  int level = 0;
  Drops rewards;  // what it has brought
};
// What has been given, for whoever shows it.
struct Got {
  Drops list;                    // equal things joined, in the order of coming
  std::vector<EquipOne> things;  // as they lie in the bag; the server hears these names
  std::vector<NewLevel> levels;
  int keys = 0;                   // that a new level has filled up
  int level = 0;                  // before
  int64_t exp = 0, addedExp = 0;  // before; and what came
};
// Currencies, keys also above the most, openings of boxes, experience with the levels that it reaches and all that they
// bring, pieces, stacks, heroes. The ids 10000 to 10004 of the equipment table stand for diamonds, gold, keys and
// openings of the large and the normal box, 10010 and 10011 for those of the card boxes. What gives nothing is
// reported.
Got Give(const Drops& list);
Got GiveLevels(int count);  // whatever experience they take

// --- what is only counted ---
// The bars show what is owned less what is still flying to them (Modify_Show…).
void Modify_Gold(int64_t amount);
void Modify_Diamond(int64_t amount);
void Modify_Resource(int64_t amount);
// A grant stops at the maximum unless `over`; it never takes keys away.
void Modify_Key(int64_t amount, bool over);
void Modify_Show(TableTool::CurrencyType type, int64_t amount);
void ShowOwned();  // nothing flies any more
void UserInfo_SetGold(int64_t value);
void UserInfo_SetDiamond(int64_t value);
void UserInfo_SetKey(int value);
int64_t GetGold();
int64_t GetDiamond();
int64_t GetResource();
int GetKey();
engine::CallbackList<void(int64_t gold, int64_t change)>& GoldUpdateEvent();
void CheckCardGuide();  // who can pay for a first card is shown how; asked at every change of the gold

// --- level ---
int GetLevel();
int64_t GetExp();
int GetExpByLevel(int level);  // what the level needs to be left
void SetLevel(int level);
void SetExp(int64_t exp);

// --- keys come back ---
bool IsKeyMax();
int64_t GetKeyTime();
void SetKeyTime(int64_t time);  // only ever later
void UserInfo_SetKeyTime(int64_t time);
void InitKeyTime();
int RefillKeys();  // adds what has come since; seconds until the next one, 0 when there are enough
void TrustCount_Refresh();
bool TrustCount_Use(int count);

// --- revives ---
int GetRebornCount();
void Modify_RebornCount(int amount);
void UserInfo_SetRebornCount(int value);
void InitFreeRebornCount();
int GetFreeRebornCount();
void Modify_FreeRebornCount(int amount);

}  // namespace LocalSave
