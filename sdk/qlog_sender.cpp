/*
 * Builds one log at a time and sends it the way the platform needs. The public methods list setter
 * names with their values and give them to Send, along with what to do instead on GP; CN goes
 * through the Java log class, and the editor only prints the fields as JSON. Logs of runs and of
 * spending are dropped when there is no network. Spending also arrives by itself: after
 * Initialize, item count events lead through OnItemCountChangeEvt to sendConsumeLog.
 */
#include "sdk/qlog_sender.h"

#include "core/text.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/numbers.h"
#include "sdk/event_dispatcher.h"
#include "sdk/game_log.h"
#include "sdk/item_store.h"
#include "sdk/qlog.h"
#include "sdk/qsdk_android.h"
#include "sdk/qtessmar.h"
#include "sdk/zyqsdk.h"

using engine::BridgeValue, engine::Log, engine::LogKind, engine::ToInt;
using Vyx::Util::Utils::GetString;

// --- what was paid for ---

LogData LogData::Get(int type, int forItemId, int count, int pageName) {
  // A page below 1 means the one now on top: with curTopPage 3, a given 0 or -1 becomes 3.
  return {pageName < 1 ? QLogPageManager::Instance().curTopPage : pageName, type, forItemId, count};
}

bool LogData::IsNullOrEmpty(const LogData* data) {
  // Finds the first thing that is lacking. The null test has to come first because the others read
  // through the pointer.
  const char* lacks = !data                  ? "日志数据为空"
                      : data->type <= 0      ? "没有设置类型"
                      : data->forItemId <= 0 ? "没有设置消费/计费是为了什么物品"
                                             : nullptr;
  if (lacks) Log(LogKind::Info, lacks);
  return lacks;
}

std::string QLogSender::GetData(const LogData* data) {
  return data ? GetString(data->type, "_", data->forItemId) : "-1_-1";
}

// --- one log ---

namespace {

using enum QLogType;

engine::Json JsonOf(const BridgeValue& value) {
  // A field must hold text or an int; std::get throws on any other kind.
  auto* text = std::get_if<std::string>(&value);
  return text ? engine::Json(*text) : engine::Json(std::get<int>(value));
}

// The caller has built the fields before the platform is looked at, so calls such as Level run on
// GP too, where the fields are then not used.
void Send(QLogType type, const sdk::LogFields& fields, auto&& elsewhere) {
  QSDK::Platform platform = QSDKControl::Platform();
  if (platform == QSDK::Platform::GP) return elsewhere();
  if (platform == QSDK::Platform::CN) {
    return sdk::SendLog(sdk::JavaClass(QSDK::kLogApi, sdk::kLogRows), type, fields, "sendLogT");
  }
  engine::Json::Object all;
  for (const sdk::LogField& field : fields) all.emplace_back(field.set, JsonOf(field.value));
  Log(LogKind::Info, "sendLog : " + WriteJson(all));
}

bool IsHaveInternet() {
  auto* publisher = QTessmar::Instance();
  return publisher && publisher->IsHaveInternet();
}

int Level(bool isMaxLevel) {
  auto* publisher = QTessmar::Instance();
  return publisher && publisher->mInf() ? publisher->mInf()->GetGameLevel(isMaxLevel) : -1;
}

void OnItemCountChanged(engine::Live*, const QGameEvent& event) {
  // The cast relies on Initialize registering this listener under the tag of this very event type.
  auto& change = static_cast<const QItemCountChangeEvent&>(event);
  QLogSender::OnItemCountChangeEvt(change.itemId, change.nums, change.mLogData);
}

}  // namespace

// --- what is kept a log of ---

void QLogSender::Initialize() {
  QGameEventDispatcher::Instance().addListener(QItemCountChangeEvent::kTag, OnItemCountChanged);
}

void QLogSender::SendStartGameLog() { sendPlayLog(sdk::kRunBegins, -1, -1, -1, 0, 0); }
void QLogSender::sendPlayLog(bool isWin, int revieveCount, float distance, float score, int gameTimeSeconds,
                             int coinCollection) {
  // The cast picks the int overload; passing the bool on would call this same function without
  // end.
  sendPlayLog(int(isWin), revieveCount, distance, score, gameTimeSeconds, coinCollection);
}
void QLogSender::sendPlayLog(int code, int revieveCount, float distance, float score, int gameTimeSeconds,
                             int coinCollection) {
  if (!IsHaveInternet()) return;
  Send(RunEnded, sdk::PlayLog(code, Level(false), revieveCount, distance, score, gameTimeSeconds, coinCollection), [&] {
    // Asked first, since the code of a begun run is not above 0 and would otherwise be sent as a
    // lost run.
    if (code == sdk::kRunBegins) return ZYQSDK::SendStartGameLog();
    ZYQSDK::SendGameOverLog(code > 0, revieveCount, distance, score, gameTimeSeconds, coinCollection);
  });
}

