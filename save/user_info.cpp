#include "save/user_info.h"

#include "core/game_time.h"
#include "core/player_prefs.h"
#include "core/screen_doors.h"
#include "engine/settings.h"
#include "engine/threads.h"
#include "save/doors.h"
#include "save/local_save.h"
#include "tables/characters.h"
#include "tables/config.h"
#include "tables/model.h"
#include "tables/registry.h"
#include "tables/skills.h"

namespace LocalSave {
namespace {

using core::Ask;
using engine::Settings;

constexpr const char* kKeyTime = "Currency_Key_Time";
constexpr const char* kFreeReborn = "Currency_reeReborn_Cout";

void Tell(const char* name) { Ask<core::Screens>().SendNotification(name); }
void TellCurrency() { Tell("PUB_UI_UPDATE_CURRENCY"); }

int Fit(int64_t value) { return int(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX)); }

// Who can pay for a card for the first time is shown how.
void CheckCardGuide() {
  auto* row = TableTool::LocalModelManager::Get().Skill_slotoutcost().GetBeanById(1);
  Tours& guides = Ask<Tours>();
  bool due = guides.Process(Tours::Card) == Tours::Idle && guides.Process(Tours::Equipment) != Tours::Idle;
  if (!due || GetUserInfo().Gold < (row ? row->CoinCost : 200)) return;
  engine::MainQueue::Get().After(std::chrono::milliseconds(500), [] { Ask<Tours>().StartGuide(Tours::Card); });
}

void Change(auto& member, auto value) {
  member = value;
  GetUserInfo().Refresh();
}

}  // namespace

UserInfo& GetUserInfo() { return Data().userInfo; }

void InitUserInfo() {
  UserInfo& user = GetUserInfo();
  if (!user.isInit) {
    user.Key = GameConfig::GetMaxKeyStartCount();
    user.Gold = user.Diamond = 0;
    user.KeyTrustCount = GameConfig::GetKeyTrustCount();
    SetUserInfoInit();
  }
  user.Show_Gold = user.Gold;
  user.Show_Diamond = user.Diamond;
  user.Show_Exp = user.Exp;
}

void SetUserInfoInit() {
  GetUserInfo().isInit = true;
  Modify_Gold(0, true);
  Ask<core::Screens>().SendNotification("MainUI_ShopRedCountUpdate");
}

void SaveUserInfo(bool updateUI) {
  GetUserInfo().Refresh();
  if (updateUI) TellCurrency();
}

// --- gold, diamonds, experience ---

engine::CallbackList<void(int64_t, int64_t)>& GoldUpdateEvent() { return Player::Get().goldUpdateEvent; }

void Modify_Gold(int64_t amount, bool updateUI) {
  UserInfo& user = GetUserInfo();
  DailyTasks::UpdateTaskProgress(DailyTasks::GoldGained, amount);
  DailyTasks::UpdateTaskProgress(DailyTasks::GoldSpent, -std::max(amount, -INT64_MAX));
  AddTo(user.Gold, amount);
  if (updateUI) user.Show_Gold = user.Gold;
  CheckCardGuide();
  SaveUserInfo(updateUI);
  GoldUpdateEvent()(user.Gold, amount);
}

void Modify_Diamond(int64_t amount, bool updateUI) {
  UserInfo& user = GetUserInfo();
  AddTo(user.Diamond, amount);
  if (updateUI) user.Show_Diamond = user.Diamond;
  SaveUserInfo(updateUI);
}

void Modify_Resource(int64_t amount, bool updateUI) {
  AddTo(GetUserInfo().Resource, amount);
  SaveUserInfo(updateUI);
}

void Modify_Exp(int64_t amount, bool updateUI) {
  UserInfo& user = GetUserInfo();
  AddTo(user.Exp, amount);
  if (updateUI) {
    user.Show_Exp = user.Exp;
    Tell("MainUI_UpdateExp");
  }
  user.Refresh();
}

void Modify_ShowGold(int64_t amount) {
  AddTo(GetUserInfo().Show_Gold, amount);
  TellCurrency();
}
void Modify_ShowDiamond(int64_t amount) {
  AddTo(GetUserInfo().Show_Diamond, amount);
  TellCurrency();
}
void Modify_ShowExp(int64_t amount) {
  AddTo(GetUserInfo().Show_Exp, amount);
  Tell("MainUI_UpdateExp");
}

