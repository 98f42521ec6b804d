// Who answers for the first publisher: its own side on a phone of its platform, the second publisher's services
// elsewhere, and ready-made answers in the makers' editor. Chosen at the first question, for the whole run.
//
//   std::string player = QSDKControl::getTess().Ask<std::string>("getUID");
//   QSDKControl::getTess().Call("getResVersion", {"maps", "3"}, [](const std::string& answer) { … });
#pragma once

#include <map>
#include <memory>
#include <optional>

#include "core/singletons.h"
#include "sdk/java_class.h"
#include "sdk/sdk_account.h"

struct QPhoneScreenInfo {
  int width = 0, height = 0, densityDpi = 0;
  float density = 0;
};

namespace QSDK {

enum class Platform { Editor, CN, GP };

// The bridge. Its operations are the rows of qsdk_android.cpp.
class ITess {
 public:
  using Given = std::initializer_list<engine::BridgeValue>;

  virtual ~ITess() = default;
  virtual void doInitTess() {}
  // `later` hears answers that come to the call itself. Those that come to the publisher's object: QTessmar::Call.
  virtual engine::BridgeValue Call(std::string_view operation, Given given = {}, const sdk::Answer& later = {});
  template <class T>
  T Ask(std::string_view operation, Given given = {}) {
    engine::BridgeValue answer = Call(operation, given);
    T* found = std::get_if<T>(&answer);
    return found ? std::move(*found) : T();
  }

  // What needs more than a call.
  using AccountResult = std::function<void(const std::optional<SDKAccount>& account)>;
  virtual void doInit(int logType, AccountResult callback);
  void showLoginUI(AccountResult callback);  // none when the player has not signed in
  void SetParamJson(int score, int levelMax, const std::string& itemStr);
  void checkInvalidWord(const std::string& content, std::function<void(bool invalid)> callback);
  void jumpOPPOGameCenter(std::function<void(bool)> callback);
  std::optional<QPhoneScreenInfo> getPhoneScreenInfo();

 protected:
  sdk::JavaClass rows_;
  ITess();
};

}  // namespace QSDK

class QSDKControl : public CInstance<QSDKControl> {
 public:
  static QSDK::Platform Platform() { return Instance().platform_; }
  static QSDK::ITess& getTess() { return *Instance().tess_; }

  QSDKControl();

  // What the publisher has told.
  std::string serverControlData;                                      // the last package data
  std::map<std::string, std::string, std::less<>> serverDynamicData;  // settings from afar
  bool isOpenChannelIcon = false;

 private:
  QSDK::Platform platform_;
  std::unique_ptr<QSDK::ITess> tess_;
};

// Settings that the publisher changes from afar.
namespace QBaseData {
bool GetServerParamB(std::string_view key, bool defaultVal);
int GetServerParamI(std::string_view key, int defaultVal);
float GetServerParamF(std::string_view key, float defaultVal);
std::string GetServerParamS(std::string_view key, std::string_view defaultVal);
}  // namespace QBaseData
