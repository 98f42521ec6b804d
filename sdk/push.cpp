/*
 * Shows advertisements in two separate ways that report through the same ShowResult. Push forwards
 * to the ad module, which tells only whether a show went well, so the type, code and number are
 * filled in here. ZYQSDKPUSH calls a Java class through kRows; each show gets its own receiver
 * object, whose name goes along with the call so that a message can come back to it. That message,
 * or a refusal in ShowAndHear, passes on the result and destroys the object.
 */
#include "sdk/push.h"

#include <algorithm>
#include <utility>

#include "engine/log.h"
#include "engine/numbers.h"
#include "sdk/java_class.h"
#include "sdk/opt_json.h"

using namespace engine;
using namespace sdk;

namespace {

// -1 gives Video, 0 and above give AD.
PushType TypeAt(int position) { return position < 0 ? PushType::Video : PushType::AD; }

}  // namespace

void Push::ShowAdAndVideo(int position, ShowResult callback) {
  Log(LogKind::Error, "ShowAdAndVideo>>>" + ToText(position));
  // The position is captured by value because the show may end after this function has returned;
  // the type is worked out from it then.
  QAdsAPI::ShowAd(position, [position, callback = std::move(callback)](bool good) {
    if (callback) callback(good, TypeAt(position), good ? AdPlayResultCode::Success : AdPlayResultCode::Unknown, 0);
  });
}

std::string Push::getVideoPosInfo() {
  Log(LogKind::Error, "由于该方法在不同平台的实现不一样，请改用checkCanDisplayVideoEnter方法调用");
  return QAdsAPI::getDisplayPosInfo(AdType::Video);
}

// --- the phone's push service ---

namespace ZYQSDKPUSH {
namespace {

// The false in the three show rows is what ShowAndHear compares the answer with; another value
// there would leave its receiver waiting.
const JavaOperation kRows[] = {
    {"GetGamePromotionData", {AsBool, AsInt}, {}, "GetPushDataJson"},
    {"SendGamePromotionLog", {AsInt, AsText}},
    {"CallPushEvent", {AsInt, AsInt}},
    {"SetIsVIP", {AsBool}, {}, "SetIsVip"},
    {"ShowAdAndVideo", {AsInt, AsText}, false, "ShowWithCallbackName", {}, {}, false},
    {"ShowBanner", {AsInt, AsText, AsBool, AsText}, false, {}, {}, {}, false},
    {"ShowNative", {AsInt, AsInt, AsInt, AsInt, AsInt, AsText}, false, {}, {}, {}, false},
    {"GetBannerHeight", {}, {}, "getBannerHeight"},
    {"isLimit", {AsInt, AsInt}},
    {"isVideoReady", {AnswerTo}, "1", "isVideoReadyT", "isVideoReady__", {}, "1"},  // "1" for yes
    {"isAdReady", {AsInt, AnswerTo}, "1", "isAdReadyT", "isAdReady___", {}, "1"},
    {"HideNative", {false}},
    {"HideBanner"},
    {"HasBannerShow"},
    {"canShowMoreGame", {}, {}, "canAppWallShow", {}, {}, true},
    {"startMoreGame", {}, {}, "showAppWall"},
    {"getVideoPosInfo", {}, ""},
};

// Hears how a show ended: a method for each way, with the type of the show and sometimes a number: "1_30.5".
class GameAdResultCallback : public Component {
 public:
  Push::ShowResult OnResultEvt;

  struct Message {
    const char* name;
    bool success;
    AdPlayResultCode code;
  };
  // The index of a row is also the template argument of Hear, so a row added here is registered by
  // Fields without further code.
  static constexpr Message kMessages[] = {
      {"OnSuccess", true, AdPlayResultCode::Success},       {"OnVIPSkip", true, AdPlayResultCode::VipSkip},
      {"OnFail", false, AdPlayResultCode::Unknown},         {"OnSkip", false, AdPlayResultCode::Skip},
      {"OnNoData", false, AdPlayResultCode::NoData},        {"OnPlaying", false, AdPlayResultCode::OtherPlaying},
      {"OnLimit", false, AdPlayResultCode::Limit},          {"OnCD", false, AdPlayResultCode::CoolingDown},
      {"OnZYQWallReward", true, AdPlayResultCode::Success},
  };

