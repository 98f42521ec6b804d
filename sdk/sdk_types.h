// What crosses between the game and its publishers' services.
#pragma once

#include <string>
#include <string_view>

enum class PushType { AD = 0, Video = 1, ZYQWall = 3 };  // what was shown: between two screens, for a prize, a wall

// How a show ended: well, skipped by a VIP, cooling down, at the day's limit, another one is on, nothing there,
// skipped, or in any other way.
enum class AdPlayResultCode { 成功, VIP跳过, CD, 上限, 其他广告播放中, 无数据, 跳过, 未知 };

// As they are written to the log.
std::string_view NameOf(PushType type);
std::string_view NameOf(AdPlayResultCode code);

enum class QRewardType { 添加物品, 升级物品, 解锁关卡 };                 // adds an item, upgrades one, opens levels
enum class QOpenLevelType { 解锁到指定关卡, 解锁后面关卡, 开启全关卡 };  // up to that one, the next ones, all

// One reward of a gift code.
struct QRewardItem {
  int itemId = 0, count = 0;
  QRewardType type = QRewardType::添加物品;
  bool operator==(const QRewardItem&) const = default;
};

// More about something that was paid for.
struct LogData {
  int pageName = 0, type = 0, forItemId = 0, itemCount = 0;
};

// What the first publisher's service asks the game.
class QSDKInf {
 public:
  virtual ~QSDKInf() = default;
  virtual void ShowAlertTip(std::string_view tip) = 0;
  virtual std::string getPackageData() = 0;
  virtual bool ChangeItemCount(int itemId, int count, bool isBasicDataAlreadyChanged) = 0;
  virtual void UpgradeItem(int itemId, int changeLevel, bool isBasicDataAlreadyChanged) = 0;
  virtual int GetGameLevel(bool isMaxLevel) = 0;
  virtual void OpenLevel(int levelCount, QOpenLevelType type) = 0;
  virtual void OnGotServerItemReward(std::string_view serverData) = 0;
};
