/*
 * Reads and changes the account in the save. Many setters go through Change, which stores a value
 * and then calls Refresh on the record. A new sign-in waits in the Temp fields, which GetUserID
 * and GetUserName prefer, until RefreshUserIDFromTemp moves it over. Meanwhile GetServerUserName
 * still answers with the name that SetServerUserID kept.
 */
#include "save/user_info.h"

#include "core/game_time.h"
#include "core/notify_const.h"
#include "core/screen_doors.h"
#include "engine/settings.h"
#include "save/doors.h"
#include "save/local_save.h"
#include "tables/config.h"

namespace LocalSave {
namespace {

using core::Ask;
using engine::Settings;

void Tell(const char* name) { Ask<core::Screens>().SendNotification(name); }
void TellCurrency() { Tell(NotifyConst::PUB_UI_UPDATE_CURRENCY); }

void Change(auto& member, auto value) {
  member = value;
  GetUserInfo().Refresh();
}

}  // namespace

UserInfo& GetUserInfo() { return Data().userInfo; }

void InitUserInfo() {
  UserInfo& user = GetUserInfo();
  // The starting amounts are given once: SetUserInfoInit sets isInit, and later starts skip this
  // block.
  if (!user.isInit) {
    user.Key = GameConfig::GetMaxKeyStartCount();
    user.Gold = user.Diamond = 0;
    user.KeyTrustCount = GameConfig::GetKeyTrustCount();
    SetUserInfoInit();
  }
  // The bars start level with the owned amounts, whatever was saved while coins flew. Show_Key has
  // no column, so it has to be set here.
  user.Show_Gold = user.Gold;
  user.Show_Diamond = user.Diamond;
  user.Show_Exp = user.Exp;
  user.Show_Key = user.Key;
}

void SetUserInfoInit() {
  GetUserInfo().isInit = true;
  Modify_Gold(0);
  Ask<core::Screens>().SendNotification(NotifyConst::MainUI::ShopRedCountUpdate);
}

void SaveUserInfo(bool updateUI) {
  GetUserInfo().Refresh();
  if (updateUI) TellCurrency();
}

// --- what is counted by the day ---

int UserInfo_GetAdKeyCount() { return GetUserInfo().AdKeyCount; }
void UserInfo_SetAdKeyCount(int value) { Change(GetUserInfo().AdKeyCount, value); }
bool UserInfo_UseAdKeyCount() {
  if (UserInfo_GetAdKeyCount() <= 0) return false;
  UserInfo_SetAdKeyCount(UserInfo_GetAdKeyCount() - 1);
  return true;
}

int BattleAd_Get() { return GetUserInfo().BattleAdCount; }
// BattleAdCount has no column in the save, so there is nothing to refresh.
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
  Change(GetUserInfo().Score, score);
  Tell(NotifyConst::MainUI::LayerUpdate);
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
  // Type and id are written first because SetUserName ends with the Refresh that covers all three.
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
  // Needs a waiting sign-in: the exchange empties the Temp fields, so a second call would leave
  // UserID and UserName empty.
  UserInfo& user = GetUserInfo();
  user.UserID = std::exchange(user.UserID_Temp, {});
  user.UserName = std::exchange(user.UserName_Temp, {});
  user.Refresh();
}

LoginType GetLoginType() { return GetUserInfo().loginType; }
bool GetUserLoginSDK() { return GetUserInfo().bLoginedSDK; }
void SetUserLoginSDK(bool done) { GetUserInfo().bLoginedSDK = done; }

uint64_t GetServerUserID() { return GetUserInfo().ServerUserID; }
void SetServerUserID(uint64_t id) {
  // Written before Change, so that its Refresh comes when name and id are both in place.
  GetUserInfo().ServerUserName = GetUserID();
  Change(GetUserInfo().ServerUserID, id);
}
std::string GetServerUserName() {
  const UserInfo& user = GetUserInfo();
  // With server id 0, or no ServerUserName as in an older save, the present GetUserID is the
  // answer.
  return user.ServerUserID && user.ServerUserName ? *user.ServerUserName : GetUserID();
}
// Keeps the low 40 bits: an id of 2^40 + 5 gives "05".
std::string GetServerUserIDSub() { return "0" + std::to_string(GetServerUserID() & 0xFF'FFFF'FFFF); }

int64_t GetNetID() {
  // Returns the stored number and keeps the next: 7 is handed out, 8 is stored.
  int64_t id = GetUserInfo().NetID;
  Change(GetUserInfo().NetID, id + 1);
  return id;
}

}  // namespace LocalSave