bool Use_Gold(int64_t amount) {
  if (GetUserInfo().Gold < amount) return false;
  GetUserInfo().Gold -= amount;
  SaveUserInfo(true);
  return true;
}

void Set_Gold(int64_t value, bool updateUI) {
  GetUserInfo().Gold = value;
  if (!updateUI) return;
  GetUserInfo().Show_Gold = value;
  TellCurrency();
}

void UserInfo_SetGold(int64_t value) {
  GetUserInfo().Gold = value;
  Modify_Gold(0, true);
}
void UserInfo_SetDiamond(int64_t value) {
  GetUserInfo().Diamond = GetUserInfo().Show_Diamond = value;
  TellCurrency();
}

int64_t GetGold() { return GetUserInfo().Gold; }
int64_t GetDiamond() { return GetUserInfo().Diamond; }
int64_t GetShowDiamond() { return GetUserInfo().Show_Diamond; }
int64_t GetResource() { return GetUserInfo().Resource; }
int64_t GetExp() { return GetUserInfo().Exp; }
int64_t GetShowExp() { return GetUserInfo().Show_Exp; }

// --- level ---

int GetLevel() { return GetUserInfo().Level; }
int GetExpByLevel(int level) { return TableTool::LocalModelManager::Get().Character_Level().GetExp(level); }
bool GetCanLevelUp() { return GetExp() >= GetExpByLevel(GetLevel()); }

void LevelUp() {
  if (GetCanLevelUp()) LevelUpTest(1);
}

void LevelUpTest(int levels) {
  UserInfo& user = GetUserInfo();
  AddTo(user.Exp, -std::min(user.Exp, int64_t(GetExpByLevel(user.Level))));  // gifts ask for no experience
  user.Show_Exp = user.Exp;
  Change(user.Level, Fit(int64_t(user.Level) + levels));
  Tell("MainUI_UpdateExp");
}

void SetLevel(int level) { Change(GetUserInfo().Level, level); }
void SetExp(int64_t exp) { Change(GetUserInfo().Exp, exp); }

// --- keys ---

int GetKey() { return GetUserInfo().Key; }
void UserInfo_SetKey(int value) {
  GetUserInfo().Key = value;
  TellCurrency();
}
bool IsKeyMax() { return GetKey() >= GameConfig::GetMaxKeyCount(); }

void Modify_Key(int64_t amount, bool over) {
  int& key = GetUserInfo().Key;
  int most = GameConfig::GetMaxKeyCount(), sum = Fit(int64_t(key) + std::clamp<int64_t>(amount, INT32_MIN, INT32_MAX));
  if (amount < 0) {
    Ask<Activities>().LoginActivityPowerConsum(-amount);
    int64_t now = Vyx::Util::Utils::GetTimeStamp();
    if (key >= most && sum < most && GetKeyTime() < now) UserInfo_SetKeyTime(now);
    key = sum;
  } else {
    key = std::max(key, over ? sum : std::min(sum, most));
  }
  SaveUserInfo(true);
}

int64_t GetKeyTime() {
  int64_t now = Vyx::Util::Utils::GetTimeStamp(), time = GetUserInfo().CurrencyKeyTime;
  if (time <= now + GameConfig::GetKeyRecoverTime()) return time;
  UserInfo_SetKeyTime(now);  // it is from when a clock was wrong: no key would come until then
  return now;
}
void SetKeyTime(int64_t time) {
  if (time > GetKeyTime()) UserInfo_SetKeyTime(time);
}
void UserInfo_SetKeyTime(int64_t time) {
  GetUserInfo().CurrencyKeyTime = time;
  PlayerPrefsEncrypt::SetLong(kKeyTime, time);
}
void InitKeyTime() {
  int64_t time = PlayerPrefsEncrypt::GetLong(kKeyTime);
  if (time) {
    GetUserInfo().CurrencyKeyTime = time;
  } else {
    UserInfo_SetKeyTime(Vyx::Util::Utils::GetTimeStamp());
  }
}

void TrustCount_Refresh() { Change(GetUserInfo().KeyTrustCount, GameConfig::GetKeyTrustCount()); }
bool TrustCount_Use(int count) {
  int16_t& trust = GetUserInfo().KeyTrustCount;
  if (trust < count) return false;
  Change(trust, int16_t(trust - count));
  return true;
}

