/*
 * Chooses one of three ITess implementations when QSDKControl is built and answers the game's
 * questions through it. The ITess methods turn plain calls into named operations and parse the
 * answers; they go through the virtual Call, which is where the platforms differ. Tess_CN asks the
 * Java class, Tess_GP translates some operations for ZYQSDK, and Tess_Editor answers from settings
 * and test values; what the last two do not know falls back to ITess::Call. QBaseData reads server
 * parameters by the same choice of platform.
 */
#include "sdk/qsdk_control.h"

#include "core/text.h"
#include "engine/device.h"
#include "engine/log.h"
#include "engine/settings.h"
#include "sdk/opt_json.h"
#include "sdk/qsdk_android.h"
#include "sdk/qtessmar.h"
#include "sdk/rank.h"
#include "sdk/server_test.h"
#include "sdk/zyqsdk.h"

using namespace engine;
using Vyx::Util::Utils::GetString;

namespace QSDK {

constexpr int kOwnPlatform = 100100;  // the app's id at a publisher whose own side is on the phone

// The rows start closed; Tess_CN::doInitTess opens them.
ITess::ITess() : rows_(kSdkApi, kTessRows, false) {}

// The answer where no Java class is asked: "DesEncrypt" gives its text back unchanged, the
// platform logins report status 1, and the rest get what their row holds for that case. A login
// calls `later` before this returns, so the caller must be ready for it.
BridgeValue ITess::Call(std::string_view operation, Given given, const sdk::Answer& later) {
  if (operation == "DesEncrypt") return given.size() ? *given.begin() : BridgeValue("");
  if (operation == "doPlatLogin" || operation == "doAutoPlatLogin") {
    if (later) later(R"({"status":1})");
    return {};
  }
  return rows_.Unasked(operation, later);
}

void ITess::doInit(int logType, AccountResult callback) {
  Call("doInit", {logType}, [this, callback = std::move(callback)](const std::string& answer) {
    if (answer == "1") {
      // Parse may give nothing even after a "1", and the callback then gets an empty optional. The
      // callback itself must not be empty, as it is called unchecked.
      auto account = SDKAccount::Parse(Ask<std::string>("getAccount"));
      if (account) account->loginStatus = 1;
      return callback(account);
    }
    SDKAccount refused;
    refused.loginStatus = ParseNumber(answer, 0);
    // Keeps 1 as the mark of success alone: an answer that is not exactly "1" but still parses as
    // 1 becomes -1. Text that is no number has become 0 above.
    if (refused.loginStatus == 1) refused.loginStatus = -1;
    callback(refused);
  });
}

void ITess::showLoginUI(AccountResult callback) {
  Call("showLoginUI", {}, [this, callback = std::move(callback)](const std::string& answer) {
    // Here a refusal gives no account at all, where doInit gives one that carries the status.
    callback(answer == "1" ? SDKAccount::Parse(Ask<std::string>("getAccount")) : std::nullopt);
  });
}

void ITess::SetParamJson(int score, int levelMax, const std::string& itemStr) {
  Call("setPlayerScore", {score});
  Call("setPlayerLevel", {levelMax});
  Call("setPlayerDropCount", {itemStr});
}

void ITess::checkInvalidWord(const std::string& content, std::function<void(bool invalid)> callback) {
  Call("checkInvalidWord", {content}, [callback = std::move(callback)](const std::string& answer) {
    Json json = sdk::ParseObject(answer);
    // Only an object with status 0 marks the word as invalid. The default of 1 lets a missing
    // status pass, and so does an answer that is no object.
    callback(json.IsObject() && sdk::optInt(json, "status", 1) == 0);
  });
}

void ITess::jumpOPPOGameCenter(std::function<void(bool)> callback) {
  Call("jumpOPPOGameCenter", {},
       [callback = std::move(callback)](const std::string& answer) { callback(answer == "1"); });
}

std::optional<QPhoneScreenInfo> ITess::getPhoneScreenInfo() {
  Json json = sdk::ParseObject(Ask<std::string>("getPhoneScreenInfo"));
  QPhoneScreenInfo info{sdk::optInt(json, "width", -1), sdk::optInt(json, "height", -1),
                        sdk::optInt(json, "densityDpi", -1), sdk::optNumber<float>(json, "density", -1)};
  // All or nothing: each missing field has become -1, so an answer with width and height but no
  // density gives none.
  if (info.width < 0 || info.height < 0 || info.densityDpi < 0 || info.density < 0) return std::nullopt;
  return info;
}

namespace {

// --- on a phone of the publisher's own platform ---
struct Tess_CN : ITess {
  void doInitTess() override {
    // Only the first call gets in here. The rows are opened before "doInitTess" is called, while
    // ZYQSDK::Init below runs on each call.
    if (!std::exchange(rows_.open, true)) {
      auto* facade = QTessmar::Instance();
      rows_.Call("doInitTess", {facade ? facade->appId : 0});
    }
    ZYQSDK::Init();
  }
  BridgeValue Call(std::string_view operation, Given given, const sdk::Answer& later) override {
    return rows_.Call(operation, given, later);
  }
};

// --- everywhere else: the second publisher's services ---

QSDKInf* Game() {
  auto* facade = QTessmar::Instance();
  return facade ? facade->mInf() : nullptr;
}

// What ZYQSDK asks of the game or tells it, passed on to the facade. The facade or its game side
// may be absent, so each use checks and falls back to "", 0 or doing nothing.
struct ZYQSDKCallbackImpl : ZYQSDK::SDKCallback {
  void OnMailCountChanged(int) override {
    // The count that came is not used; the facade is made to ask for it again.
    if (auto* facade = QTessmar::Instance()) facade->GetNeverReadMailNum("");
  }
  void UseUIMode(int) override {}
  void OnGotServerData(const std::string& data, const ZYQSDK::Rewards&) override {
    if (auto* facade = QTessmar::Instance()) facade->giveUserReward(data);
  }
  std::string GetUserData() override { return Game() ? Game()->getPackageData() : ""; }
  void JumpPage(const std::string&) override {}
  int GetMaxScore() override { return QRank::highestScore(); }
  int GetGameLevel(bool isMax) override { return Game() ? Game()->GetGameLevel(isMax) : 0; }
  void ShowTips(const std::string& tip) override {
    if (Game()) Game()->ShowAlertTip(tip);
  }
};

struct Tess_GP : ITess {
  // What it is asked for, and what that is called there.
  static constexpr std::pair<std::string_view, std::string_view> kThere[] = {
      {"getChannelID", "getChannelId"},
      {"getUID", "getUid"},
      {"GetNickName", "getNickName"},
      {"ShowMailDialog", "showMailDialog"},
      {"GetUnReadMailNum", "getNeverReadMailNum"},
      {"exitGame", "exitGame"},
  };

