// What the second publisher keeps a log of: runs, what is paid for, and the way through the screens.
#include "core/text.h"
#include "sdk/game_log.h"
#include "sdk/zyqsdk_link.h"

namespace ZYQSDK {
namespace {

using enum QLogType;

void Send(QLogType type, const sdk::LogFields& fields) { sdk::SendLog(SDKLinkUI::Made().log, type, fields, "sendLog"); }

// 0 means that there is no game to ask; a game that doesn't override GetGameLevel says 1.
int Level(bool highest) { return mInf() ? mInf()->GetGameLevel(highest) : 0; }

}  // namespace

// A start is sent under RunEnded too, with kRunBegins where the result would stand. Revivals,
// distance and score are -1, as there are none yet.
void SendStartGameLog() { Send(RunEnded, sdk::PlayLog(sdk::kRunBegins, Level(false), -1, -1, -1, 0, 0)); }

void SendGameOverLog(bool isWin, int revieveCount, float distance, float score, int gameTimeSeconds,
                     int coinCollection) {
  Send(RunEnded, sdk::PlayLog(isWin, Level(false), revieveCount, distance, score, gameTimeSeconds, coinCollection));
}

void SendConsumeLog(bool isBuyItem, int costCount, int coinOrDiamondId, int itemIdFor, int consumePath) {
  // The prefix tells the two kinds apart: item 12 becomes "1_12" when an item is bought and "4_12"
  // otherwise. The level is the highest one here, not the current one as in the run logs.
  Send(PaidFor, {{"setConsumeHeroId", Vyx::Util::Utils::GetString(isBuyItem ? "1_" : "4_", itemIdFor)},
                 {"setConsumeCardNum", coinOrDiamondId},
                 {"setConsumeItemId", itemIdFor},
                 {"setConsumeDiamondNum", costCount},
                 {"setConsumePath", consumePath},
                 {"setConsumeMaxLevel", Level(true)}});
}

void SendPageLog(bool isPage, std::string_view from, std::string_view to, std::string_view mark) {
  Send(PageLeft, sdk::PageLog(isPage, from, to, mark));
}

}  // namespace ZYQSDK
