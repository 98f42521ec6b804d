// Advertisements and the publisher's other games, as the second publisher's services offer them. What the game shows
// comes from the publisher's ad module; the phone's own push service below it is there for those who want it.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "ads/module/qads_api.h"
#include "sdk/java_class.h"
#include "sdk/sdk_types.h"

// Another game of the publisher.
struct GameShowData {
  int id = 0;
  std::string title, icon, description, downloadUrl, img, banner, packageName;
  bool isHorizontal = false;
};

namespace Push {

using ShowResult = std::function<void(bool success, PushType type, AdPlayResultCode code, int value)>;
using Done = std::function<void(bool)>;
using QAdModule::AdType;
namespace QAdsAPI = QAdModule::QAdsAPI;

inline void Init() { QAdsAPI::InitSDK(); }

// `callback` is called once: at once for a refusal, else when the show has ended.
void ShowAdAndVideo(int position, ShowResult callback);

inline void ShowBanner(int position, std::string_view bgColor_argb, bool bottom, Done callback) {
  QAdsAPI::ShowBanner(position, bgColor_argb, bottom, std::move(callback));
}
inline int GetBannerHeight() { return QAdsAPI::GetBannerHeight(); }
inline void HideBanner() { QAdsAPI::HideBanner(); }
inline bool HasBannerShow() { return QAdsAPI::HasBannerShow(); }

inline bool canPlayToday(int pos, PushType type) {
  return QAdsAPI::canPlayToday(pos, type == PushType::AD ? AdType::AD : AdType::Video);
}
inline bool isVideoReady() { return QAdsAPI::hasReadyAd(0, AdType::Video); }
inline bool isAdReady(int position) { return QAdsAPI::hasReadyAd(position, AdType::AD); }
inline bool checkCanDisplayVideoEnter(int position) { return QAdsAPI::checkCanShowEnter(AdType::Video, position); }
std::string getVideoPosInfo();
inline void SetIsVIP(bool isVIP) { QAdsAPI::SetVIP(isVIP); }

}  // namespace Push

// The phone's push service. Nothing in the game asks it.
namespace ZYQSDKPUSH {

// What it is asked for, by name: "SendGamePromotionLog", "SetIsVIP", "canShowMoreGame", … These give more than a plain
// answer:
extern const sdk::JavaClass service;

std::vector<GameShowData> Parse(std::string_view data);  // of "GetGamePromotionData"
int GetBannerHeight();
bool canPlayToday(int pos, PushType type);
// Each calls `callback` once, when it has ended or cannot be shown.
void ShowAdAndVideo(int position, Push::ShowResult callback);
void ShowBanner(int position, std::string_view bgColor_argb, bool bottom, Push::ShowResult callback);
void ShowNative(int position, int x, int y, int height, Push::ShowResult callback, int bgColor);

}  // namespace ZYQSDKPUSH
