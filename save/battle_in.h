// The run in progress, kept so that it can go on when the phone has interrupted it.
//
// The battle reports each change with an operation below; the file "{account}-battle.txt" follows 0.1 s after the last
// one. Only chapter runs are kept. Every operation does nothing, and every question answers a neutral value, while
// there is no record.
//
//                    bHaveBattle  TmxID
//   it goes on           yes       yes    from the moment in which it was paid for
//   its hero is dead     no        yes    it may rise yet; if the game ends first, the next start pays the run
//   there is none        no        no
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "save/equip_one.h"

namespace LocalSave {

// Somebody who waits in a room with an offer.
struct RoomFigure {
  int id = 0, x = 0, y = 0;  // of the goods; the cell

  bool operator==(const RoomFigure&) const = default;
  template <class C>
  void Columns(C& c) {
    c("id", id)("x", x)("y", y);
  }
};

struct BattleInBase {
  int battleInrebornNumber = 0;  // the next life to buy; 0 in older records, which left it in the settings
  bool bHaveBattle = false;
  uint64_t serveruserid = 0;  // whose run it is
  int level = 1;
  float exp = 0, gold = 0;
  std::vector<int> skillids, goodids;
  std::vector<EquipOne> equips;
  int64_t hp = 0;
  int RoomID = 0, ResourcesID = 1;
  std::string TmxID;  // map of the room; without one there is nothing to go on with
  int reborn_skill_count = 0, reborn_ui_count = 0;
  int leveluptype = 0;
  std::optional<std::vector<int>> levelupskills;  // offered, not chosen yet
  std::vector<int> learnskills;                   // learned in other ways than by a level-up
  bool bGoldTurn = false;
  int stage = 0;
  std::vector<bool> firstshopbuy{false, false};
  std::vector<int> potions;
  int chosen = 0;      // the level up to which skills have been chosen; 0 in older records: all
  int layer = 0;       // the last room that was left by its door
  int rewardtype = 0;  // TurnTableType that the end is worth
  std::vector<RoomFigure> figures;
  bool merchant = false;  // has stood in a room of this run

  template <class C>
  void Columns(C& c) {
    c("battleInrebornNumber", battleInrebornNumber)("bHaveBattle", bHaveBattle)("serveruserid", serveruserid)(
        "level", level)("exp", exp)("gold", gold);
    c("skillids", skillids)("goodids", goodids)("equips", equips)("hp", hp)("RoomID", RoomID);
    c("ResourcesID", ResourcesID)("TmxID", TmxID)("reborn_skill_count", reborn_skill_count);
    c("reborn_ui_count", reborn_ui_count)("leveluptype", leveluptype)("levelupskills", levelupskills);
    c("learnskills", learnskills)("bGoldTurn", bGoldTurn)("stage", stage)("firstshopbuy", firstshopbuy);
    c("potions", potions)("chosen", chosen)("layer", layer)("rewardtype", rewardtype)("figures", figures);
    c("merchant", merchant);
  }
};

// --- from one start of the game to the next ---
void BattleIn_CheckInit();                // at start-up: is there a run to go on with?
bool BattleIn_GetIn();                    // there is, and it has not been taken up yet
void BattleIn_Check();                    // the player wants to go on: opens the battle
void BattleIn_Restore();                  // gives the new hero back what it had
void ChangeAddSkills();                   // its skills alone
void BattleIn_UpdateIn();                 // taken up
void BattleIn_DeInit();                   // the run has ended, or the player gives it up
const BattleInBase* BattleIn_GetLeft();   // the run to go on with
const BattleInBase* BattleIn_GetEnded();  // a run whose hero was dead when the game ended: it is still to be paid

// --- reported by the battle ---
void BattleIn_Begin();  // somebody has paid for a run: it waits from now on, before its first room is there
void BattleIn_Init();   // a run begins, or goes on
void BattleIn_SetHaveBattle(bool have);
void BattleIn_UpdateGoldTurn();
void BattleIn_UpdateExp(float exp);
void BattleIn_UpdateLevel(int level);
void BattleIn_UpdateGold(float gold);
void BattleIn_UpdateHP(int64_t hp);
void BattleIn_UpdateStage();
void BattleIn_UpdateRoomID(int id);
void BattleIn_UpdateResourcesID(int id);
void BattleIn_UpdateTmxID(const std::string& id);
void BattleIn_UpdateSkill(int id);
void BattleIn_UpdateGood(int id);
void BattleIn_UpdateLearnSkill(int id);
void BattleIn_UpdateLevelUpSkills(int type, std::optional<std::vector<int>> skills);
void BattleIn_ForgetOffer();  // other skills are drawn for the choice that is open
void BattleIn_UpdateFirstShop(std::vector<bool> bought);
void BattleIn_UpdatePotions(int id);
void BattleIn_AddEquip(const EquipOne& one);
void BattleIn_AddRebornSkill();
void BattleIn_AddRebornUI();
void BattleIn_UpdateEnd(int layer, int rewardtype);
void BattleIn_UpdateFigures(const std::vector<RoomFigure>& waiting);
void BattleIn_UpdateMerchant();  // has come
// The hero talks to it. Whatever is gained from now on comes from there, and the figure is used in the same step.
void BattleIn_Meet(const RoomFigure& figure);
void BattleIn_Take();  // what it gives is the player's for good, and no part of the run

// --- asked by the battle ---
bool BattleIn_GetGoldTurn();
float BattleIn_GetExp();
float BattleIn_GetGold();
int BattleIn_GetLevel();
int64_t BattleIn_GetHP();
int BattleIn_GetRoomID();
int BattleIn_GetResourcesID();
std::string BattleIn_GetTmxID();
std::vector<int> BattleIn_GetLevelUpSkills();  // empty: no choice is open
int BattleIn_GetLevelUpType();
std::vector<bool> BattleIn_GetFirstShop();
std::vector<int> BattleIn_GetPotions();
std::vector<int> BattleIn_GetGoods();
int BattleIn_GetChosen();  // up to the level itself, unless choices are still to be made
std::vector<RoomFigure> BattleIn_GetFigures();
bool BattleIn_GetMerchant();
// Which life of this run is the next to buy, from 1.
int battleInrebornNumber();
void AddbattleInrebornNumber();
int BattleIn_GetRebornSkill();
int BattleIn_GetRebornUI();

std::string BattleInFile();  // of the account in use

// The part of it that lives as long as the player (local_save.h).
struct RunInProgress {
  std::optional<BattleInBase> record;
  int mode = 1001;    // GameMode
  bool left = false;  // the record is still to be taken up
  RoomFigure met;     // none: its number is 0
};

}  // namespace LocalSave
