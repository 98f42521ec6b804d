// The second publisher's services, as the game and the first publisher's call them: videos, what is counted, accounts,
// logs, settings that the publisher changes from afar. Main thread only.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/callback.h"
#include "sdk/java_class.h"
#include "sdk/sdk_types.h"

namespace ZYQSDK {

enum class GRewardType {
  AddItem,
  UpgradeItem,
  UpTo,  // opens the levels up to that one
  Next,  // opens the next ones
  All,   // opens every level
  UseItem,
  Unknown
};
struct GRewardItem {
  int itemId = 0, count = 0;
  int typeId = 0;  // as it was sent
  GRewardType type = GRewardType::Unknown;
};
using Rewards = std::vector<GRewardItem>;

// What this publisher asks and tells the game. These are the answers of a game that has nothing to say.
class SDKCallback {
 public:
  virtual ~SDKCallback() = default;
  virtual void OnMailCountChanged(int count);
  virtual void UseUIMode(int modeId);
  virtual void OnGotServerData(const std::string& data, const Rewards& items);
  virtual std::string GetUserData() { return ""; }
  virtual void JumpPage(const std::string& data);
  virtual int GetMaxScore() { return 1; }
  virtual int GetGameLevel(bool /*isMax*/) { return 1; }
  virtual void ShowTips(const std::string& tip);
};

// Starts everything, with the first call of a game.
void Init(std::unique_ptr<SDKCallback> callback = nullptr);
SDKCallback* mInf();    // none before
bool isFirstOpenDay();  // of this installation

// Shows a video for a prize at a negative position, and an advertisement between two screens at others. `resultCB` is
// called once on the main thread: at once for a refusal, else when the show has ended.
using ShowResult = std::function<void(bool success, PushType type, AdPlayResultCode code, int value)>;
void ShowAdAndVideo(int position, ShowResult resultCB);

void ExitGame();  // the publisher's way out; the caller decides whether the game ends too

// --- what is counted ---
void SendStreamEvent(std::string_view eventName, std::string_view param, bool newUserEvent);
void SendStreamEventJson(std::string_view eventName, std::string_view json, bool newUserEvent);

void SendStartGameLog();
void SendGameOverLog(bool isWin, int revieveCount, float distance, float score, int gameTimeSeconds,
                     int coinCollection);
void SendConsumeLog(bool isBuyItem, int costCount, int coinOrDiamondId, int itemIdFor, int consumePath);
void SendPageLog(bool isPage, std::string_view from, std::string_view to, std::string_view mark);

// --- accounts: what needs more than a call ---
// All the rest are rows of zyqsdk_user.cpp: User().Ask<std::string>("getNickName"), User().Call("showMailDialog").
const sdk::JavaClass& User();
void updateUserInfo(std::string_view nickname, std::string_view phone,
                    std::function<void(bool ok, const std::string& data)> callback);
void uploadRankScore(int score, sdk::Answer callback);  // of several at once only the last is answered
void getRankData(sdk::Answer callback);
// `callback` hears the whole answer; "" when the code is refused.
void getCDKey(std::string_view code, std::function<void(const std::string& answer, const Rewards& items)> callback);

// --- settings that the publisher changes from afar ---
bool hasRemoteConfig(std::string_view key);
bool GetServerParamB(std::string_view key, bool defaultVal);
int GetServerParamI(std::string_view key, int defaultVal);
float GetServerParamF(std::string_view key, float defaultVal);
std::string GetServerParamS(std::string_view key, std::string_view defaultVal);

engine::CallbackList<void(const std::string& data)>& OnGotPackageListDataEvent();  // newer ones have come
void OnRefuseStoragePermission(engine::Callback<void()> listener);                 // at once when that has happened
void checkObbStoragePermission(std::string_view tips);                             // what to say then

}  // namespace ZYQSDK
