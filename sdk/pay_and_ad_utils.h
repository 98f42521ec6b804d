// The way of the game's screens to its publishers: what players press and see is counted, videos are shown, gift codes
// are paid. Windows that offer a prize for a video call playAd (ads/play_ad.h).
//
//   SDKTool::CountPage(SDKTool::kOutsideRun, "playShop_button");
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "core/single.h"
#include "save/purse.h"
#include "sdk/sdk_types.h"

namespace SDKTool {

// What a gift code has brought, for whoever shows it: it is the player's already.
struct GiftPrize {
  std::vector<LocalSave::EquipOne> things;
  std::vector<LocalSave::NewLevel> levels;
};

inline constexpr std::string_view kOutsideRun = "游戏外", kInRun = "游戏内";  // where a page log comes from

class PayAndAdUtils : public core::Single<PayAndAdUtils> {
 public:
  enum class CostType { Coin, Diamond, BigKey, SmallKey };

  // These need no instance.
  static void doSendPageLog(bool ispage, std::string_view from, std::string_view to, std::string_view mark);
  // Calls `callFuc` once: with true when the prize is to be given. Says why there was no video.
  static void doPlayVideo(int videoPos, std::function<void(bool)> callFuc);
  static void doPlayScreen(int ScreenPos, std::function<void(bool)> callFuc);

  static void doSendConsumeLog(int number, CostType cost, const LogData& data);

  // Pays what a gift code brings, then calls `callFuc`; a code that is no good shows a tip and changes nothing.
  void doSendCdk(std::string_view cdk, std::function<void(const GiftPrize&)> callFuc);

  std::vector<QRewardItem> qRewardItems;  // of the last gift code

  void Created() override;
};

// All of the game's own pages and buttons are counted like this.
inline void CountPage(std::string_view from, std::string_view to) {
  PayAndAdUtils::doSendPageLog(false, from, to, "1");
}

}  // namespace SDKTool