  void doInitTess() override {
    if (auto* facade = QTessmar::Instance()) {
      // Added before Init, so the listener is in place for whatever Init sets off.
      ZYQSDK::OnGotPackageListDataEvent().Add({facade, &QTessmar::onGotPackageListData});
    }
    ZYQSDK::Init(std::make_unique<ZYQSDKCallbackImpl>());
  }
  BridgeValue Call(std::string_view operation, Given given, const sdk::Answer& later) override {
    auto text = [&](size_t place) { return ArgumentAt<std::string>({given.begin(), given.size()}, place); };
    for (auto [here, there] : kThere) {
      // These answer by the return value; `later` is not called for them.
      if (here == operation) return ZYQSDK::User().Call(there, given);
    }
    if (operation == "UpdateNickName") {
      // `later` is copied because the answer may come after this call has returned. The success
      // flag is dropped, so the hearer has to judge by the data.
      ZYQSDK::updateUserInfo(text(0), text(1), [later](bool, const std::string& data) {
        if (later) later(data);
      });
    } else if (operation == "GetCDKeyData") {
      ZYQSDK::getCDKey(text(0), [later](const std::string& answer, const ZYQSDK::Rewards&) {
        if (later) later(answer);
      });
    } else {
      return ITess::Call(operation, given, later);
    }
    return {};
  }
};

// --- in the makers' editor ---
struct Tess_Editor : ITess {
  static constexpr const char *kTestPage = "qsdk_test_page", *kTestPlayer = "qsdk_test_player";  // stored settings