  template <size_t i>
  void Hear(const std::string& text) {
    const Message& message = kMessages[i];
    Log(LogKind::Error, message.name + (":" + text));
    // "1_30.5" gives type 1 and the number 30.5, which ToInt makes an int. Without '_' the whole
    // text is the type and the number is 0.
    size_t end = text.find('_');
    auto type = PushType(ParseNumber(std::string_view(text).substr(0, end), 0));
    float value = end == text.npos ? 0 : ParseNumber(std::string_view(text).substr(end + 1), 0.f);
    // The callback is taken out before the object is destroyed, so it can still be called
    // afterwards, and a second message would find none.
    auto result = std::exchange(OnResultEvt, {});
    Destroy(&GetObject());
    if (result) result(message.success, type, message.code, ToInt(value));
  }
  void Fields(engine::Fields& f) {
    [&]<size_t... i>(std::index_sequence<i...>) { (f.Method(kMessages[i].name, &GameAdResultCallback::Hear<i>), ...); }
    (std::make_index_sequence<std::size(kMessages)>());
  }
};

// `ask` gets the name of who hears how it ended; it is answered false when that cannot be asked.
template <class F>
void ShowAndHear(std::string_view tag, int position, Push::ShowResult callback, F ask) {
  auto& receiver = MakeReceiver(tag).Add<GameAdResultCallback>();
  // Copied, not moved: the refusal below still needs it.
  receiver.OnResultEvt = callback;
  // Anything but an explicit false counts as accepted, and from then on the receiver has to
  // answer.
  if (ask(std::string(receiver.Name())) != BridgeValue(false)) return;
  Destroy(&receiver.GetObject());
  if (callback)
    callback(inEditor, TypeAt(position), inEditor ? AdPlayResultCode::Success : AdPlayResultCode::Unknown, 0);
}

}  // namespace

const JavaClass service("com.solvane.gp.sdks.ad.AdSDKApi", kRows);

std::vector<GameShowData> Parse(std::string_view data) {
  std::vector<GameShowData> games;
  const Json list = ParseJson(data).value_or(Json());
  for (const Json& one : list.Items()) {
    // An entry without a numeric id is skipped; the others are kept.
    auto id = ParseNumber<int>(optString(one, "id"));
    if (!id) continue;
    // Filled by position, so the order must follow the fields of GameShowData: "url_scheme" lands
    // in packageName.
    games.push_back({*id, optString(one, "title"), optString(one, "icon"), optString(one, "description"),
                     optString(one, "download_link"), optString(one, "img"), optString(one, "banner"),
                     optString(one, "url_scheme"), optInt(one, "screen") == 1});
  }
  return games;
}

int GetBannerHeight() { return std::min(service.Ask<int>("GetBannerHeight"), 150); }
bool canPlayToday(int pos, PushType type) { return !service.Ask<bool>("isLimit", {pos, int(type)}); }

void ShowAdAndVideo(int position, Push::ShowResult callback) {
  ShowAndHear("AdCallback_", position, std::move(callback), [&](const std::string& to) {
    return service.Call("ShowAdAndVideo", {position, to});
  });
}
void ShowBanner(int position, std::string_view bgColor_argb, bool bottom, Push::ShowResult callback) {
  ShowAndHear("BannerCallback_", position, std::move(callback), [&](const std::string& to) {
    return service.Call("ShowBanner", {position, std::string(bgColor_argb), bottom, to});
  });
}
void ShowNative(int position, int x, int y, int height, Push::ShowResult callback, int bgColor) {
  ShowAndHear("NativeCallback_", position, std::move(callback), [&](const std::string& to) {
    // The position comes fifth here, not first. The row takes five ints, so a swapped pair would
    // still compile.
    return service.Call("ShowNative", {x, y, height, bgColor, position, to});
  });
}

}  // namespace ZYQSDKPUSH
