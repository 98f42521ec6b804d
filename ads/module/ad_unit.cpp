/*
 * Carries advertisements over to the Java class on the phone and its reports back, and counts the
 * plays of each day in the settings. Description packs a unit into JSON with a part named
 * "revert", and EventData::Parse reads the same fields out of that part of a report, which is how
 * a report finds its unit again. The play counts need no reset, since the day is part of each key.
 */
#include "ads/module/ad_unit.h"

#include <cstdio>

#include "core/game_time.h"
#include "engine/numbers.h"
#include "engine/settings.h"
#include "sdk/opt_json.h"

using namespace engine;
using namespace sdk;
using namespace Vyx::Util::Utils;

namespace QAdModule {
namespace {

// In the order of AdType, whose number is the index. The first name is also part of the stored
// play keys, so changing one starts that day's counts afresh.
constexpr struct {
  const char *name, *adName;
} kTypes[kPools] = {{"AD", "ScreenAd"},
                    {"Video", "Video"},
                    {"Banner", "Banner"},
                    {"ScreenVideo", "ScreenVideo"},
                    {"NativeModel", "NativeModel"},
                    {"NatveRendering", "NativeRender"},
                    {"OpenScreen", "OpenAd"}};

// To be asked before kTypes is indexed: Null is -1, and a type read from a report may be any
// number.
bool IsPool(AdType type) { return int(type) >= 0 && int(type) < kPools; }

const JavaOperation kOperations[] = {
    {"hasAdType", {AsText, AsInt}, false},
    {"ShowAd", {AsInt, AsText}, false},  // false: it could not be asked
    {"getAdConfig", {AnswerTo, OnStringResult::kMethod}, {}, {}, "getADConfig_Result_Callback_"},
    {"getDefaultAdConfig", {}, ""},
    {"LoadAd", {AsInt, AsText}},
    {"getBannerHeight"},
    {"isBannerShown"},
    {"hideBanner"},
    {"setEventObjName", {AsText}},
    {"sendQVLog", {AsText, AsInt, AsInt, AsText, AsText}},
    {"sendFirebaseLog", {AsText, AsText}},
    {"sendFacebookLog", {AsText, AsText}},
    {"checkIsVIP"},
    {"log", {AsText}},
};

std::string Key(const AdDetail& unit) {
  // The pool is not in the key, so a unit that lies in two pools under the same type has one count
  // for both.
  return GetString(GetDayKey(), "_pushitem_", NameOf(unit.mAdUnitType), "_", unit.mAdAppID, "_", unit.mAdUnitID);
}
std::string Key(int position) { return GetString("position_", position, "_", GetDayKey()); }

// The sum is taken as a double, so that one more than the largest int does not overflow before
// ToInt sees it.
void Count(const std::string& key) { Settings::Get().SetInt(key, ToInt(Settings::Get().GetInt(key) + 1.)); }

}  // namespace

// Stands below its table because objects of one file are set up from top to bottom.
const JavaClass platform("com.solvane.gp.sdks.AdAPIV2", kOperations);

std::string NameOf(AdType type) {
  return type == AdType::Null ? "Null" : IsPool(type) ? kTypes[int(type)].name : ToText(int(type));
}

std::string_view AdName(AdType type) { return IsPool(type) ? kTypes[int(type)].adName : "unkown"; }

Json AdDetail::Description() const {
  // The outer fields do not name the pool; without this part Parse could not tell where to look
  // for the unit.
  Json::Object revert{
      {"channel", mAdPlat}, {"ecpm", mAdUnitECPM}, {"limit", mAdUnitLimit}, {"unitType", int(mAdUnitType)},
      {"appId", mAdAppID},  {"appKey", mAdAppKey}, {"unit", mAdUnitID},     {"pool", int(pool)}};
  return Json::Object{{"channel", mAdPlat},
                      {"type", int(mAdUnitType)},
                      {"appId", mAdAppID},
                      {"appKey", mAdAppKey},
                      {"unit", mAdUnitID},
                      {"bottom", bottom},
                      {"bgColor", bgColor ? Json(*bgColor) : Json()},
                      {"revert", std::move(revert)}};
}

std::string AdDetail::Text() const {
  return GetString("广告平台[", mAdPlat, "] 广告类型[", NameOf(mAdUnitType), "] 广告ID[", mAdAppID, "] 广告单元[",
                   mAdUnitID, "] 日上限[", mAdUnitLimit, "] ECPM[", mAdUnitECPM, "] ");
}

EventData EventData::Parse(std::string_view text) {
  EventData event;
  Json json = ParseObject(text);
  // Without this part the event keeps an empty network and unit. With it, a type or pool that is
  // left out becomes -1, which is Null.
  if (const Json& unit = json["revert"]; unit.IsObject()) {
    event.channel = optString(unit, "channel");
    event.unit = optString(unit, "unit");
    event.type = AdType(optInt(unit, "unitType", -1));
    event.poolType = AdType(optInt(unit, "pool", -1));
  }
  event.code = optInt(json, "code");
  event.message = optString(json, "msg");
  return event;
}

std::string EventData::Fault() const { return GetString(code, "_", message); }

std::string GetDayKey() { return NormalizeTimpstamp0(GetLocalTime()); }

int PlaysToday(const AdDetail& unit) { return Settings::Get().GetInt(Key(unit)); }
int PlaysToday(int position) { return Settings::Get().GetInt(Key(position)); }
void CountPlay(const AdDetail& unit) { Count(Key(unit)); }
void CountPlay(int position) { Count(Key(position)); }

void SendQVLog(std::string_view network, AdType type, int position, std::string_view message, std::string_view unit) {
  platform.Call("sendQVLog", {std::string(network), int(type), position, std::string(message), std::string(unit)});
}

void SendEvent(std::string_view name, std::string_view value) {
  for (const char* to : {"sendFirebaseLog", "sendFacebookLog"}) {
    platform.Call(to, {std::string(name), std::string(value)});
  }
}

// The phone's log gets the line alone; the kind is dropped on that way.
void LogHelper::Write(LogKind kind, const std::string& line) {
  if (useSDKLog) {
    platform.Call("log", {line});
  } else {
    Log(kind, line);
  }
}

}  // namespace QAdModule
