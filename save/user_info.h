// The account: who it is and what it has counted. The purse (purse.h) pays out of it and puts into it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "save/store.h"

namespace LocalSave {

enum class LoginType { eInvalid, eWeiXin, eGP, eGameCenter };

struct UserInfo : LocalSaveBase {
  std::string UserID, UserName;
  std::string UserName_Temp;  // of a new sign-in that the server has not answered yet
  uint64_t ServerUserID = 0;  // 0 before the first login
  // The UserID under which the server knows that account; none in older saves. It stands beside the account so that no
  // end of the game can keep the one without the other.
  std::optional<std::string> ServerUserName;
  LoginType loginType = LoginType::eInvalid;
  int64_t NetID = 0;
  int64_t Gold = 0, Diamond = 0, Resource = 0;
  int Key = 0;                  // what it costs to start a run
  int64_t CurrencyKeyTime = 0;  // when the refill of keys began
  int reborncount = 0;
  int Level = 1;
  int64_t Exp = 0;  // within the level
  int Score = 0;    // the best one
  bool isInit = false;
  // What the bars show: behind the owned amounts while coins are still flying.
  int64_t Show_Gold = 100, Show_Diamond = 100, Show_Exp = 0, Show_Key = 0;
  int16_t KeyTrustCount = 0;  // keys that may still be spent without the server
  int AdKeyCount = 0;         // keys for an advertisement, left today
  int DiamondNormalExtraCount = 0, FicheNormalExtraCount = 0, DiamondLargeExtraCount = 0, FicheLargeExtraCount = 0;
  bool guide_diamondbox = false;
  int64_t IncompleteCopy = 0;  // see save/login.cpp

  template <class C>
  void Columns(C& c) {
    c("UserID", UserID)("UserName", UserName)("UserName_Temp", UserName_Temp)("ServerUserID", ServerUserID);
    c("ServerUserName", ServerUserName);
    c("loginType", loginType)("NetID", NetID)("Gold", Gold)("Diamond", Diamond)("Resource", Resource)("Key", Key)(
        "CurrencyKeyTime", CurrencyKeyTime);
    c("reborncount", reborncount)("Level", Level)("Exp", Exp)("Score", Score)("isInit", isInit);
    c("Show_Gold", Show_Gold)("Show_Diamond", Show_Diamond)("Show_Exp", Show_Exp)("KeyTrustCount", KeyTrustCount);
    c("AdKeyCount", AdKeyCount)("DiamondNormalExtraCount", DiamondNormalExtraCount);
    c("FicheNormalExtraCount", FicheNormalExtraCount)("DiamondLargeExtraCount", DiamondLargeExtraCount);
    c("FicheLargeExtraCount", FicheLargeExtraCount)("guide_diamondbox", guide_diamondbox);
    c("IncompleteCopy", IncompleteCopy);
  }

  std::string UserID_Temp;
  int BattleAdCount = 0;     // rewards for an advertisement left in battles today
  bool bLogined = false;     // the server has answered a login since the start
  bool bLoginedSDK = false;  // so has the sign-in service
};

UserInfo& GetUserInfo();

// Start-up: a new player gets what it begins with.
void InitUserInfo();
void SetUserInfoInit();  // also after each login reply

void SaveUserInfo(bool updateUI);

// --- what is counted by the day ---
int UserInfo_GetAdKeyCount();
void UserInfo_SetAdKeyCount(int value);
bool UserInfo_UseAdKeyCount();
int BattleAd_Get();
void BattleAd_Set(int value);
void BattleAd_Use();
inline bool BattleAd_CanShow() { return true; }
int GetTomorrowDateTime(std::string_view event);  // the day of the month of its last check
void SetTomorrowDateTime(std::string_view event, int day);

int GetScore();
void UserInfo_SetBestScore(int score);
bool GetDiamondBoxGuide();
void SetDiamondBoxGuide();

// --- account ---
// The id and the name of a new sign-in count as soon as there are any.
std::string GetUserID();
std::string GetUserName();
void SetUserID(LoginType type, std::string_view id, std::string_view name);
void SetUserName(std::string_view name);
void SetUserTemp(std::string_view id, std::string_view name);
void SetUserName_Temp(std::string_view name);
void RefreshUserIDFromTemp();
LoginType GetLoginType();
bool GetUserLoginSDK();
void SetUserLoginSDK(bool done);
uint64_t GetServerUserID();
void SetServerUserID(uint64_t id);  // whom the server knows under the present GetUserID()
// As whom the account speaks: until the server has answered a new sign-in, everything is still the account's that was
// here before.
std::string GetServerUserName();
std::string GetServerUserIDSub();  // how analytics name the account
int64_t GetNetID();                // a new one each time

}  // namespace LocalSave
