// The run that is chosen or played: its mode and chapter, how far the hero is, what it has collected, what is left of
// the bosses, and what a challenge changes. There is one; it outlives the runs.
//
//   BattleModuleData& run = BattleModuleData::Get();
//   run.SetMode(GameMode::eLevel, BattleSource::eWorld);   // chosen
//   run.Prepare();                                         // the battle window opens: what this mode does not use goes
//   run.Reset();                                           // the battle begins
//   run.PutBack();                                         // the battle window has closed, whatever closed it
#pragma once

#include <map>
#include <memory>
#include <optional>

#include "battle/challenge.h"
#include "battle/doors.h"
#include "battle/game_mode_base.h"
#include "core/game_mode.h"
#include "core/run_doors.h"
#include "engine/callback.h"
#include "engine/service.h"
#include "save/equip_one.h"

struct RunPrize;
enum class HitSourceType;
namespace LocalSave {
struct BattleInBase;
}
namespace TableTool {
struct Stage_Level_activitylevel;
}

enum class BattleSource { eWorld, eActivity, eChallenge, eMatch };  // where a run was entered from

enum class TurnTableType {
  eInvalid,
  ExpBig,
  ExpSmall,
  PlayerSkill,
  EventSkill,
  HPAdd,
  Empty,
  BigEquip,
  SmallEquip,
  Boss,
  Hitted,
  Gold,
  Diamond,
  Get,
  Reward_Gold2,
  Reward_Gold3,
  Reward_Item2,
  Reward_Item3,
  Reward_All2,
  Reward_All3,
};

class BattleModuleData final : public engine::Service<BattleModuleData>, core::Answers<core::RunState> {
 public:
  BattleModuleData();
  ~BattleModuleData();

  // --- from one run to the next ---
  void Prepare();
  void Reset();
  void PutBack();
  void Recall(const LocalSave::BattleInBase& ended);  // one of an earlier start, whose prize is still to be paid
  engine::CallbackList<void()> OnPutBack;             // for whoever else keeps something of a run

  // --- which run ---
  void SetMode(int mode, BattleSource source);  // GameMode
  int GetMode() const override { return mMode_; }
  BattleSource GetSource() const { return mEnterSource_; }
  const GameModeBase& ModeData() const { return *mModeData_; }
  int Level_CurrentStage() const override;         // the chosen chapter, of those that are open
  void SetLevel_CurrentStage(int value) override;  // nothing for one that does not exist
  void InitState() override;                       // the highest open chapter, if none was ever chosen
  static bool IsHeroMode(int stageid) { return stageid > 10; }
  bool IsHeroMode() const { return IsHeroMode(Level_CurrentStage()); }

  // --- where the hero is ---
  void EnterRoom(int room);  // its number; none before the first and after the last
  void LeaveRooms() { room_ = kNoRoom; }
  bool HasRooms() const override { return room_ != kNoRoom; }
  int GetCurrentRoomID() const override { return HasRooms() ? room_ : 0; }
  void SetLayer(int layer);  // touched the door of this room
  int GetLayer() const override { return now_.layer; }
  int GetGameTime() const;  // seconds since the run began
  std::vector<std::string> GetMonsterTmxAttributes() const { return mModeData_->GetMonsterTmxAttributes(); }
  std::vector<std::string> GetMapAttributes() const override { return mModeData_->GetMapAttributes(); }
  int64_t GetMapStandardDefence() const override { return mModeData_->GetMapStandardDefence(); }

  // --- collected ---
  void AddGold(float value);
  float GetGold() const { return now_.gold; }
  void AddDiamond(int64_t value) { now_.diamond += value; }
  int64_t GetDiamond() const { return now_.diamond; }
  void AddEquip(const LocalSave::EquipOne& one);          // also to the record of the run
  void AddEquipInternal(const LocalSave::EquipOne& one);  // stacks of one kind become one
  const std::vector<LocalSave::EquipOne>& GetEquips() const { return now_.mEquips; }
  void SetRewardType(TurnTableType type) { now_.mRewardType = type; }  // multiplies gold or equipment at the end
  TurnTableType GetRewardType() const { return now_.mRewardType; }
  int GetRewardLayer() const { return now_.reward_layer; }  // the room of an extra drop, or -1

