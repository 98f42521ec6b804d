#include "save/local_save.h"

#include "engine/device.h"
#include "engine/settings.h"
#include "save/doors.h"

namespace LocalSave {
namespace {

constexpr const char* kMainFile = "localsave.txt";
constexpr const char* kDailyTask = "dailyTask";

// What is not on disk when the phone puts the app away may be lost.
void SaveAllOnPause(bool paused) {
  if (paused) Player::Get().thread.Flush();
}

}  // namespace

SaveData& Data() { return Player::Get().data; }

void LocalSaveBase::Refresh() const { Player::Get().thread.DoThreadSave(EThreadWriteType::eLocal); }

Player::Player() {
  FileUtils::Get().GetXml(kMainFile, data, FileUtils::Backup::Yes);
  thread.SetFile(EThreadWriteType::eLocal,
                 {[] { return kMainFile; }, [this] { return CopyOf(data); }, FileUtils::Backup::Yes});
  thread.SetFile(EThreadWriteType::eBattle,
                 {BattleInFile, [this] { return CopyOf(run.record.value_or(BattleInBase())); }});
  if (engine::Device::Exists()) engine::Device::Get().onPaused.Add(SaveAllOnPause);
}

Player::~Player() {
  if (engine::Device::Exists()) engine::Device::Get().onPaused.Remove(SaveAllOnPause);
}

int Player::GetLevel() const { return data.userInfo.Level; }
int64_t Player::GetExp() const { return data.userInfo.Exp; }
int Player::overopencount() const { return data.mExtra.overopencount; }

void Player::InitData() {
  InitUserInfo();
  InitKeyTime();
  InitFreeRebornCount();
  if (!engine::Settings::Get().Has(kDailyTask)) SetTomorrowDateTime(kDailyTask, 0);
  InitEquips();
  data.mMail.Init();
}

}  // namespace LocalSave
