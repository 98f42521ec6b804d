/*
 * Keeps one run's state in two lifetimes. Mode, source, chapter and activity are choices that
 * stand until they are changed, while everything in now_ is replaced as a whole by Reset and
 * PutBack, so a new field there needs no clearing of its own. Reset then fills now_ again from the
 * kept record when a run goes on. The activity id leads to its table row, and from that row
 * Challenge_Init makes the challenge whose rules the battle reads.
 */
#include "battle/battle_module_data.h"

#include "battle/battle_hub.h"
#include "battle/doors.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/debugger.h"
#include "core/notify_const.h"
#include "core/report.h"
#include "core/run_doors.h"
#include "core/updater.h"
#include "engine/numbers.h"
#include "engine/settings.h"
#include "save/battle_in.h"
#include "save/doors.h"
#include "save/equips.h"
#include "save/extra.h"
#include "save/local_save.h"
#include "save/stage.h"
#include "tables/activities.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "ui/window_ui.h"

using core::Ask;
using core::Reported;
using LocalSave::Tours;
using Vyx::Util::Updater;

namespace {

constexpr const char* kChosenChapter = "Level_CurrentStage_Local";
constexpr const char* kWanted = "challenge";  // the wanted board's own mark of its run
// An ordinary number, not a special case: UseReborn counts down from it, and GetCanReborn only
// asks whether anything is left.
constexpr int kEndless = 9999;                // revivals in a chapter

int Sum(const std::map<int, int>& counts) {
  int sum = 0;
  for (auto& [id, count] : counts) sum += count;
  return sum;
}
// Looks with find, since operator[] would add an entry for an id that was never counted.
int Of(const std::map<int, int>& counts, int id) {
  auto found = counts.find(id);
  return found == counts.end() ? 0 : found->second;
}

}  // namespace

// SetMode makes mModeData_, which ModeData and the attribute getters use without asking whether it
// is there.
BattleModuleData::BattleModuleData() { SetMode(GameMode::eLevel, BattleSource::eWorld); }
BattleModuleData::~BattleModuleData() = default;

// --- from one run to the next ---

// An earlier run, or one that was only looked at, must not reach into this one.
void BattleModuleData::Prepare() {
  if (mMode_ != GameMode::eLevel) BattleHub::Get().challenge = false;
  if (Ask<battle::Guide>().GetNeedGuide()) SetLevel_CurrentStage(1);  // whatever was chosen before a save was lost
  // The id has to go together with the challenge: Reset hands activeid_ to Challenge_Init, so one
  // left over would bring the old challenge into a chapter run.
  if (mMode_ == GameMode::eLevel) {
    activeid_ = 0;
    Challenge_DeInit();
  }
  if (!GameLogic::Challenge()) engine::Settings::Get().SetInt(kWanted, 0);
  if (mMode_ != GameMode::eLevel || !LocalSave::BattleIn_GetIn()) LocalSave::BattleIn_DeInit();
}

// A run that goes on gets back only gold, layer and reward type here; counts, diamonds and the
// first shop start afresh, and the clock starts now. Outside level mode the revivals stay at 0
// until SetRebornCount.
void BattleModuleData::Reset() {
  bool goesOn = LocalSave::BattleIn_GetIn();
  now_ = {};
  now_.game_starttime = Updater::AliveTime();
  if (const auto& record = LocalSave::Player::Get().run.record; goesOn && record) TakeFrom(*record);
  if (mMode_ == GameMode::eLevel) {
    now_.mRebornCount = kEndless;
    auto* chapter = Tables().Stage_Level_stagechapter().GetBeanByChapter(Level_CurrentStage());
    // With DropAddProb 30 and DropAddCond {5, 10}, a draw below 30 sets reward_layer to Random(5,
    // 10); otherwise it stays -1. A reversed pair such as {8, 3} draws Random(8, 8).
    if (chapter && chapter->DropAddProb >= 1 && GameLogic::Random(0, 100) < chapter->DropAddProb &&
        chapter->DropAddCond.size() == 2) {
      int first = chapter->DropAddCond[0];
      now_.reward_layer = GameLogic::Random(first, std::max(first, chapter->DropAddCond[1]));
    }
  }
  Challenge_Init(activeid_);
}

void BattleModuleData::TakeFrom(const LocalSave::BattleInBase& run) {
  now_.gold = run.gold;
  // The rooms before the recorded one count as passed: layer 4 with RoomID 7 gives 6. The 0
  // catches RoomID 0, which would give -1.
  now_.layer = std::max({run.layer, run.RoomID - 1, 0});
  now_.mRewardType = TurnTableType(run.rewardtype);
}

// PutBack comes first because it empties now_. The equipment goes through AddEquipInternal, so it
// is not written into a record again. bWin must be set, as a fresh now_ says true.
void BattleModuleData::Recall(const LocalSave::BattleInBase& ended) {
  PutBack();
  if (ended.stage > 0) SetLevel_CurrentStage(ended.stage);
  TakeFrom(ended);
  for (const LocalSave::EquipOne& one : ended.equips) AddEquipInternal(one);
  now_.bWin = false;
}

