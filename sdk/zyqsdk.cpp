/*
 * Connects the game with the publisher's side. Init puts the game's SDKCallback into SDKLinkUI,
 * opens its links and hands over a proxy through which the other side can ask for score, level and
 * user data. Afterwards events go out through `analystics`, and settings and dialogs through
 * User(). A setting is looked for on the other side first, then in `serverDynamicData`; last comes
 * the caller's default.
 */
#include "sdk/zyqsdk.h"

#include <chrono>

#include "core/local_date.h"
#include "core/text.h"
#include "engine/log.h"
#include "engine/numbers.h"
#include "engine/screen.h"
#include "engine/settings.h"
#include "sdk/push.h"
#include "sdk/zyqsdk_link.h"

using namespace engine;
using Vyx::Util::Utils::GetString;

namespace ZYQSDK {

// Count passes its `how` as the name of the operation, so the names in the first column must match
// the texts given to it. The third argument of the stream events is a number, which is why Count
// turns its bool into an int.
static const sdk::JavaOperation kAnalystics[] = {
    {"SendLog", {sdk::AsText, sdk::AsText, sdk::AsText}, {}, "Send"},
    {"SendStreamEvent", {sdk::AsText, sdk::AsText, sdk::AsInt}, {}, "sendStreamEvent"},
    {"SendStreamEventJson", {sdk::AsText, sdk::AsText, sdk::AsInt}, {}, "sendStreamEventJson"},
};
const std::span<const sdk::JavaOperation> kAnalysticsRows = kAnalystics;

namespace {

constexpr const char* kFirstDay = "first_open_day_";

std::string Today() {
  auto day = core::LocalDate();
  // Without leading zeros, as in "2024_3_5". The text is only compared for equality, so it need
  // not sort.
  return GetString(int(day.year()), "_", unsigned(day.month()), "_", unsigned(day.day()));
}

// What the publisher's side may ask the game.
BridgeObject::Methods SDKGetterInf() {
  // `mInf` is asked anew at each call, not kept, and without it the answer is an empty text.
  auto userData = [] { return mInf() ? mInf()->GetUserData() : ""; };
  return {
      {"getUserData", [=](BridgeArguments) { return BridgeValue(userData()); }},
      {"GetActivityNeedDataJson",
       [=](BridgeArguments) {
         // The user data goes out under "dropCount"; score and level are 0 while there is no
         // callback.
         return BridgeValue(WriteJson(Json::Object{{"score", mInf() ? mInf()->GetMaxScore() : 0},
                                                   {"dropCount", userData()},
                                                   {"level", mInf() ? mInf()->GetGameLevel(true) : 0}}));
       }},
  };
}

void Count(std::string_view how, std::string_view eventName, std::string_view text, bool newUserEvent) {
  // The line is written even when there is no SDKLinkUI to send the event through.
  Log(LogKind::Error, GetString(how, ":", eventName, ", ", text, ", ", newUserEvent));
  if (SDKLinkUI* own = SDKLinkUI::Instance()) {
    own->analystics.Call(how, {std::string(eventName), std::string(text), int(newUserEvent)});
  }
}

}  // namespace

// --- the game's own answers ---

void SDKCallback::OnMailCountChanged(int count) { Log(LogKind::Info, GetString("OnMailCountChanged:", count)); }
void SDKCallback::UseUIMode(int modeId) { Log(LogKind::Info, GetString("UseUIMode:", modeId)); }
void SDKCallback::OnGotServerData(const std::string& data, const Rewards&) {
  Log(LogKind::Info, "OnGotServerData:" + data);
}
void SDKCallback::JumpPage(const std::string& data) { Log(LogKind::Info, "JumpPage:" + data); }
void SDKCallback::ShowTips(const std::string& tip) { Log(LogKind::Error, "ShowTips:" + tip); }

// --- the start ---

void Init(std::unique_ptr<SDKCallback> callback) {
  Log(LogKind::Error, "Init ZYQSDK");
  SDKLinkUI& own = SDKLinkUI::Made();
  // A second Init changes nothing, and the callback given to it is dropped.
  if (own.mInf) return;
  // Without a callback the plain SDKCallback serves, which only logs, so `mInf` is set from here
  // on.
  own.mInf = callback ? std::move(callback) : std::make_unique<SDKCallback>();
  // Written only while it is empty, so later starts keep the day of the first one.
  if (Settings::Get().GetText(kFirstDay).empty()) Settings::Get().SetText(kFirstDay, Today());

  Object::Make(SDKCallbackInf::kName).Add<SDKCallbackInf>();
  // The links are opened before "doInit", the first call that goes through one of them.
  own.user.open = own.log.open = own.analystics.open = true;
  auto activity = std::make_shared<const BridgeObject>();
  auto proxy = std::make_shared<const BridgeObject>(BridgeObject{SDKGetterInf()});
  // The second argument is true for a landscape screen: 1920 by 1080 gives true, a square one
  // false. The activity is an object without methods; the proxy carries those of SDKGetterInf.
  own.user.Call("doInit", {activity, Screen::Get().Height() < Screen::Get().Width(), proxy});
  Push::Init();
}

SDKCallback* mInf() {
  // Null until Init has run, whether SDKLinkUI is missing or just has no callback yet, so callers
  // have to check.
  SDKLinkUI* own = SDKLinkUI::Instance();
  return own ? own->mInf.get() : nullptr;
}

// True for the whole calendar day, however often the game starts. Before the first Init no day is
// stored, and the answer is false.
bool isFirstOpenDay() { return Settings::Get().GetText(kFirstDay) == Today(); }

// --- what the game asks for ---

void ShowAdAndVideo(int position, ShowResult resultCB) { Push::ShowAdAndVideo(position, std::move(resultCB)); }
void ExitGame() { User().Call("exitGame"); }

void SendStreamEvent(std::string_view eventName, std::string_view param, bool newUserEvent) {
  Count("SendStreamEvent", eventName, param, newUserEvent);
}
void SendStreamEventJson(std::string_view eventName, std::string_view json, bool newUserEvent) {
  Count("SendStreamEventJson", eventName, json, newUserEvent);
}

// --- settings from afar: those of the account first, then those that came with the package's data ---

bool hasRemoteConfig(std::string_view key) {
  // The other side is asked with an empty default, so a setting whose value is an empty text
  // counts as missing.
  return !User().Ask<std::string>("getRemoteStringParam", {std::string(key), ""}).empty();
}

// `Remote` is the type that crosses the link, wider than `T` for numbers: int64_t for int, double
// for float. `remote` is the same default in that type. `read` is used only for the kept settings,
// which are texts.
template <class T, class Remote>
static T Param(std::string_view key, T fallback, std::string_view operation, Remote remote, auto&& read) {
  if (hasRemoteConfig(key)) return T(User().Ask<Remote>(operation, {std::string(key), remote}, remote));
  const auto& kept = SDKLinkUI::Made().serverDynamicData;
  auto found = kept.find(key);
  return found == kept.end() ? fallback : read(found->second);
}
bool GetServerParamB(std::string_view key, bool defaultVal) {
  return Param(key, defaultVal, "getRemoteBooleanParam", defaultVal,
               [&](const std::string& text) { return ParseNumber(text, int(defaultVal)) > 0; });
}
int GetServerParamI(std::string_view key, int defaultVal) {
  return Param(key, defaultVal, "getRemoteLongParam", int64_t(defaultVal),
               [&](const std::string& text) { return ParseNumber(text, defaultVal); });
}
float GetServerParamF(std::string_view key, float defaultVal) {
  return Param(key, defaultVal, "getRemoteDoubleParam", double(defaultVal),
               [&](const std::string& text) { return ParseNumber(text, defaultVal); });
}
std::string GetServerParamS(std::string_view key, std::string_view defaultVal) {
  return Param(key, std::string(defaultVal), "getRemoteStringParam", std::string(defaultVal),
               [](const std::string& text) { return text; });
}

CallbackList<void(const std::string&)>& OnGotPackageListDataEvent() {
  return SDKLinkUI::Made().OnGotPackageListDataEvent;
}

void OnRefuseStoragePermission(Callback<void()> listener) {
  // The refusal may come before anybody listens. The flag remembers it, and the event is then
  // raised at once.
  SDKLinkUI& own = SDKLinkUI::Made();
  own.OnRefuseStoragePermissionEvent.Add(std::move(listener));
  if (own.isAlreadyRefuseStoragePermission) own.OnRefuseStoragePermissionEvent();
}

void checkObbStoragePermission(std::string_view tips) {
  // The listener may run much later, so it holds a copy of the text and not the view.
  OnRefuseStoragePermission([tips = std::string(tips)] { User().Call("showTipsDialog", {tips}); });
}

}  // namespace ZYQSDK
