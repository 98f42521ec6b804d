// The first publisher's services, as the game calls them: an object of the start scene.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/object.h"
#include "sdk/sdk_types.h"

// What this publisher keeps a log of. The second one's services send it.
class QLogSender {
 public:
  void sendConsumeLog(int costCoinOrDiamondCount, int costItemId, const LogData& data);
};

class QTessmar : public engine::Component {
 public:
  static QTessmar* Instance() { return instance_.get(); }

  void RegisterSDKInf(std::unique_ptr<QSDKInf> inf) { inf_ = std::move(inf); }  // in place of an earlier one

  // Asks for what a gift code brings and grants nothing itself. `callback` is called once.
  using CDKeyResult = std::function<void(bool ok, const std::vector<QRewardItem>& rewards)>;
  void GetCDKeyDataAndDealByGame(std::string_view cdKey, CDKeyResult callback);

  QLogSender logSender;

  void Created() override { instance_ = this; }
  void FirstRun() override;  // starts the publishers' services

 private:
  static inline engine::Ref<QTessmar> instance_;
  std::unique_ptr<QSDKInf> inf_;
};
