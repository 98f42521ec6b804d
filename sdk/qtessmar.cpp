#include "sdk/qtessmar.h"

#include <algorithm>

#include "engine/device.h"
#include "sdk/reward_text.h"
#include "sdk/zyqsdk.h"

void QLogSender::sendConsumeLog(int costCoinOrDiamondCount, int costItemId, const LogData& data) {
  if (!engine::Device::Get().Online()) return;
  ZYQSDK::SendConsumeLog(data.type == 1, costCoinOrDiamondCount, costItemId, data.forItemId, data.pageName);
}

void QTessmar::FirstRun() { ZYQSDK::Init(); }

void QTessmar::GetCDKeyDataAndDealByGame(std::string_view cdKey, CDKeyResult callback) {
  if (!engine::Device::Get().Online()) return callback(false, {});
  ZYQSDK::getCDKey(cdKey, [callback = std::move(callback)](const std::string& answer, const ZYQSDK::Rewards&) {
    auto read = sdk::ParseRewards(answer);
    if (read.status != 1 || !read.rewards) return callback(false, {});
    std::vector<QRewardItem> items;
    for (const sdk::RewardText& reward : *read.rewards) {
      bool known = reward.type >= 1 && reward.type <= 3;
      items.push_back({reward.id, reward.count, QRewardType(known ? reward.type - 1 : 0)});
    }
    callback(true, items);
  });
}
