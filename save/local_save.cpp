/*
 * Holds the player's data in memory and ties it to the disk. The constructor reads the main file
 * and tells the save thread how to name and copy three kinds of file: the main save, the run in
 * progress and what an account has left. Stores change their data and ask for a write through
 * Refresh. InitData follows once the tables are there, and again whenever Replace swaps in another
 * account's data or none.
 */
#include "save/local_save.h"

#include "core/player_prefs.h"
#include "engine/device.h"
#include "engine/settings.h"
#include "save/doors.h"

namespace LocalSave {
namespace {

constexpr const char* kMainFile = FileUtils::kMainFile;

// What an account has left here.
struct LeftFile {
  engine::Json save, equips;  // as in the files of the one that plays
  template <class C>
  void Columns(C& c) {
    c("save", save)("equips", equips);
  }
};
std::string FileOfLeft(uint64_t account) { return std::to_string(account) + "-left.txt"; }

// Settings of this machine that say something about the player. Older saves keep more of it there than new ones.
void ForgetSettings() {
  auto& settings = engine::Settings::Get();
  for (const char* name :
       {"Level_CurrentStage_Local", "Currency_reeReborn_Cout", " ", "challenge", "BattleRebornNumber"})
    settings.Delete(name);
  for (const char* name : {"Currency_Key_Time", "guide_battle"}) PlayerPrefsEncrypt::DeleteKey(name);
}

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
  // leaving_ notes whose name was given out, so that copy and written speak of the same account
  // even if left_ has gained a lower id meanwhile. Accounts are written one at a time; one that
  // failed stays in left_ and is asked for again.
  thread.SetFile(EThreadWriteType::eLeft,
                 {.name = [this] { return FileOfLeft(leaving_ = left_.empty() ? 0 : left_.begin()->first); },
                  .copy = [this]() -> SaveThread::Text { return left_.empty() ? nullptr : left_[leaving_]; },
                  .written =
                      [this](bool good) {
                        if (good) left_.erase(leaving_);
                        if (!left_.empty()) thread.DoThreadSave(EThreadWriteType::eLeft);
                      }});
  if (engine::Device::Exists()) engine::Device::Get().onPaused.Add(SaveAllOnPause);
}

Player::~Player() {
  // SaveAllOnPause reaches for the Player, which is about to be gone.
  if (engine::Device::Exists()) engine::Device::Get().onPaused.Remove(SaveAllOnPause);
}

void Player::SetMysticShop(const TableTool::MysticShopData& shop) {
  data.mMysticShopData = shop;
  thread.DoThreadSave(EThreadWriteType::eLocal);
}

void Player::InitData() { InitData(nullptr); }

void Player::InitData(const engine::Json* theirs) {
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
  // A null pointer and an empty Json differ: BeginAnew passes the latter, so the equipment is
  // replaced and not taken from the disk as at start-up.
  theirs ? ReplaceEquips(*theirs) : InitEquips();
  data.mMail.Init();
  data.mExtra.Init();
  data.mDailyTasks.Init();
  data.mActivity.Init();
  InitPower();
}

// --- accounts ---

bool Player::ChangeAccount(uint64_t account) {
  // The flush comes before the reset, because the battle file's copy is null once there is no
  // record.
  thread.Flush();  // its run lies under its own name
  run = {};
  left_[data.userInfo.ServerUserID] = [save = CopyOf(data), equips = CopyOfEquips()] {
    return "{\"save\":" + save() + ",\"equips\":" + equips() + "}";
  };
  LeftFile kept;
  // Text still waiting in memory goes before the file, which may be older or not there.
  if (auto waiting = left_.extract(account)) {
    if (auto json = engine::ParseJson(waiting.mapped()())) engine::ReadJson(*json, kept);
  } else {
    FileUtils::Get().GetXml(FileOfLeft(account), kept);
  }
  Replace(kept.save, kept.equips);
  thread.DoThreadSave(EThreadWriteType::eLeft);
  return kept.save.IsObject();
}

void Player::BeginAnew() { Replace({}, {}); }

void Player::Replace(const engine::Json& save, const engine::Json& theirs) {
  // What belongs to the sign-in and not to the save is put aside before data is reset, and put
  // back after the read. ServerUserID is not among it: login sets that afterwards.
  const UserInfo who = std::move(data.userInfo);
  const uint32_t numbers = data.mExtra.mTransID;
  data.mMail.End();
  data = SaveData();
  data.mActivity.bInit = true;  // the settings of older saves are another player's
  if (save.IsObject()) engine::ReadJson(save, data);
  UserInfo& user = data.userInfo;
  user.UserID = who.UserID, user.UserID_Temp = who.UserID_Temp;
  user.UserName = who.UserName, user.UserName_Temp = who.UserName_Temp;
  user.loginType = who.loginType, user.bLoginedSDK = who.bLoginedSDK;
  // The higher one wins: 7 in the save and 9 here give 9.
  user.NetID = std::max(user.NetID, who.NetID);
  data.mExtra.mTransID = std::max(data.mExtra.mTransID, numbers);  // one that comes again would not be heard
  boxDropEquip = {};
  // Done before InitData, so that its steps cannot pick up these settings from the player before.
  ForgetSettings();
  InitData(&theirs);
  core::Ask<Guides>().Forget();
  data.userInfo.Refresh();
}

}  // namespace LocalSave
