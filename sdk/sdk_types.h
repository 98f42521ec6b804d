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

// What is kept a log of: how a run ended, what was paid for and won, what was pressed, which screens were gone to and
// seen.
enum class QLogType {
  死亡日志 = 1,
  消费日志 = 2,
  产出日志 = 5,
  临时日志 = 6,
  点击日志 = 7,
  页面跳转日志 = 8,
  界面展示日志 = 10
};
enum class QPayReason { 购买物品 = 1, 升级物品 = 4 };  // to buy an item, to upgrade one

// More about something that was paid for.
struct LogData {
  int pageName = 0, type = 0, forItemId = 0, itemCount = 0;

  static LogData Get(int type, int forItemId, int count, int pageName);  // no page: the one that is on top
  static bool IsNullOrEmpty(const LogData* data);                        // says in the log what it lacks
};

// What the first publisher's service asks the game. These are the answers of this one: it keeps its items, levels and
// currencies itself, and the publisher changes none.
class QSDKInf {
 public:
  virtual ~QSDKInf() = default;
  virtual void ShowAlertTip(std::string_view /*tip*/) {}
  virtual std::string getPackageData() { return " "; }
  virtual bool ChangeItemCount(int /*itemId*/, int /*count*/, bool /*isBasicDataAlreadyChanged*/) { return false; }
  virtual void UpgradeItem(int /*itemId*/, int /*changeLevel*/, bool /*isBasicDataAlreadyChanged*/) {}
  virtual int GetGameLevel(bool /*isMaxLevel*/) { return -1; }
  virtual void OpenLevel(int /*levelCount*/, QOpenLevelType) {}
  virtual void OnGotServerItemReward(std::string_view /*serverData*/) {}
};