void QLogSender::OnItemCountChangeEvt(int itemId, int changeNum, const LogData* data) {
  bool currency = itemId == Constants::COIN || itemId == Constants::DIAMOND;
  // Negated as a double because the lowest int has no positive counterpart. A change of -30
  // becomes a cost of 30; gains and other items are not logged.
  if (currency && changeNum < 0) sendConsumeLog(ToInt(-double(changeNum)), itemId, data);
}

void QLogSender::sendConsumeLog(int costCoinOrDiamondCount, int costItemId, const LogData* data) {
  if (!IsHaveInternet()) return;
  // Declared out here because data may point to it until Send returns. Page -1 makes Get take the
  // top page, so the log still names a page while its reason and item read "-1_-1".
  LogData unknown = LogData::Get(-1, -1, -1, -1);
  if (LogData::IsNullOrEmpty(data)) {
    QItem* item = QItemManager::Instance().GetItem(costItemId);
    Log(LogKind::Error, GetString("调用消费", costCoinOrDiamondCount, "个", item ? item->name : "",
                                  " 的日志数据不规范，请检查输出LOG"));
    data = &unknown;
  }
  Send(PaidFor,
       {{"setConsumeHeroId", GetData(data)},
        {"setConsumeCardNum", costItemId},
        {"setConsumeItemId", data->forItemId},
        {"setConsumeDistance", Level(false)},
        {"setConsumeDiamondNum", costCoinOrDiamondCount},
        {"setConsumePath", data->pageName},
        {"setConsumeMaxLevel", Level(true)}},
       [&] {
         ZYQSDK::SendConsumeLog(data->type == 1, costCoinOrDiamondCount, costItemId, data->forItemId, data->pageName);
       });
}

void QLogSender::SendPageLog(bool isPage, std::string_view from, std::string_view to, std::string_view mark) {
  QLog::d(GetString("发送界面跳转日志 ：", from, "__", to, "__", mark));
  Send(PageLeft, sdk::PageLog(isPage, from, to, mark), [&] { ZYQSDK::SendPageLog(isPage, from, to, mark); });
}

void QLogSender::send307ConsumeLog(QPayReason costType, int costForItem, int costCount, int costItemId,
                                   int countAfterCost, int levelAfterCost, int pageId) {
  if (!IsHaveInternet()) return;
  // Buying item 7 gives "1_7", any other reason "0_7". The count and level after the cost come
  // from the caller instead of from Level, and GP does not get them.
  bool isBuyItem = costType == QPayReason::BuyItem;
  Send(PaidFor,
       {{"setConsumeCardNum", costItemId},
        {"setConsumeItemId", costForItem},
        {"setConsumeHeroId", GetString(isBuyItem ? "1_" : "0_", costForItem)},
        {"setConsumeDiamondNum", costCount},
        {"setConsumeDistance", countAfterCost},
        {"setConsumeMaxLevel", levelAfterCost},
        {"setConsumePath", pageId}},
       [&] { ZYQSDK::SendConsumeLog(isBuyItem, costCount, costItemId, costForItem, pageId); });
}

void QLogSender::send307PlayLog(int result, int costItemId, int itemCostCount, int modeName, int diamondNumRemain,
                                std::string_view roleIds, int playerLevel, int gameTimeSeconds) {
  if (!IsHaveInternet()) return;
  // Some values go under setters of another name: itemCostCount under "setDeathRevieveCount",
  // playerLevel under "setDeathPath". On GP nothing is sent.
  Send(RunEnded,
       {{"setDeathItemCosts", engine::ToText(costItemId)},
        {"setDeathRevieveCount", itemCostCount},
        {"setDeathRoadName", modeName},
        {"setDeathResult", result},
        {"setDeathDiamondNum", diamondNumRemain},
        {"setDeathItems", std::string(roleIds)},
        {"setDeathGameTime", gameTimeSeconds},
        {"setDeathPath", playerLevel}},
       [] {});
}

void QLogSender::send307ProductLog(int type, std::string_view items, std::string_view param1, std::string_view param2) {
  // The empty function means that GP drops this log.
  Send(Won,
       {{"setOutPutType", type},
        {"setOutPutItems", std::string(items)},
        {"setOutPutParam", std::string(param1)},
        {"setOutPutParam2", std::string(param2)}},
       [] {});
}
