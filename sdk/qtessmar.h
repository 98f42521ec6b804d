// The first publisher's services, as the game calls them: an object of the start scene.
//
// Whatever the bridge can be asked for goes through Call by its name (qsdk_android.cpp); what needs more than a call
// has a function.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "core/single.h"
#include "engine/callback.h"
#include "sdk/qlog_sender.h"
#include "sdk/qsdk_control.h"
#include "sdk/res_model.h"
#include "sdk/reward_text.h"
#include "sdk/sdk_types.h"

class QTessmar : public core::Single<QTessmar> {
 public:
  int appId = 0;                              // at the publisher; decides who answers
  std::string testParamKey, testParamValue;   // these are for the makers' editor: a setting from afar,
  std::string testUidOnPC = "***", chanelId;  // the player, where the game was bought
  bool testInternetPC = true;                 // and whether there is a network

  void RegisterSDKInf(std::unique_ptr<QSDKInf> inf);  // in place of an earlier one
  QSDKInf* mInf() const { return inf_.get(); }
  bool IsHaveInternet() const;
  // The player and where the game was bought, as the publisher knows them.
  static std::string UID();
  static std::string NickName();
  static std::string getChannelID();

  // Asks the bridge. `callback` hears one answer; of several calls at once only the last is answered.
  void Call(std::string_view operation, QSDK::ITess::Given given = {}, sdk::Answer callback = {});

  using Result = std::function<void(bool ok, const std::string& answer)>;

  // --- the start ---
  void getPackageListData();                                     // settings from afar
  void OnInit(engine::Callback<void()> listener);                // at once when it is over
  void OnGotPackageListData(engine::Callback<void()> listener);  // at once when they are there
  static bool IsShowLottery();
  static bool UseValidateUI();  // for gift codes
  static bool IsForceValidateUIChannel();
  bool Is307Online() const { return appId == 120014 || appId == 50011; }

  // --- gift codes ---
  // Asks for what a code brings and grants nothing itself. `callback` is called once.
  using CDKeyResult = std::function<void(bool ok, const std::vector<QRewardItem>& rewards)>;
  void GetCDKeyDataAndDealByGame(std::string_view cdKey, CDKeyResult callback);
  // Gives it to the publisher's own items and tells the game (giveUserReward).
  void GetCDKeyData(std::string_view cdKey, Result callback);

  // --- the player ---
  using LoginResult = std::function<void(int status, const std::string& answer)>;  // 1: signed in
  void doPlatLogin(int logType, LoginResult callback);
  void doAutoPlatLogin(int lastLgType, LoginResult callback);
  void doGameServerLogin(std::string_view serverId, std::string_view guid, QSDK::ITess::AccountResult callback);
  void UpdateNickName(std::string_view nickName, std::string_view phoneNum, Result callback);
  static bool IsNicknameMofifed();

  // --- the publisher's pages, which are told first how well the game goes ---
  void GetAdPage() { ShowPage("GetAdPage"); }
  void ShowMailDialog() { ShowPage("ShowMailDialog"); }
  void OpenWebPage(const std::string& linkType);
  bool ShowActivityPage(bool autoAlertTip);                             // false, and perhaps a tip, when there is none
  void SetMailCountListener(std::function<void(int unread)> listener);  // hears it at once, too
  void delMail(const std::vector<std::string>& ids, sdk::Answer callback);

  QPhoneScreenInfo getPhoneScreenInfo() const;
  void getResVersion(const std::string& name, const std::string& resVersion,
                     std::function<void(const std::optional<QResModel>&)> callback);
  QLogSender logSender;

  // --- what the publisher's side says by itself ---
  void onGotPackageListData(const std::string& data);
  void giveUserReward(const std::string& data);    // grants what an answer lists
  void reduceUserItems(const std::string& value);  // "5002_30"
  void GetNeverReadMailNum(const std::string& = "");
  void OnUIDChanged(const std::string& accounts);
  void OnChannelLogin(const std::string& status);
  void OnChannelSuccess(const std::string&);
  void JumpActivity(const std::string& url);
  void CertificatioinCallback(const std::string& person);
  void OnGuestPlayTimeLimit(const std::string& left);
  void SDKDialogShow(const std::string& shown);

  using Account = std::optional<SDKAccount>;
  engine::CallbackList<void(const Account& old, const Account& now)> OnAccountChangedListener;
  engine::CallbackList<void(bool signedIn)> OnChannelLoginListener;
  engine::CallbackList<void(const std::string& url)> OnActivityJumpEvent;
  engine::CallbackList<void(const std::string& username, const std::string& card, int age)>
      OnRealNameCallbackForVersion;
  engine::CallbackList<void(bool shown, int open)> OnSDKDialogShowEvent2;
  // A guest may play only so long; at once when that has been told.
  void OnGuestPlayTimeLimitEvent(engine::Callback<void(const std::string& left)> listener);

  void Created() override;   // a second one stays idle
  void FirstRun() override;  // starts the publishers' services
  void Fields(engine::Fields& f);

 private:
  template <size_t N>
  void HeardBy(const std::string& answer);
  // An answer that names no call is for the one that has waited longest.
  void Hear(std::string_view method, const std::string& answer, int call = 0);
  void Login(const char* operation, int type, LoginResult callback);
  void TellHowItGoes();
  void ShowPage(std::string_view operation) { TellHowItGoes(), Call(operation); }
  void Tip(const std::string& text);
  std::string Give(const sdk::RewardText& reward);

  std::unique_ptr<QSDKInf> inf_;
  std::map<std::string_view, std::map<int, sdk::Answer>> waiting_;  // by the method that hears the answer
  bool isAlreadyInited_ = false, isAlreadyGotPacksData_ = false;
  engine::CallbackList<void()> onInit_, onGotPackageListData_;
  std::function<void(int)> mailCountListener_;
  std::string guestPlayTime_;
  engine::CallbackList<void(const std::string&)> onGuestPlayTimeLimit_;
  int calls_ = 0;
  int dialogs_ = 0;  // of the publisher's, open now
};
