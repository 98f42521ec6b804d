// The run in progress, kept so that it can go on when the phone has interrupted it.
//
// The battle reports each change with an operation below; the file "{account}-battle.txt" follows 0.1 s after the last
// one. Only chapter runs are kept. Every operation does nothing, and every question answers a neutral value, while
// there is no record.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "save/equip_one.h"

namespace LocalSave {

struct BattleInBase {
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

  template <class C>
  void Columns(C& c) {
    c("bHaveBattle", bHaveBattle)("serveruserid", serveruserid)("level", level)("exp", exp)("gold", gold);
    c("skillids", skillids)("goodids", goodids)("equips", equips)("hp", hp)("RoomID", RoomID);
    c("ResourcesID", ResourcesID)("TmxID", TmxID)("reborn_skill_count", reborn_skill_count);
    c("reborn_ui_count", reborn_ui_count)("leveluptype", leveluptype)("levelupskills", levelupskills);
    c("learnskills", learnskills)("bGoldTurn", bGoldTurn)("stage", stage)("firstshopbuy", firstshopbuy);
    c("potions", potions);
  }
};

// --- from one start of the game to the next ---
void BattleIn_CheckInit();  // at start-up: is there a run to go on with?
bool BattleIn_GetIn();      // there is, and it has not been taken up yet
void BattleIn_Check();      // the player wants to go on: opens the battle
void BattleIn_Restore();    // gives the new hero back what it had
void ChangeAddSkills();     // its skills alone
void BattleIn_UpdateIn();   // taken up
void BattleIn_DeInit();     // the run has ended, or the player gives it up

// --- reported by the battle ---
void BattleIn_Init();  // a run begins, or goes on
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
void BattleIn_UpdateFirstShop(std::vector<bool> bought);
void BattleIn_UpdatePotions(int id);
void BattleIn_AddEquip(const EquipOne& one);
void BattleIn_AddRebornSkill();
void BattleIn_AddRebornUI();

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
// Which life of this run is the next to buy, from 1. It outlives the game, as the run may.
int battleInrebornNumber();
void AddbattleInrebornNumber();
int BattleIn_GetRebornSkill();
int BattleIn_GetRebornUI();

std::string BattleInFile();  // of the account in use

// The part of it that lives as long as the player (local_save.h).
struct RunInProgress {
  std::optional<BattleInBase> record;
  int mode = 1001;    // BattleIn_Mode
  bool left = false;  // BattleIn_In: the record is still to be taken up
};

}  // namespace LocalSave
