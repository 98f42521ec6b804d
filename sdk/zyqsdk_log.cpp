// What the second publisher keeps a log of: runs, what is paid for, and the way through the screens. Its side on the
// phone collects the fields of one log between its beginning and its end.
#include "sdk/zyqsdk_link.h"

using sdk::AsInt, sdk::AsText;

namespace ZYQSDK {

static const sdk::JavaOperation kLog[] = {
    {"InitLog", {AsInt}, {}, "initLogT"},
    {"SendLog", {AsInt}, {}, "sendLog"},

    {"SetDeathScore", {AsInt}, {}, "setDeathScore"},
    {"SetDeathDistance", {AsInt}, {}, "setDeathDistance"},
    {"SetDeathRoadName", {AsInt}, {}, "setDeathRoadName"},
    {"SetDeathRevieveCount", {AsInt}, {}, "setDeathRevieveCount"},
    {"SetDeathItemCosts", {AsText}, {}, "setDeathItemCosts"},
    {"SetDeathDiamondNum", {AsInt}, {}, "setDeathDiamondNum"},
    {"SetDeathResult", {AsInt}, {}, "setDeathResult"},
    {"SetDeathItems", {AsText}, {}, "setDeathItems"},
    {"SetDeathGameStar", {AsInt}, {}, "setDeathGameStar"},
    {"SetDeathCoinCollection", {AsInt}, {}, "setDeathCoinCollection"},
    {"SetDeathGameTime", {AsInt}, {}, "setDeathGameTime"},
    {"SetDeathPath", {AsInt}, {}, "setDeathPath"},
    {"SetDeathHeroId", {AsText}, {}, "setDeathHeroId"},

    {"SetConsumeItemId", {AsInt}, {}, "setConsumeItemId"},
    {"SetConsumeDistance", {AsInt}, {}, "setConsumeDistance"},
    {"SetConsumeMaxLevel", {AsInt}, {}, "setConsumeMaxLevel"},
    {"SetConsumeCardNum", {AsInt}, {}, "setConsumeCardNum"},
    {"SetConsumeDiamondNum", {AsInt}, {}, "setConsumeDiamondNum"},
    {"SetConsumePath", {AsInt}, {}, "setConsumePath"},
    {"SetConsumeHeroId", {AsText}, {}, "setConsumeHeroId"},

    {"SetPageType", {AsInt}, {}, "setPageType"},
    {"SetPageFrom", {AsText}, {}, "setPageFrom"},
    {"SetPageTo", {AsText}, {}, "setPageTo"},
    {"SetPageRemark", {AsText}, {}, "setPageRemark"},
};
const std::span<const sdk::JavaOperation> kLogRows = kLog;

namespace {

using enum QLogType;
constexpr int kRunBegins = -100;

struct Field {
  std::string_view set;
  engine::BridgeValue value;
};
void Send(QLogType type, std::initializer_list<Field> fields) {
  const sdk::JavaClass& log = SDKLinkUI::Made().log;
  log.Call("InitLog", {int(type)});
  for (const Field& field : fields) log.Call(field.set, {field.value});
  log.Call("SendLog", {int(type)});
}

int Level(bool highest) { return mInf() ? mInf()->GetGameLevel(highest) : 0; }

void SendPlayLog(int code, int revieveCount, float distance, float score, int gameTimeSeconds, int coinCollection) {
  Send(死亡日志, {{"SetDeathScore", score},
                  {"SetDeathDistance", distance},
                  {"SetDeathRoadName", Level(false)},
                  {"SetDeathRevieveCount", revieveCount},
                  {"SetDeathCoinCollection", coinCollection},
                  {"SetDeathGameTime", gameTimeSeconds},
                  {"SetDeathResult", code}});
}

}  // namespace

void SendStartGameLog() { SendPlayLog(kRunBegins, -1, -1, -1, 0, 0); }

void SendGameOverLog(bool isWin, int revieveCount, float distance, float score, int gameTimeSeconds,
                     int coinCollection) {
  SendPlayLog(isWin, revieveCount, distance, score, gameTimeSeconds, coinCollection);
}

void SendConsumeLog(bool isBuyItem, int costCount, int coinOrDiamondId, int itemIdFor, int consumePath) {
  Send(消费日志, {{"SetConsumeHeroId", (isBuyItem ? "1_" : "4_") + std::to_string(itemIdFor)},
                  {"SetConsumeCardNum", coinOrDiamondId},
                  {"SetConsumeItemId", itemIdFor},
                  {"SetConsumeDiamondNum", costCount},
                  {"SetConsumePath", consumePath},
                  {"SetConsumeMaxLevel", Level(true)}});
}

void SendPageLog(bool isPage, std::string_view from, std::string_view to, std::string_view mark) {
  Send(页面跳转日志, {{"SetPageType", isPage ? 1 : 2},
                      {"SetPageFrom", std::string(from)},
                      {"SetPageTo", std::string(to)},
                      {"SetPageRemark", std::string(mark)}});
}

}  // namespace ZYQSDK
