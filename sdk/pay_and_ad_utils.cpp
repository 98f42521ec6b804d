/*
 * Passes what the game's screens do on to the publishers: page logs and ads go to ZYQSDK,
 * consumption logs and gift codes to QTessmar. Ads and codes are answered through callbacks, which
 * show the tips, pay the rewards and then tell the caller. QTessmar may have no instance, so it is
 * tested at each use.
 */
#include "sdk/pay_and_ad_utils.h"

#include "core/ask.h"
#include "core/error_reports.h"
#include "core/text.h"
#include "engine/log.h"
#include "save/local_save.h"
#include "sdk/qtessmar.h"
#include "sdk/zyqsdk.h"
#include "tables/registry.h"
#include "ui/window_ui.h"

using engine::LogKind;
using Vyx::Util::Utils::GetString;

namespace SDKTool {
namespace {

// Items of a gift code that are none of the equipment table.
constexpr int kGold = 50001, kDiamond = 50002, kNothing = 50003, kLevels = 50004;

// Pays one reward and notes it in `prize`, which gathers the results of several calls. Counts of
// zero or less, and kinds other than these two, bring nothing.
void GetCDKAward(const QRewardItem& item, GiftPrize& prize) {
  if (item.count <= 0) return;
  if (item.type == QRewardType::UpgradeItem && item.itemId == kLevels) {
    auto levels = LocalSave::GiveLevels(item.count).levels;
    prize.levels.insert(prize.levels.end(), levels.begin(), levels.end());
  }
  if (item.type != QRewardType::AddItem || item.itemId == kNothing) return;
  // Gold and diamonds have other ids in the save: 50001 becomes 10001 and 50002 becomes 10000,
  // while the rest keep theirs.
  const int id = item.itemId == kGold ? 10001 : item.itemId == kDiamond ? 10000 : item.itemId;
  // If Give hands out nothing, the item is left out of the prize, so that no window shows what the
  // player did not get.
  if (LocalSave::Give({LocalSave::Thing(id, item.count)}).list.empty()) return;
  LocalSave::EquipOne& one = prize.things.emplace_back();
  one.EquipID = id;
  one.Count = item.count;
}

// What the log says of a show: how it ended, what was shown, and why there was no prize.
std::string Outcome(std::string_view how, PushType type) { return GetString(how, ", 广告类型为： ", NameOf(type)); }
std::string Outcome(std::string_view how, PushType type, AdPlayResultCode code) {
  return GetString(Outcome(how, type), ", 错误状态为： ", NameOf(code));
}

}  // namespace

void PayAndAdUtils::Created() {
  Single::Created();
  if (auto* publisher = QTessmar::Instance()) publisher->RegisterSDKInf(std::make_unique<QSDKInf>());
}

void PayAndAdUtils::doSendPageLog(bool ispage, std::string_view from, std::string_view to, std::string_view mark) {
  ZYQSDK::SendStreamEvent(GetString(from, "_", to), mark, ispage);
}

void PayAndAdUtils::doPlayVideo(int videoPos, std::function<void(bool)> callFuc) {
  // Still false while ShowAdAndVideo runs, which tells a refusal on the spot from a later failure.
  // It is shared because the callback may outlive this function.
  auto began = std::make_shared<bool>(false);
  auto ended = [began, callFuc = std::move(callFuc)](bool ret, PushType type, AdPlayResultCode code, int) {
    if (!ret) {
      auto& tips = TipsUIManager::Get();
      if (code == AdPlayResultCode::OtherPlaying) tips.Show(ETips::Tips_AdIsPlay);
      if (code == AdPlayResultCode::Limit) tips.Show(ETips::Tips_AdLimit);
      if (code == AdPlayResultCode::CoolingDown) tips.Show(ETips::Tips_AdColl);
      // Refused at once, without a reason: else the button would seem dead.
      if (code == AdPlayResultCode::Unknown && !*began) tips.Show(ETips::Tips_AdNotReady);
    }
    // Called without a test, so callers must pass a function; an empty one would throw.
    callFuc(ret);
    engine::Log(LogKind::Error,
                ret ? Outcome("视频播放成功, 给予玩家奖励", type) : Outcome("视频播放失败", type, code));
  };
  ZYQSDK::ShowAdAndVideo(videoPos, std::move(ended));
  *began = true;
}

void PayAndAdUtils::doPlayScreen(int ScreenPos, std::function<void(bool)> callFuc) {
  ZYQSDK::ShowAdAndVideo(
      ScreenPos, [callFuc = std::move(callFuc)](bool ret, PushType type, AdPlayResultCode code, int) {
        callFuc(ret);
        engine::Log(LogKind::Info, ret ? Outcome("插屏播放成功", type) : Outcome("插屏播放失败", type, code));
      });
}

void PayAndAdUtils::doSendConsumeLog(int number, CostType cost, const LogData& data) {
  // The publisher gets the position in CostType, Coin 0 to SmallKey 3, so reordering the enum
  // would change what is logged.
  if (auto* publisher = QTessmar::Instance()) publisher->logSender.sendConsumeLog(number, int(cost), &data);
}

void PayAndAdUtils::doSendCdk(std::string_view cdk, std::function<void(const GiftPrize&)> callFuc) {
  // Emptied before asking, so a refused code leaves no rewards of the previous one behind.
  qRewardItems.clear();
  auto answered = [self = engine::Ref<PayAndAdUtils>(this), callFuc = std::move(callFuc)](
                      bool ok, const std::vector<QRewardItem>& rewards) {
    if (!ok) return TipsUIManager::Get().Show(ETips::Tips_CDKNotSure);
    // The answer may come when this object is gone. Only the list is skipped then; the payment
    // below needs no instance.
    if (self) self->qRewardItems = rewards;
    GiftPrize prize;
    for (const QRewardItem& item : rewards) GetCDKAward(item, prize);
    if (callFuc) callFuc(prize);
  };
  if (auto* publisher = QTessmar::Instance()) return publisher->GetCDKeyDataAndDealByGame(cdk, std::move(answered));
  // With no publisher, the code is treated like a refused one and shows the same tip.
  answered(false, {});
}

}  // namespace SDKTool