// --- revives and what is counted by the day ---

int GetRebornCount() { return GetUserInfo().reborncount; }
void Modify_RebornCount(int amount) { UserInfo_SetRebornCount(GetRebornCount() + amount); }
void UserInfo_SetRebornCount(int value) { Change(GetUserInfo().reborncount, value); }

void InitFreeRebornCount() {
  if (!Settings::Get().Has(kFreeReborn)) Settings::Get().SetInt(kFreeReborn, 1);
}
int GetFreeRebornCount() { return Settings::Get().GetInt(kFreeReborn); }
void Modify_FreeRebornCount(int amount) { Settings::Get().SetInt(kFreeReborn, GetFreeRebornCount() + amount); }

int UserInfo_GetAdKeyCount() { return GetUserInfo().AdKeyCount; }
void UserInfo_SetAdKeyCount(int value) { Change(GetUserInfo().AdKeyCount, value); }
bool UserInfo_UseAdKeyCount() {
  if (UserInfo_GetAdKeyCount() <= 0) return false;
  UserInfo_SetAdKeyCount(UserInfo_GetAdKeyCount() - 1);
  return true;
}

int BattleAd_Get() { return GetUserInfo().BattleAdCount; }
void BattleAd_Set(int value) { GetUserInfo().BattleAdCount = value; }
void BattleAd_Use() {
  --GetUserInfo().BattleAdCount;
  Ask<Battle>().BattleAdUsed();
}

int GetTomorrowDateTime(std::string_view event) { return Settings::Get().GetInt(event); }
void SetTomorrowDateTime(std::string_view event, int day) { Settings::Get().SetInt(event, day); }

int GetScore() { return GetUserInfo().Score; }
void UserInfo_SetBestScore(int score) {
  if (score <= GetScore()) return;
  GetUserInfo().Score = score;
  Tell("MainUI_LayerUpdate");
}
bool GetDiamondBoxGuide() { return GetUserInfo().guide_diamondbox; }
void SetDiamondBoxGuide() { Change(GetUserInfo().guide_diamondbox, true); }

// --- account ---

std::string GetUserID() {
  const UserInfo& user = GetUserInfo();
  return user.UserID_Temp.empty() ? user.UserID : user.UserID_Temp;
}
std::string GetUserName() {
  const UserInfo& user = GetUserInfo();
  return user.UserName_Temp.empty() ? user.UserName : user.UserName_Temp;
}
void SetUserID(LoginType type, std::string_view id, std::string_view name) {
  GetUserInfo().loginType = type;
  GetUserInfo().UserID = id;
  SetUserName(name);
}
void SetUserName(std::string_view name) { Change(GetUserInfo().UserName, name); }
void SetUserTemp(std::string_view id, std::string_view name) {
  GetUserInfo().UserID_Temp = id;
  SetUserName_Temp(name);
}
void SetUserName_Temp(std::string_view name) { GetUserInfo().UserName_Temp = name; }
void RefreshUserIDFromTemp() {
  UserInfo& user = GetUserInfo();
  user.UserID = std::exchange(user.UserID_Temp, {});
  user.UserName = std::exchange(user.UserName_Temp, {});
}

LoginType GetLoginType() { return GetUserInfo().loginType; }
bool GetUserLoginSDK() { return GetUserInfo().bLoginedSDK; }
void SetUserLoginSDK(bool done) { GetUserInfo().bLoginedSDK = done; }

uint64_t GetServerUserID() { return GetUserInfo().ServerUserID; }
void SetServerUserID(uint64_t id) {
  GetUserInfo().ServerUserName = GetUserID();
  Change(GetUserInfo().ServerUserID, id);
}
std::string GetServerUserName() {
  const UserInfo& user = GetUserInfo();
  return user.ServerUserID && user.ServerUserName ? *user.ServerUserName : GetUserID();
}
std::string GetServerUserIDSub() { return "0" + std::to_string(GetServerUserID() & 0xFF'FFFF'FFFF); }

int64_t GetNetID() {
  int64_t id = GetUserInfo().NetID;
  Change(GetUserInfo().NetID, id + 1);
  return id;
}

}  // namespace LocalSave
