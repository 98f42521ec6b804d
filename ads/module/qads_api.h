// The publisher's ad module: it loads advertisements of several networks ahead, those that pay best first, and shows
// them. The game asks for one through sdk/pay_and_ad_utils.h. Main thread only.
#pragma once

#include <string>
#include <string_view>

#include "ads/module/ad_unit.h"

namespace QAdModule {

// What came of a request. PALY is how the others spell it.
enum class AdStatus { VIP, NO_ADVANCE, RATE_SKIP, NO_CONFIG, NO_READY, ERROR, PLAYING, PALY_TIMES_LIMIT, READY };

namespace QAdsAPI {

void InitSDK();  // once, with the game

// `callback` is called once: at once with false when nothing is shown, else when the show has ended. A video for a
// prize at a negative position, an advertisement between two screens at others.
AdStatus ShowAd(int position, Done callback);

// A banner that is not there yet is shown as soon as one has been loaded; `callback` then hears of it once more.
AdStatus ShowBanner(int position, std::string_view argb, bool bottom, Done callback);
int GetBannerHeight();
void HideBanner();
bool HasBannerShow();

bool hasReadyAd(int position, AdType pool);
bool canPlayToday(int position, AdType pool);
bool checkCanShowEnter(AdType pool, int position);  // whether a button for it is worth showing
std::string getDisplayPosInfo(AdType pool);         // where the publisher wants it offered: "[-1,-2]"

void SetVIP(bool vip);  // sees nothing between two screens

}  // namespace QAdsAPI

}  // namespace QAdModule
