#include "save/battle_in.h"

#include "core/game_mode.h"
#include "core/lists.h"
#include "core/run_doors.h"
#include "engine/settings.h"
#include "save/doors.h"
#include "save/local_save.h"

namespace LocalSave {
namespace {

using core::Ask;

constexpr const char* kWanted = "challenge";                 // a run from the wanted board is played
constexpr const char* kRebornNumber = "BattleRebornNumber";  // where older records left it
constexpr const char* kEntrance = "firstroom";
constexpr int kLevelUp = 0;  // a kind of choice

RunInProgress& Run() { return Player::Get().run; }

void Save() { Player::Get().thread.DoThreadSave(EThreadWriteType::eBattle); }

// Changes the record, if there is one, and has it written.
template <class F>
void Update(F&& change) {
  if (!Run().record) return;
  change(*Run().record);
  Save();
}

// What is told again as it was costs no write, and puts none off.
template <class T>
void Set(T BattleInBase::*member, const T& value) {
  if (Run().record && !((*Run().record).*member == value)) Update([&](auto& run) { run.*member = value; });
}

// The same for what the hero gets: whoever has given it is not to give it again when the run is taken up.
template <class F>
void Gain(F&& change) {
  Update([&](BattleInBase& run) {
    change(run);
    core::EraseFirst(run.figures, std::exchange(Run().met, {}));
  });
}

// A hero that is restored, or that changes its form, learns again what it knows.
void AddOnce(std::vector<int>& list, int id) {
  if (std::find(list.begin(), list.end(), id) == list.end()) list.push_back(id);
}

template <class T>
T Get(T BattleInBase::*member, T otherwise) {
  return Run().record ? (*Run().record).*member : otherwise;
}

// One that began before the first login has nobody's number.
bool Mine(const BattleInBase& run) { return run.serveruserid == GetServerUserID() || run.serveruserid == 0; }
bool HaveBattle(const BattleInBase& run) { return run.bHaveBattle && Mine(run); }
bool Ended(const BattleInBase& run) { return !run.bHaveBattle && !run.TmxID.empty() && Mine(run); }

// Nothing has happened in it: to begin it is the same as to go on with it.
bool JustBegun(const BattleInBase& run) {
  return run.RoomID == 0 && run.skillids.empty() && run.learnskills.empty() && run.goodids.empty() &&
         run.potions.empty() && !run.levelupskills && !run.bGoldTurn && run.gold == 0;
}

// What belongs to a run goes; its owner, chapter, gold and kind of choice stay as they were.
void DeInit(BattleInBase& run) {
  BattleInBase idle;
  idle.battleInrebornNumber = 1;
  idle.serveruserid = run.serveruserid;
  idle.gold = run.gold;
  idle.leveluptype = run.leveluptype;
  idle.stage = run.stage;
  run = std::move(idle);
  Save();
}

void Load() {
  auto& [record, mode, left, met] = Run();
  if (record) return;
  mode = SaveExtra().battleinmode;
  if (mode != GameMode::eLevel) return;
  record.emplace();
  FileUtils::Get().GetXml(BattleInFile(), *record);
  if (record->firstshopbuy.size() < 2) record->firstshopbuy = {false, false};
  if (!HaveBattle(*record) && !Ended(*record)) DeInit(*record);
}

}  // namespace

std::string BattleInFile() { return std::to_string(GetServerUserID()) + "-battle.txt"; }

// --- from one start of the game to the next ---

void BattleIn_CheckInit() {
  Load();
  // A run from the wanted board cannot go on: its mark does not outlive the game. With its boss beaten it has ended.
  if (engine::Settings::Get().GetInt(kWanted) != 0 || mPaidRun().price.hunt) {
    engine::Settings::Get().SetInt(kWanted, 0);
    if (BattleIn_GetRoomID() > 0) BattleIn_SetHaveBattle(false);
    if (!BattleIn_GetEnded()) BattleIn_DeInit();
  }
  if (Run().record) Run().left = HaveBattle(*Run().record);
}

bool BattleIn_GetIn() {
  auto& [record, mode, left, met] = Run();
  if (GameLogic::Challenge()) {
    left = false;
  } else if (left && record && record->TmxID.empty()) {
    BattleIn_DeInit();
  }
  return left;
}

void BattleIn_Check() {
  if (!Run().record || !BattleIn_GetIn()) return;
  if (JustBegun(*Run().record)) Run().left = false;
  Ask<Battle>().GoOn(Run().mode);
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
  // Levels whose skill was not chosen yet are gained again once the hero stands in its room.
  int chosen = BattleIn_GetChosen();
  battle.SetCurrentExpLevel(chosen < run.level ? 0 : run.exp, chosen);
  int64_t most = battle.MaxHP();
  if (run.hp > 0 && run.hp < most) battle.ChangeHPMust(run.hp - most);
}

void BattleIn_UpdateIn() { Run().left = false; }

void BattleIn_DeInit() {
  if (Run().record) DeInit(*Run().record);
  Run().left = false;
}

const BattleInBase* BattleIn_GetLeft() { return Run().left && Run().record ? &*Run().record : nullptr; }
const BattleInBase* BattleIn_GetEnded() { return Run().record && Ended(*Run().record) ? &*Run().record : nullptr; }

// --- reported by the battle ---

void BattleIn_Begin() {
  mPaidRun().Over();
  BattleIn_DeInit();
  BattleIn_Init();
  BattleIn_UpdateStage();
  BattleIn_UpdateGold(0);
  BattleIn_UpdateTmxID(kEntrance);
}

void BattleIn_Init() {
  Load();
  if (!Run().record) return;
  BattleInBase& run = *Run().record;
  int mode = Ask<core::RunState>().GetMode();
  if (mode == GameMode::eLevel) {
    if (!Mine(run)) DeInit(run);
    run.serveruserid = GetServerUserID();
    Run().mode = SaveExtra().battleinmode = mode;
    SaveExtra().Refresh();
  }
  run.chosen = BattleIn_GetChosen();
  BattleIn_SetHaveBattle(mode == GameMode::eLevel);
}

void BattleIn_SetHaveBattle(bool have) { Set(&BattleInBase::bHaveBattle, have); }
void BattleIn_UpdateGoldTurn() { Set(&BattleInBase::bGoldTurn, true); }
void BattleIn_UpdateExp(float exp) { Set(&BattleInBase::exp, exp); }
void BattleIn_UpdateLevel(int level) { Set(&BattleInBase::level, level); }
void BattleIn_UpdateGold(float gold) { Set(&BattleInBase::gold, gold); }
void BattleIn_UpdateHP(int64_t hp) { Set(&BattleInBase::hp, hp); }
void BattleIn_UpdateStage() { Set(&BattleInBase::stage, Ask<core::RunState>().Level_CurrentStage()); }
void BattleIn_UpdateRoomID(int id) { Set(&BattleInBase::RoomID, id); }
void BattleIn_UpdateResourcesID(int id) { Set(&BattleInBase::ResourcesID, id); }
void BattleIn_UpdateTmxID(const std::string& id) { Set(&BattleInBase::TmxID, id); }
void BattleIn_UpdateSkill(int id) {
  Gain([&](auto& run) { AddOnce(run.skillids, id); });
}
void BattleIn_UpdateGood(int id) {
  Gain([&](auto& run) { run.goodids.push_back(id); });
}
void BattleIn_UpdateLearnSkill(int id) {
  Gain([&](auto& run) { AddOnce(run.learnskills, id); });
}
void BattleIn_UpdateLevelUpSkills(int type, std::optional<std::vector<int>> skills) {
  Update([&](auto& run) {
    bool made = run.levelupskills && !skills && run.leveluptype == kLevelUp;
    if (made && run.chosen > 0) ++run.chosen;
    run.leveluptype = type;
    run.levelupskills = std::move(skills);
  });
}
void BattleIn_ForgetOffer() {
  Update([](auto& run) { run.levelupskills.reset(); });
}
void BattleIn_UpdateFirstShop(std::vector<bool> bought) {
  Update([&](auto& run) { run.firstshopbuy = std::move(bought); });
}
void BattleIn_UpdatePotions(int id) {
  Update([&](auto& run) { run.potions.push_back(id); });
}
void BattleIn_AddEquip(const EquipOne& one) {
  Gain([&](auto& run) { run.equips.push_back(one); });
}
void BattleIn_AddRebornSkill() {
  Update([](auto& run) { ++run.reborn_skill_count; });
}
void BattleIn_AddRebornUI() {
  Update([](auto& run) { ++run.reborn_ui_count; });
}
void BattleIn_UpdateEnd(int layer, int rewardtype) {
  Set(&BattleInBase::layer, layer);
  Set(&BattleInBase::rewardtype, rewardtype);
}
void BattleIn_UpdateFigures(const std::vector<RoomFigure>& waiting) { Set(&BattleInBase::figures, waiting); }
void BattleIn_UpdateMerchant() { Set(&BattleInBase::merchant, true); }
void BattleIn_Meet(const RoomFigure& figure) { Run().met = figure; }
void BattleIn_Take() {
  Gain([](auto&) {});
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
int BattleIn_GetChosen() {
  int level = BattleIn_GetLevel(), chosen = Get(&BattleInBase::chosen, 0);
  return chosen > 0 ? std::min(chosen, level) : level;
}
std::vector<RoomFigure> BattleIn_GetFigures() { return Get(&BattleInBase::figures, {}); }
bool BattleIn_GetMerchant() { return Get(&BattleInBase::merchant, false); }
int battleInrebornNumber() {
  int number = Get(&BattleInBase::battleInrebornNumber, 1);
  return number > 0 ? number : engine::Settings::Get().GetInt(kRebornNumber, 1);
}
void AddbattleInrebornNumber() {
  Update([](auto& run) { run.battleInrebornNumber = battleInrebornNumber() + 1; });
}
int BattleIn_GetRebornSkill() { return Get(&BattleInBase::reborn_skill_count, 0); }
int BattleIn_GetRebornUI() { return Get(&BattleInBase::reborn_ui_count, 0); }

}  // namespace LocalSave