  // Asks nobody and answers at once; only log type 3 makes a guest.
  void doInit(int logType, AccountResult callback) override {
    SDKAccount account;
    account.uid = Ask<std::string>("getUID");
    account.nickname = Ask<std::string>("GetNickName");
    account.userType = logType == 3 ? SDKAccount::USER_GUEST : SDKAccount::USER_ACCOUNT;
    callback(account);
  }
  BridgeValue Call(std::string_view operation, Given given, const sdk::Answer& later) override {
    auto* facade = QTessmar::Instance();
    if (operation == "getChannelID") return facade ? facade->chanelId : "";
    if (operation == "getUID") return facade ? facade->testUidOnPC : "";
    if (operation == "GetNickName") return Settings::Get().GetText("nickname", "PC_");
    // This and "showWebPage" do their work and then fall through to ITess::Call for the value to
    // return.
    if (operation == "ShowMailDialog") Log(LogKind::Info, "显示邮箱");
    if (operation == "showWebPage") {
      const Settings& settings = Settings::Get();
      Device::Get().OpenAddress(GetString(settings.GetText(kTestPage), "?m=Top&appid=", facade ? facade->appId : 0,
                                          "&uid=", settings.GetText(kTestPlayer),
                                          "&channel_id=", Ask<std::string>("getChannelID")));
    }
    // Null for other operations and also when there is no test server; both go on to ITess::Call.
    if (auto* server = operation == "UpdateNickName" ? QServerTest::Instance() : nullptr) {
      BridgeArguments fields{given.begin(), given.size()};
      server->getFromServer(
          "user/updateUser",
          {{"nickname", ArgumentAt<std::string>(fields, 0)}, {"phone", ArgumentAt<std::string>(fields, 1)}}, later);
      return {};
    }
    return ITess::Call(operation, given, later);
  }
};

Platform Choose() {
  if (sdk::inEditor) return Platform::Editor;
  auto* facade = QTessmar::Instance();
  // Without a facade the choice is GP. It is made while QSDKControl is built, so the facade and
  // its app id must be there before that.
  return facade && facade->appId == kOwnPlatform ? Platform::CN : Platform::GP;
}

}  // namespace
}  // namespace QSDK

QSDKControl::QSDKControl() : platform_(QSDK::Choose()) {
  if (platform_ == QSDK::Platform::Editor) {
    tess_ = std::make_unique<QSDK::Tess_Editor>();
  } else if (platform_ == QSDK::Platform::CN) {
    tess_ = std::make_unique<QSDK::Tess_CN>();
  } else {
    tess_ = std::make_unique<QSDK::Tess_GP>();
  }
}

namespace QBaseData {
namespace {

// As it was told, by this publisher or the other one; none when nobody has.
std::optional<std::string> Told(std::string_view key) {
  const auto& own = QSDKControl::Instance().serverDynamicData;
  auto found = own.find(key);
  bool editor = QSDKControl::Platform() == QSDK::Platform::Editor;
  // In the editor an empty text counts as told; on CN it does not, and ZYQSDK is asked next. GP
  // does not come here, because the getters below go to ZYQSDK directly.
  if (found != own.end() && (editor || !found->second.empty())) return found->second;
  std::string other = editor ? "" : ZYQSDK::GetServerParamS(key, "");
  return other.empty() ? std::nullopt : std::optional(other);
}
bool Elsewhere() { return QSDKControl::Platform() == QSDK::Platform::GP; }

template <class T>
T Number(std::string_view key, T fallback) {
  auto told = Told(key);
  // Text that was told but is no number gives the fallback too.
  return told ? ParseNumber(*told, fallback) : fallback;
}

}  // namespace

bool GetServerParamB(std::string_view key, bool defaultVal) {
  // Read as a number: "1" is true, "0" and "-1" are false, and a word such as "true" should not
  // parse, which leaves the default.
  return Elsewhere() ? ZYQSDK::GetServerParamB(key, defaultVal) : Number(key, int(defaultVal)) > 0;
}
int GetServerParamI(std::string_view key, int defaultVal) {
  return Elsewhere() ? ZYQSDK::GetServerParamI(key, defaultVal) : Number(key, defaultVal);
}
float GetServerParamF(std::string_view key, float defaultVal) {
  return Elsewhere() ? ZYQSDK::GetServerParamF(key, defaultVal) : Number(key, defaultVal);
}
std::string GetServerParamS(std::string_view key, std::string_view defaultVal) {
  // In the editor an empty told text is returned as it is, and not the default.
  return Elsewhere() ? ZYQSDK::GetServerParamS(key, defaultVal) : Told(key).value_or(std::string(defaultVal));
}

}  // namespace QBaseData
