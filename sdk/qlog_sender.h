// What the first publisher keeps a log of: runs, what is paid for and won, the way through the screens. On a phone of
// its own platform its side collects the fields of one log; elsewhere the second publisher's services send it. What
// happens without a network is not kept.
#pragma once

#include <string>
#include <string_view>

#include "core/singletons.h"
#include "engine/object.h"
#include "sdk/sdk_types.h"

struct QGameEvent;

class QLogSender {
 public:
  static void Initialize();  // from then on currencies spent in the publisher's item store are logged

  static void SendStartGameLog();
  static void sendPlayLog(bool isWin, int revieveCount, float distance, float score, int gameTimeSeconds,
                          int coinCollection);
  static void sendPlayLog(int code, int revieveCount, float distance, float score, int gameTimeSeconds,
                          int coinCollection);  // 1: won, 0: lost, -100: begun
  static void sendConsumeLog(int costCoinOrDiamondCount, int costItemId, const LogData* data);
  // The same for a change of the game's own items: only spent currencies count.
  static void OnItemCountChangeEvt(int itemId, int changeNum, const LogData* data);
  static void SendPageLog(bool isPage, std::string_view from, std::string_view to, std::string_view mark);

  // The same of another game, in its own words.
  static void send307ConsumeLog(QPayReason costType, int costForItem, int costCount, int costItemId, int countAfterCost,
                                int levelAfterCost, int pageId);
  static void send307PlayLog(int result, int costItemId, int itemCostCount, int modeName, int diamondNumRemain,
                             std::string_view roleIds, int playerLevel, int gameTimeSeconds);
  static void send307ProductLog(int type, std::string_view items, std::string_view param1, std::string_view param2);

  static std::string GetData(const LogData* data);  // "1_7": why and for what
};

// Pages of the game by number: logs name the one that is on top.
class QLogPageManager : public CInstance<QLogPageManager> {
 public:
  int curTopPage = -1;
};
