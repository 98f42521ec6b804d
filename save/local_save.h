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

  SaveData data;
  EquipData equips;
  RunInProgress run;
  BoxDropEquip boxDropEquip;
  std::shared_ptr<const ActivityRewardConfig> campaigns;  // once they have been asked for
  int originalPower = 0;                                  // as it was last shown
  engine::CallbackList<void(int64_t gold, int64_t change)> goldUpdateEvent;
  engine::CallbackList<void()> cardUpdateEvent;
  SaveThread thread;

 private:
  uint64_t GetServerUserID() const override { return data.userInfo.ServerUserID; }
  int GetLevel() const override { return data.userInfo.Level; }
  int64_t GetExp() const override { return data.userInfo.Exp; }
  int Stage_GetStage() const override { return data.mStage.CurrentStage; }
  int MaxLevel() const override { return data.mStage.MaxLevel; }
  int overopencount() const override { return data.mExtra.overopencount; }
  TableTool::MysticShopData GetMysticShop() const override { return data.mMysticShopData; }
  void SetMysticShop(const TableTool::MysticShopData& shop) override;
};

SaveData& Data();  // of the player of this start

}  // namespace LocalSave
