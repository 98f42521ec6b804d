#include "save/local_save.h"

#include "engine/device.h"
#include "engine/settings.h"
#include "save/doors.h"

namespace LocalSave {
namespace {

constexpr const char* kMainFile = "localsave.txt";

// What is not on disk when the phone puts the app away may be lost.
void SaveAllOnPause(bool paused) {
  if (paused) Player::Get().thread.Flush();
}

}  // namespace

SaveData& Data() { return Player::Get().data; }

void LocalSaveBase::Refresh() const { Player::Get().thread.DoThreadSave(EThreadWriteType::eLocal); }

Player::Player() {
  FileUtils::Get().FinishLastSave();
  FileUtils::Get().GetXml(kMainFile, data, FileUtils::Backup::Yes);
  thread.SetFile(EThreadWriteType::eLocal,
                 {[] { return kMainFile; }, [this] { return CopyOf(data); }, FileUtils::Backup::Yes});
  thread.SetFile(EThreadWriteType::eBattle,
                 {BattleInFile, [this] { return run.record ? CopyOf(*run.record) : nullptr; }});
  if (engine::Device::Exists()) engine::Device::Get().onPaused.Add(SaveAllOnPause);
}

Player::~Player() {
  if (engine::Device::Exists()) engine::Device::Get().onPaused.Remove(SaveAllOnPause);
}

void Player::SetMysticShop(const TableTool::MysticShopData& shop) {
  data.mMysticShopData = shop;
  thread.DoThreadSave(EThreadWriteType::eLocal);
}

void Player::InitData() {
  data.mCardData.Init();
  data.mHeroData.Init();
  data.mSuperSkillData.Init();
  data.mActiveData.Init();
  InitUserInfo();
  data.mChallengeData.isinit = true;
  InitKeyTime();
  InitFreeRebornCount();
  InitTimeBoxes();
  if (data.mStage.CurrentStage == 0) data.mStage.CurrentStage = 1;
  InitEquips();
  data.mMail.Init();
  data.mExtra.Init();
  data.mDailyTasks.Init();
  data.mActivity.Init();
  InitPower();
}

}  // namespace LocalSave
