// The two objects that the second publisher's side on the phone speaks to, and what they keep for the game.
#pragma once

#include <map>

#include "core/single.h"
#include "engine/object.h"
#include "sdk/zyqsdk.h"

namespace ZYQSDK {

// Hears what the publisher sends by itself. On both objects.
class SDKCallbackInf : public engine::Component {
 public:
  static constexpr const char* kName = "JavaCallback11";

  void onMailCountChanged(const std::string& text);
  void giveUserReward(const std::string& text);
  void reduceUserItems(const std::string& text);
  void commonMethod(const std::string& text);
  void onGotPackListData(const std::string& text);
  void onGotCDKey(const std::string& text);
  void jumpPage(const std::string& text);
  void UseUIMode(const std::string& text);
  void Fields(engine::Fields& f);
};

// Everything of these services that lasts as long as the game.
class SDKLinkUI : public core::Single<SDKLinkUI> {
 public:
  static constexpr const char* kName = "SDKLinkUI";
  static SDKLinkUI& Made();  // made when it is missing

  SDKLinkUI();
  sdk::JavaClass user, log, analystics;  // nobody is asked before the start

  std::unique_ptr<SDKCallback> mInf;
  std::map<std::string, std::string, std::less<>> serverDynamicData;  // settings from afar
  engine::CallbackList<void(const std::string&)> OnGotPackageListDataEvent;
  engine::CallbackList<void()> OnRefuseStoragePermissionEvent;
  bool isAlreadyRefuseStoragePermission = false;
  sdk::Answer uploadRankCB, getRanksDataCB;

  void getNeverReadMailNum(const std::string&);
  void OnUploadRankScoreResultReceiver(const std::string& text);
  void OnGetRankDataResultReceiver(const std::string& text);
  void RefuseStoragePermission(const std::string&);

  void Fields(engine::Fields& f);
};

// Their rows.
extern const std::span<const sdk::JavaOperation> kUserRows, kAnalysticsRows;

// The items of an answer that lists rewards; none when it was refused.
std::optional<Rewards> RewardsOf(std::string_view answer);

}  // namespace ZYQSDK
