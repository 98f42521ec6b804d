// Everything the player owns and has reached.
//
// Each store has a header of its own with its record and its operations; code that uses one includes only that. Changes
// are made at once in memory, on the main thread, and reach the disk by themselves (save_thread.h).
#pragma once

#include "core/ask.h"
#include "save/achieve.h"
#include "save/activity.h"
#include "save/battle_in.h"
#include "save/cards.h"
#include "save/challenges.h"
#include "save/daily_tasks.h"
#include "save/equips.h"
#include "save/extra.h"
#include "save/file_utils.h"
#include "save/guide.h"
#include "save/harvest.h"
#include "save/heroes.h"
#include "save/mail.h"
#include "save/paid_run.h"
#include "save/power.h"
#include "save/purse.h"
#include "save/save_thread.h"
#include "save/stage.h"
#include "save/super_skills.h"
#include "save/timed_boxes.h"
#include "save/treasure.h"
#include "save/user_info.h"
#include "save/wanted.h"
#include "tables/doors.h"

namespace LocalSave {

// The main save file, "localsave.txt". One that lacks a store gets a new one.
struct SaveData {
  bool bInit = false;
  UserInfo userInfo;
  CardData mCardData;
  HeroData mHeroData;
  SuperSkillData mSuperSkillData;
  ChallengeData mChallengeData;
  TimeBoxData mTimeBoxData;
  TimeFicheData mTimeFicheData;
  Stage mStage;
  AchieveData mAchieveData;
  TableTool::MysticShopData mMysticShopData;
  LocalSaveExtra mExtra;
  FakeStageDrop mFakeStage;
  FakeCardCost mFakeCardCost;
  ShopLocal mShopLocal;
  ActiveData mActiveData;
  LocalMail mMail;
  DropCard mDropCard;
  HarvestData mHarvest;
  GuideData mGuideData;
  DailyTasks mDailyTasks;
  WantedData mWanted;
  TreasureData mTreasure;
  ActivityData mActivity;
  PaidRun mPaidRun;

  template <class C>
  void Columns(C& c) {
    c("bInit", bInit)("userInfo", userInfo)("mCardData", mCardData)("mHeroData", mHeroData);
    c("mSuperSkillData", mSuperSkillData)("mChallengeData", mChallengeData)("mTimeBoxData", mTimeBoxData);
    c("mTimeFicheData", mTimeFicheData)("mStage", mStage)("mAchieveData", mAchieveData);
    c("mMysticShopData", mMysticShopData)("mExtra", mExtra)("mFakeStage", mFakeStage)("mFakeCardCost", mFakeCardCost);
    c("mShopLocal", mShopLocal)("mActiveData", mActiveData)("mMail", mMail)("mDropCard", mDropCard);
    c("mHarvest", mHarvest)("mGuideData", mGuideData)("mDailyTasks", mDailyTasks);
    c("mWanted", mWanted)("mTreasure", mTreasure)("mActivity", mActivity)("mPaidRun", mPaidRun);
  }
};

// The player of this start: made after FileUtils, reads the save files. Ends with everything on disk.
class Player : public engine::Service<Player>, core::Answers<TableTool::Player> {
 public:
  Player();
  ~Player();

  // Once, when the tables are there: gives every store what a new player begins with, and starts what runs by itself.
  void InitData();

  // --- accounts: whatever belongs to the player changes here, all of it and in one step on the disk ---
  // Another account takes the phone. What the one before had lies in a file of its own until it comes back. False when
  // the new one has never been here: it begins anew.
  bool ChangeAccount(uint64_t account);
  void BeginAnew();  // whoever has signed in stays; nothing else does

  SaveData data;
  EquipData equips;
  RunInProgress run;
  BoxDropEquip boxDropEquip;
  std::shared_ptr<const ActivityRewardConfig> campaigns;  // once they have been asked for
  int originalPower = 0;                                  // as it was last shown
  engine::CallbackList<void(int64_t gold, int64_t change)> goldUpdateEvent;
  engine::CallbackList<void()> cardUpdateEvent;

 private:
  std::map<uint64_t, SaveThread::Text> left_;  // accounts that have gone and are not on disk yet
  uint64_t leaving_ = 0;                       // the one that is being written

 public:
  SaveThread thread;  // writes all the others when it ends

 private:
  uint64_t GetServerUserID() const override { return data.userInfo.ServerUserID; }
  int GetLevel() const override { return data.userInfo.Level; }
  int64_t GetExp() const override { return data.userInfo.Exp; }
  int Stage_GetStage() const override { return data.mStage.CurrentStage; }
  int MaxLevel() const override { return data.mStage.MaxLevel; }
  TableTool::MysticShopData GetMysticShop() const override { return data.mMysticShopData; }
  void SetMysticShop(const TableTool::MysticShopData& shop) override;

  void InitData(const engine::Json* theirs);  // their equipment; none: what lies on the disk
  void Replace(const engine::Json& save, const engine::Json& equips);
};

SaveData& Data();  // of the player of this start

}  // namespace LocalSave
