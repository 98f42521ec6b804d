/*
 * The game's door to the ad module: each request is passed on to the one AdModule, which InitSDK
 * makes. Until then, requests end at once with false and NO_CONFIG, and questions about ready
 * advertisements get a no. In the editor no module is made, and ShowAd and the checks answer as if
 * all went well, so that the game can be played through there.
 */
#include "ads/module/qads_api.h"

#include <algorithm>

#include "ads/module/ad_module.h"
#include "engine/numbers.h"
#include "engine/scene.h"
#include "engine/settings.h"

using namespace engine;

namespace QAdModule {

using LogHelper::logI;

namespace QAdsAPI {
namespace {

AdStatus Show(int position, AdType pool, bool bottom, std::string_view colour, Done callback) {
  if (AdModule* module = AdModule::Instance()) return module->Show(position, pool, bottom, colour, std::move(callback));
  if (callback) callback(false);
  return AdStatus::NO_CONFIG;
}

std::string ControlOf(AdType pool) {
  const AdPool* found = AdModule::Instance() ? AdModule::Instance()->pools.PoolOf(pool) : nullptr;
  return found ? found->control : "";
}

// What is no number counts as 0.
std::vector<int> NumbersIn(std::string_view list) {
  std::vector<int> numbers;
  // For "3,x,7" the parts give 3, 0 and 7. The last part has no comma, so nothing is cut off and
  // the loop ends; an empty text still gives a single 0.
  for (size_t end = 0; end != list.npos; list.remove_prefix(end == list.npos ? 0 : end + 1)) {
    end = list.find(',');
    numbers.push_back(ParseNumber(list.substr(0, end), 0));
  }
  return numbers;
}

}  // namespace

void InitSDK() {
  Log(LogKind::Info, "Init Ads Module");
  Settings::Get().SetText(kFirstInit, GetDayKey());
  // A second call writes the day again but keeps the module that is there.
  if (!sdk::inEditor && !AdModule::Instance()) Object::Make("__dynamic_event__").Add<AdModule>();
}

AdStatus ShowAd(int position, Done callback) {
  if (!sdk::inEditor) return Show(position, position < 0 ? AdType::Video : AdType::AD, false, "", std::move(callback));
  if (callback) callback(true);
  return AdStatus::READY;
}

AdStatus ShowBanner(int position, std::string_view argb, bool bottom, Done callback) {
  logI("ShowBanner: {0}, {1}", bottom, argb);
  // The callback is copied here because the next line moves it away.
  if (AdModule* module = AdModule::Instance()) module->banner = {position, std::string(argb), bottom, callback};
  return Show(position, AdType::Banner, bottom, argb, std::move(callback));
}

int GetBannerHeight() { return platform.Ask<int>("getBannerHeight"); }

void HideBanner() {
  if (AdModule* module = AdModule::Instance()) module->banner.reset();
  platform.Call("hideBanner");
}

bool HasBannerShow() { return platform.Ask<bool>("isBannerShown"); }

bool hasReadyAd(int position, AdType pool) {
  AdModule* module = AdModule::Instance();
  return sdk::inEditor || (module && module->CanShow(position, pool));
}

bool canPlayToday(int position, AdType pool) {
  AdModule* module = AdModule::Instance();
  return sdk::inEditor || (module && module->pools.CanPlayToday(position, pool));
}

bool checkCanShowEnter(AdType pool, int position) {
  if (sdk::inEditor) return true;
  if (!canPlayToday(position, pool)) return false;
  std::string places = ControlOf(pool);
  // An empty list allows every place, as "all" does. With "-1,-2" the place -2 passes and -3 does
  // not. A pool that does not exist was already refused by canPlayToday.
  return places.empty() || places == "all" || (places != "none" && std::ranges::count(NumbersIn(places), position));
}

std::string getDisplayPosInfo(AdType pool) {
  std::vector<int> places = NumbersIn(ControlOf(pool));
  // Prize videos have negative positions in ShowAd, so "1,-2" comes out as [-1,-2].
  for (int& place : places) place = place > 0 ? -place : place;
  return WriteJson(JsonFrom(places));
}

void SetVIP(bool vip) { Settings::Get().SetInt(kVip, vip); }

}  // namespace QAdsAPI

}  // namespace QAdModule