void BattleModuleData::PutBack() {
  activeid_ = 0;
  Challenge_DeInit();
  SetMode(GameMode::eLevel, BattleSource::eWorld);
  LeaveRooms();
  now_ = {};
  BossID = 0;
  BattleHub::Get().challenge = false;
  engine::Settings::Get().SetInt(kWanted, 0);
  Ask<battle::Guide>().ForgetBossInfo();
  Ask<battle::Transformation>().ClearEnergy();
  // Called last, so that listeners find the run already put back.
  OnPutBack();
}

// --- which run ---

void BattleModuleData::SetMode(int mode, BattleSource source) {
  mMode_ = mode;
  mEnterSource_ = source;
  // The source decides as well: a challenge mode entered from the world still takes its attributes
  // from GameModeLevel. The old object dies here, and with it any reference that ModeData gave
  // out.
  if (mode != GameMode::eLevel && source != BattleSource::eWorld) {
    mModeData_ = std::make_unique<GameModeGold1>();
  } else {
    mModeData_ = std::make_unique<GameModeLevel>();
  }
}

int BattleModuleData::Level_CurrentStage() const {
  if (mLevel_CurrentStage_ == 0) mLevel_CurrentStage_ = engine::Settings::Get().GetInt(kChosenChapter, 1);
  // The choice is lowered to what is open: 12 in the settings with stage 9 reached gives 9, which
  // is remembered while the settings keep 12. The clamp needs at least one chapter in the table.
  int open = std::clamp(LocalSave::Stage_GetStage(), 1, Tables().Stage_Level_stagechapter().GetMaxChapter());
  return mLevel_CurrentStage_ = std::min(mLevel_CurrentStage_, open);
}
void BattleModuleData::SetLevel_CurrentStage(int value) {
  // A chapter that exists but is not open yet is stored all the same; Level_CurrentStage lowers it
  // when it is read.
  if (value < 1 || value > Tables().Stage_Level_stagechapter().GetMaxChapter()) return;
  mLevel_CurrentStage_ = value;
  engine::Settings::Get().SetInt(kChosenChapter, value);
  WindowUI::SendNotification(NotifyConst::MainUI::LayerUpdate);
}
void BattleModuleData::InitState() {
  if (!engine::Settings::Get().Has(kChosenChapter)) SetLevel_CurrentStage(LocalSave::Stage_GetStage());
}

// --- where the hero is ---

void BattleModuleData::EnterRoom(int room) {
  room_ = room;
  // AddBossMaxHP adds up, so hit points left from the last room would otherwise stay in the bar.
  BossHPClear();
}

void BattleModuleData::SetLayer(int layer) {
  now_.layer = layer;
  // The layer itself is set in every mode; only the saved counts below are kept for ordinary
  // chapter runs.
  if (Ask<battle::Guide>().GetNeedGuide() || mMode_ != GameMode::eLevel || GameLogic::Challenge()) return;
  LocalSave::LocalSaveExtra& extra = LocalSave::SaveExtra();
  if (Ask<Tours>().Process(Tours::Equipment) == Tours::Idle && LocalSave::GetHaveEquips(true).size() == 1) {
    extra.AddEquipAllLayer();
  }
  extra.AddLayerCount(Level_CurrentStage(), layer);
}

int BattleModuleData::GetGameTime() const { return engine::ToInt(Updater::AliveTime() - now_.game_starttime); }

// --- collected ---

void BattleModuleData::AddGold(float value) {
  now_.gold += value;
  // Sends what was added, not the new sum.
  WindowUI::SendNotification(NotifyConst::BATTLE_GET_GOLD, value);
}

void BattleModuleData::AddEquip(const LocalSave::EquipOne& one) {
  AddEquipInternal(one);
  LocalSave::BattleIn_AddEquip(one);
}
// Pieces that do not stack go to the end, a new stack to the front. After piece A, three of B and
// two more of B the list is B with 5, then A.
void BattleModuleData::AddEquipInternal(const LocalSave::EquipOne& one) {
  Debugger::LogFormat("addequip {0}", one.EquipID);
  auto& list = now_.mEquips;
  if (!one.Overlying()) return list.push_back(one);
  auto same = std::find_if(list.begin(), list.end(), [&](auto& other) { return other.EquipID == one.EquipID; });
  if (same == list.end()) {
    list.insert(list.begin(), one);
  } else {
    LocalSave::AddTo(same->Count, one.Count);
  }
}

// --- bosses ---

