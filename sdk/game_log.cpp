/*
 * Describes the publisher's log operations and fills them in. PlayLog and PageLog turn the facts
 * of a run or a change of screen into pairs of setter and value, and SendLog plays such a list
 * into the Java class between its opening and its sending. The table lists the operations with the
 * kinds of their arguments, so setter names used in the lists must match its rows.
 */
#include "sdk/game_log.h"

#include "engine/numbers.h"

namespace sdk {

// A row pairs an operation with the kinds of its arguments. A value put into LogFields should be
// of the kind given here: a number for AsInt, a text for AsText.
static const JavaOperation kLog[] = {
    {"initLogT", {AsInt}},
    {"sendLog", {AsInt}},
    {"sendLogT", {AsInt, "OnSendLogResult"}},

    // a run
    {"setDeathScore", {AsInt}},
    {"setDeathDistance", {AsInt}},
    {"setDeathRoadName", {AsInt}},
    {"setDeathRevieveCount", {AsInt}},
    {"setDeathCoinCollection", {AsInt}},
    {"setDeathGameTime", {AsInt}},
    {"setDeathResult", {AsInt}},
    {"setDeathItemCosts", {AsText}},
    {"setDeathDiamondNum", {AsInt}},
    {"setDeathItems", {AsText}},
    {"setDeathGameStar", {AsInt}},
    {"setDeathPath", {AsInt}},
    {"setDeathHeroId", {AsText}},

    // what was paid for
    {"setConsumeHeroId", {AsText}},
    {"setConsumeCardNum", {AsInt}},
    {"setConsumeItemId", {AsInt}},
    {"setConsumeDistance", {AsInt}},
    {"setConsumeDiamondNum", {AsInt}},
    {"setConsumePath", {AsInt}},
    {"setConsumeMaxLevel", {AsInt}},

    // the way through the screens
    {"setPageType", {AsInt}},
    {"setPageFrom", {AsText}},
    {"setPageTo", {AsText}},
    {"setPageRemark", {AsText}},

    // what was won
    {"setOutPutType", {AsInt}},
    {"setOutPutItems", {AsText}},
    {"setOutPutParam", {AsText}},
    {"setOutPutParam2", {AsText}},
};
// A span, so that users of the rows need not know how many there are.
const std::span<const JavaOperation> kLogRows = kLog;

LogFields PlayLog(int code, int level, int revieveCount, float distance, float score, int gameTimeSeconds,
                  int coinCollection) {
  // Score and distance come as fractions, but their rows take whole numbers, so they are converted
  // here.
  return {{"setDeathScore", engine::ToInt(score)},
          {"setDeathDistance", engine::ToInt(distance)},
          {"setDeathRoadName", level},
          {"setDeathRevieveCount", revieveCount},
          {"setDeathCoinCollection", coinCollection},
          {"setDeathGameTime", gameTimeSeconds},
          {"setDeathResult", code}};
}

LogFields PageLog(bool isPage, std::string_view from, std::string_view to, std::string_view mark) {
  // The type is a number of its own and not a truth value: 1 for a page, 2 for anything else.
  return {{"setPageType", isPage ? 1 : 2},
          {"setPageFrom", std::string(from)},
          {"setPageTo", std::string(to)},
          {"setPageRemark", std::string(mark)}};
}

// The order matters: the log is opened for its type, then filled field by field, then sent under
// the same type. `send` names the closing operation, which gets the type as its only argument
// here.
void SendLog(const JavaClass& log, QLogType type, const LogFields& fields, std::string_view send) {
  log.Call("initLogT", {int(type)});
  for (const LogField& field : fields) log.Call(field.set, {field.value});
  log.Call(send, {int(type)});
}

}  // namespace sdk
