#include "save/battle_in.h"

#include "core/game_mode.h"
#include "core/run_doors.h"
#include "engine/settings.h"
#include "save/doors.h"
#include "save/local_save.h"

namespace LocalSave {
namespace {

using core::Ask;

constexpr const char* kWanted = "challenge";                 // a run from the wanted board is played
constexpr const char* kRebornNumber = "BattleRebornNumber";

RunInProgress& Run() { return Player::Get().run; }

void Save() { Player::Get().thread.DoThreadSave(EThreadWriteType::eBattle); }

// Changes the record, if there is one, and has it written.
template <class F>
void Update(F&& change) {
  if (!Run().record) return;
  change(*Run().record);
  Save();
}

template <class T>
T Get(T BattleInBase::*member, T otherwise) {
  return Run().record ? (*Run().record).*member : otherwise;
}

bool HaveBattle(const BattleInBase& run) { return run.bHaveBattle && run.serveruserid == GetServerUserID(); }

// What belongs to a run goes; its owner, chapter, gold and kind of choice stay as they were.
void DeInit(BattleInBase& run) {
  engine::Settings::Get().SetInt(kRebornNumber, 1);
  BattleInBase idle;
  idle.serveruserid = run.serveruserid;
  idle.gold = run.gold;
  idle.leveluptype = run.leveluptype;
  idle.stage = run.stage;
  run = std::move(idle);
  Save();
}

void Load() {
  auto& [record, mode, left] = Run();
  if (record) return;
  mode = SaveExtra().battleinmode;
  if (mode != GameMode::eLevel) return;
  record.emplace();
  FileUtils::Get().GetXml(BattleInFile(), *record);
  if (record->firstshopbuy.size() < 2) record->firstshopbuy = {false, false};
  if (!HaveBattle(*record)) DeInit(*record);
}

}  // namespace

std::string BattleInFile() { return std::to_string(GetServerUserID()) + "-battle.txt"; }

// --- from one start of the game to the next ---

void BattleIn_CheckInit() {
  Load();
  // A run from the wanted board cannot go on: neither it nor its mark outlives the game.
  if (engine::Settings::Get().GetInt(kWanted) != 0) {
    engine::Settings::Get().SetInt(kWanted, 0);
    BattleIn_DeInit();
  }
  if (Run().record) Run().left = HaveBattle(*Run().record);
}

bool BattleIn_GetIn() {
  auto& [record, mode, left] = Run();
  if (GameLogic::Challenge()) {
    left = false;
  } else if (record && record->TmxID.empty()) {
    BattleIn_DeInit();
  }
  return left;
}

void BattleIn_Check() {
  if (Run().record && BattleIn_GetIn()) Ask<Battle>().GoOn(Run().mode);
}

void ChangeAddSkills() {
  if (!Run().record) return;
  BattleInBase run = *Run().record;  // the hero reports what it gets, into the record itself
  for (int id : run.skillids) Ask<Battle>().BattleInInitSkill(id);
  for (int id : run.learnskills) Ask<Battle>().LearnSkill(id);
}

void BattleIn_Restore() {
  if (!Run().record || !BattleIn_GetIn()) return;
  BattleInBase run = *Run().record;
  Battle& battle = Ask<Battle>();
  if (Run().mode == GameMode::eLevel) {
    for (int id : run.potions) battle.GetOnePotion(id);
  }
  ChangeAddSkills();
  for (int id : run.goodids) battle.BattleInGetGoods(id);
  for (const EquipOne& one : run.equips) battle.AddEquipInternal(one);
  battle.SetCurrentExpLevel(run.exp, run.level);
  int64_t most = battle.MaxHP();
  if (run.hp > 0 && run.hp < most) battle.ChangeHPMust(run.hp - most);
}

void BattleIn_UpdateIn() { Run().left = false; }

void BattleIn_DeInit() {
  if (Run().record) DeInit(*Run().record);
  Run().left = false;
}

// --- reported by the battle ---

void BattleIn_Init() {
  Load();
  if (!Run().record) return;
  BattleInBase& run = *Run().record;
  int mode = Ask<core::RunState>().GetMode();
  if (mode == GameMode::eLevel) {
    if (run.serveruserid != GetServerUserID()) DeInit(run);
    run.serveruserid = GetServerUserID();
    Run().mode = SaveExtra().battleinmode = mode;
    SaveExtra().Refresh();
  }
  BattleIn_SetHaveBattle(mode == GameMode::eLevel);
}

void BattleIn_SetHaveBattle(bool have) {
  Update([&](auto& run) { run.bHaveBattle = have; });
}
void BattleIn_UpdateGoldTurn() {
  Update([](auto& run) { run.bGoldTurn = true; });
}
void BattleIn_UpdateExp(float exp) {
  Update([&](auto& run) { run.exp = exp; });
}
void BattleIn_UpdateLevel(int level) {
  Update([&](auto& run) { run.level = level; });
}
void BattleIn_UpdateGold(float gold) {
  Update([&](auto& run) { run.gold = gold; });
}
void BattleIn_UpdateHP(int64_t hp) {
  Update([&](auto& run) { run.hp = hp; });
}
void BattleIn_UpdateStage() {
  Update([](auto& run) { run.stage = Ask<core::RunState>().Level_CurrentStage(); });
}
void BattleIn_UpdateRoomID(int id) {
  Update([&](auto& run) { run.RoomID = id; });
}
void BattleIn_UpdateResourcesID(int id) {
  Update([&](auto& run) { run.ResourcesID = id; });
}
void BattleIn_UpdateTmxID(const std::string& id) {
  Update([&](auto& run) { run.TmxID = id; });
}
void BattleIn_UpdateSkill(int id) {
  Update([&](auto& run) { run.skillids.push_back(id); });
}
void BattleIn_UpdateGood(int id) {
  Update([&](auto& run) { run.goodids.push_back(id); });
}
void BattleIn_UpdateLearnSkill(int id) {
  Update([&](auto& run) { run.learnskills.push_back(id); });
}
void BattleIn_UpdateLevelUpSkills(int type, std::optional<std::vector<int>> skills) {
  Update([&](auto& run) {
    run.leveluptype = type;
    run.levelupskills = std::move(skills);
  });
}
void BattleIn_UpdateFirstShop(std::vector<bool> bought) {
  Update([&](auto& run) { run.firstshopbuy = std::move(bought); });
}
void BattleIn_UpdatePotions(int id) {
  Update([&](auto& run) { run.potions.push_back(id); });
}
void BattleIn_AddEquip(const EquipOne& one) {
  Update([&](auto& run) { run.equips.push_back(one); });
}
void BattleIn_AddRebornSkill() {
  Update([](auto& run) { ++run.reborn_skill_count; });
}
void BattleIn_AddRebornUI() {
  Update([](auto& run) { ++run.reborn_ui_count; });
}

// --- asked by the battle ---

bool BattleIn_GetGoldTurn() { return Get(&BattleInBase::bGoldTurn, true); }
float BattleIn_GetExp() { return Get(&BattleInBase::exp, 0.0f); }
float BattleIn_GetGold() { return Get(&BattleInBase::gold, 0.0f); }
int BattleIn_GetLevel() { return Get(&BattleInBase::level, 1); }
int64_t BattleIn_GetHP() { return Get(&BattleInBase::hp, int64_t(0)); }
int BattleIn_GetRoomID() { return Get(&BattleInBase::RoomID, 0); }
int BattleIn_GetResourcesID() { return Get(&BattleInBase::ResourcesID, 1); }
std::string BattleIn_GetTmxID() { return Get(&BattleInBase::TmxID, std::string()); }
std::vector<int> BattleIn_GetLevelUpSkills() {
  return Get(&BattleInBase::levelupskills, {}).value_or(std::vector<int>());
}
int BattleIn_GetLevelUpType() { return Get(&BattleInBase::leveluptype, 0); }
std::vector<bool> BattleIn_GetFirstShop() { return Get(&BattleInBase::firstshopbuy, {false, false}); }
std::vector<int> BattleIn_GetPotions() { return Get(&BattleInBase::potions, {}); }
std::vector<int> BattleIn_GetGoods() { return Get(&BattleInBase::goodids, {}); }
int battleInrebornNumber() { return engine::Settings::Get().GetInt(kRebornNumber, 1); }
void AddbattleInrebornNumber() { engine::Settings::Get().SetInt(kRebornNumber, battleInrebornNumber() + 1); }
int BattleIn_GetRebornSkill() { return Get(&BattleInBase::reborn_skill_count, 0); }
int BattleIn_GetRebornUI() { return Get(&BattleInBase::reborn_ui_count, 0); }

}  // namespace LocalSave