  // --- revivals, and the end ---
  void SetRebornCount(int count) { now_.mRebornCount = count; }
  int GetRebornCount() const { return now_.mRebornCount; }
  bool GetCanReborn() const { return now_.mRebornCount > 0; }
  void UseReborn() { --now_.mRebornCount; }
  void SetWin(bool win) { now_.bWin = win; }
  bool Win() const { return now_.bWin; }
  // What the run has paid; none before its end. See modes/run_prize.h.
  const std::shared_ptr<const RunPrize>& Prize() const { return now_.prize; }
  void SetPrize(std::shared_ptr<const RunPrize> prize) { now_.prize = std::move(prize); }

  // --- bosses: all of a room share one bar ---
  int BossID = 0;  // whose name the bar shows
  void AddBossMaxHP(int64_t hp);
  void BossChangeHP(int64_t change);
  float GetBossHPPercent() const;  // a fraction
  int64_t GetBossCurrentHP() const { return now_.BossCurrentHP; }
  int64_t GetBossMaxHP() const { return now_.BossMaxHP; }
  void BossHPClear() { now_.BossMaxHP = now_.BossCurrentHP = 0; }

  // --- what has hurt the hero last ---
  void SetHurtBy(HitSourceType what) { now_.hurtBy = what; }
  std::optional<HitSourceType> HurtBy() const { return now_.hurtBy; }

  // --- counted ---
  void AddHittedCount(int roomid) { ++now_.hittedcounts[roomid]; }
  int GetHittedCount() const;
  int GetHittedCount(int layer) const;  // in the rooms from 1 to this one
  void AddKillMonsters(int entityid) { ++now_.killmonsters[entityid]; }
  void AddKillBoss(int entityid) { ++now_.killboss[entityid]; }
  int GetKillMonsters() const;
  int GetKillBoss() const;
  int GetKillMonsters(int entityid) const;
  int GetKillBoss(int entityid) const;
  void Battle_ad_use() { ++now_.battle_ad_use_count; }

  // --- the first shop: two offers ---
  bool GetFirstShopBuy(int index) const;
  void SetFirstShopBuy(int index);

  // --- activities ---
  int ActiveID() const override { return activeid_; }
  void SetActiveID(int id) { activeid_ = id; }
  // None, and a report, when there is no such row. Without a layer that of the current room.
  const TableTool::Stage_Level_activity* ActiveData() const;
  const TableTool::Stage_Level_activitylevel* GetActiveLevelData(int layer) const;
  const TableTool::Stage_Level_activitylevel* ActiveLevelData() const { return GetActiveLevelData(GetCurrentRoomID()); }

  // --- the challenge ---
  void Challenge_Init(int id);  // that of the activity; 0: none
  void Challenge_DeInit() { mChallenge_.reset(); }
  void Challenge_UpdateMode(int id, BattleSource source = BattleSource::eActivity);  // and chooses its mode
  void Challenge_MainUpdateMode(int id) { Challenge_UpdateMode(id, BattleSource::eWorld); }
  bool Challenge_ismainchallenge() const override;
  battle::Challenge* GetChallenge() const { return mChallenge_.get(); }  // or none
  void SetChallenge(engine::Own<battle::Challenge> challenge) { mChallenge_ = std::move(challenge); }
  // What it changes; as usual without one.
  const battle::ChallengeRules& Rules() const;
  void Challenge_MonsterDead() {
    if (mChallenge_) mChallenge_->MonsterDead();
  }

 private:
  static constexpr int kNoRoom = -1;
  void TakeFrom(const LocalSave::BattleInBase& run);

  int mMode_ = GameMode::eLevel;
  BattleSource mEnterSource_ = BattleSource::eWorld;
  std::unique_ptr<GameModeBase> mModeData_;
  mutable int mLevel_CurrentStage_ = 0;  // 0: not read yet
  int activeid_ = 0;
  engine::Own<battle::Challenge> mChallenge_;
  int room_ = kNoRoom;

  // What one run has brought: all of it is new in the next.
  struct Played {
    int layer = 0;
    float game_starttime = 0;
    float gold = 0;
    int64_t diamond = 0;
    std::vector<LocalSave::EquipOne> mEquips;
    TurnTableType mRewardType = TurnTableType::eInvalid;
    int reward_layer = -1;
    int mRebornCount = 0;
    bool bWin = true;
    std::shared_ptr<const RunPrize> prize;
    int64_t BossMaxHP = 0, BossCurrentHP = 0;
    std::map<int, int> hittedcounts, killmonsters, killboss;
    int battle_ad_use_count = 0;
    std::optional<HitSourceType> hurtBy;
    std::vector<bool> mFirstShopBuy = std::vector<bool>(2);
  } now_;
};