float BattleModuleData::GetBossHPPercent() const {
  return now_.BossMaxHP == 0 ? 0 : float(now_.BossCurrentHP) / float(now_.BossMaxHP);
}
void BattleModuleData::AddBossMaxHP(int64_t hp) {
  // A boss joins with full health, so the bar can rise: 400 of 1000 and a new 500 make 900 of
  // 1500, from 0.4 to 0.6.
  now_.BossMaxHP += hp;
  now_.BossCurrentHP += hp;
  WindowUI::SendNotification(NotifyConst::BATTLE_UI_BOSSHP_UPDATE, GetBossHPPercent());
}
void BattleModuleData::BossChangeHP(int64_t change) {
  now_.BossCurrentHP += change;
  WindowUI::SendNotification(NotifyConst::BATTLE_UI_BOSSHP_UPDATE, GetBossHPPercent());
  // Cleared after the message, so windows get the last fraction, which can be below 0: -700 on 600
  // of 1000 sends -0.1. The next boss then starts from an empty bar.
  if (now_.BossCurrentHP <= 0) BossHPClear();
}

// --- counted ---

int BattleModuleData::GetHittedCount() const { return Sum(now_.hittedcounts); }
int BattleModuleData::GetHittedCount(int layer) const {
  int sum = 0;
  // Hits counted under room 0 are left out here but are in the full sum: {0: 1, 1: 2, 3: 4} gives
  // 2 up to layer 2, and 7 in all.
  for (auto& [room, count] : now_.hittedcounts) sum += room >= 1 && room <= layer ? count : 0;
  return sum;
}
int BattleModuleData::GetKillMonsters() const { return Sum(now_.killmonsters); }
int BattleModuleData::GetKillBoss() const { return Sum(now_.killboss); }
int BattleModuleData::GetKillMonsters(int entityid) const { return Of(now_.killmonsters, entityid); }
int BattleModuleData::GetKillBoss(int entityid) const { return Of(now_.killboss, entityid); }

// --- the first shop ---

bool BattleModuleData::GetFirstShopBuy(int index) const {
  const auto& bought = now_.mFirstShopBuy;
  if (index >= 0 && size_t(index) < bought.size()) return bought[size_t(index)];
  Reported("BattleModuleData_Shop", "GetFirstShopBuy index = {0} is out range. mFirstShopBuy.Count = {1}", index,
           bought.size());
  // An offer that does not exist counts as bought, so a caller that asks first will not sell it.
  return true;
}
void BattleModuleData::SetFirstShopBuy(int index) {
  auto& bought = now_.mFirstShopBuy;
  if (index >= 0 && size_t(index) < bought.size()) {
    bought[size_t(index)] = true;
  } else {
    Reported("BattleModuleData_Shop", "SetFirstShopBuy index = {0} is out range. mFirstShopBuy.Count = {1}", index,
             bought.size());
  }
}

// --- activities ---

const TableTool::Stage_Level_activity* BattleModuleData::ActiveData() const {
  if (auto* row = Tables().Stage_Level_activity().GetBeanById(activeid_)) return row;
  return Reported("BattleModuleData_Active", "ActiveData [{0}] is null", activeid_);
}
const TableTool::Stage_Level_activitylevel* BattleModuleData::GetActiveLevelData(int layer) const {
  if (auto* row = Tables().Stage_Level_activitylevel().GetRoom(activeid_, layer)) return row;
  // Needed only for the text of the report; if the activity is missing too, that is reported as
  // well.
  auto* activity = ActiveData();
  return Reported("BattleModuleData_Active", "ActiveLevelData [{0}{1:D3}] is null",
                  activity ? activity->StageLevel : std::string(), layer);
}

// --- the challenge ---

void BattleModuleData::Challenge_Init(int id) {
  // Dropped before anything is checked, so each early return leaves no challenge behind.
  Challenge_DeInit();
  if (id == 0) return;
  activeid_ = id;
  auto* row = ActiveData();
  if (!row) return;
  if (row->Args.empty()) {  // as in the gold and the chest mode
    if (row->GetMode() >= GameMode::eChallenge101) {
      Reported("BattleModuleData", "InitChallengeData args length == 0.");
    }
    return;
  }
  // The number stands before the first colon: "105:3" gives 105. Without a colon the whole text is
  // read, and what is no number gives 0.
  std::string_view mode = row->Args[0];
  mChallenge_ = Ask<battle::Challenges>().Make(engine::ParseNumber<int>(mode.substr(0, mode.find(':')), 0));
  if (mChallenge_) mChallenge_->Init(*row);
}

void BattleModuleData::Challenge_UpdateMode(int id, BattleSource source) {
  // Has to come first, since it sets the id by which ActiveData finds the row. A missing row
  // leaves the mode at eNone.
  Challenge_Init(id);
  auto* row = ActiveData();
  SetMode(row ? row->GetMode() : GameMode::eNone, source);
}

bool BattleModuleData::Challenge_ismainchallenge() const {
  return mChallenge_ && mEnterSource_ == BattleSource::eWorld;
}

const battle::ChallengeRules& BattleModuleData::Rules() const {
  static const battle::ChallengeRules none;
  // Callers need not ask whether there is a challenge, but must not keep the reference: it ends
  // with the challenge.
  return mChallenge_ ? mChallenge_->rules : none;
}
