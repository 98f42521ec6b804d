// What crosses between the game and its publishers' services.
#pragma once

#include <string>
#include <string_view>

enum class PushType { AD = 0, Video = 1, ZYQWall = 3 };  // what was shown: between two screens, for a prize, a wall

// How a show ended. Its own words for that stand in the log.
enum class AdPlayResultCode { Success, VipSkip, CoolingDown, Limit, OtherPlaying, NoData, Skip, Unknown };

// As they are written to the log.
std::string_view NameOf(PushType type);
std::string_view NameOf(AdPlayResultCode code);

enum class QRewardType { AddItem, UpgradeItem, OpenLevels };
enum class QOpenLevelType { UpTo, Next, All };  // levels up to that one, the next ones, all

// One reward of a gift code.
struct QRewardItem {
  int itemId = 0, count = 0;
  QRewardType type = QRewardType::AddItem;
  bool operator==(const QRewardItem&) const = default;
};

// What is kept a log of: how a run ended, what was paid for and won, what was pressed, which screens were gone to and
// seen.
enum class QLogType { RunEnded = 1, PaidFor = 2, Won = 5, Temporary = 6, Pressed = 7, PageLeft = 8, PageSeen = 10 };
enum class QPayReason { BuyItem = 1, UpgradeItem = 4 };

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
