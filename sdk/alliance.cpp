/*
 * Checks the name of a requested operation against the list of its group and puts a line in the
 * log in place of any work. The three Call functions share Missing, which does the check and
 * builds the line. Only the alliance group has a callback to answer, so only there does the caller
 * hear something back.
 */
#include "sdk/alliance.h"

#include <algorithm>
#include <span>

#include "sdk/qlog.h"

namespace {

// Names are compared letter by letter, so a spelling such as "uploadExitGameStaus" has to stay the
// same here and at the caller, or the call is reported as an error.
constexpr std::string_view kAlliance[] = {
    "createAlliance",
    "getAllAlliance",
    "queryAllianceByName",
    "queryAllianceById",
    "getAllianceUsers",
    "intentJoinAlliance",
    "getIntentJoinAllianceDatas",
    "accessJoinAlliance",
    "refuseJoinAlliance",
    "leaveAlliance",
    "upgradeAlliance",
    "updateAllianceInfo",
    "modifyAllianceInfo",
    "uploadEnterGameStatus",
    "uploadExitGameStaus",
    "getAllianceDynamicInfo",
    "changeAlliancePosition",
    "intentAlliancePresident",
    "getIntentAlliancePresidentInfo",
    "queryUserAllianceId",
    "queryAllianceRedPackInfo",
    "uploadOpenAllianceRedPack",
    "queryRoleInfo",
    "getAllianceOnlineInfo",
    "uploadLikeSomeoneEvent",
    "addAllianceSystemMessage",
    "getAllianceSystemMessages",
    "queryChatServerId",
};
constexpr std::string_view kBattle[] = {"getPlanetList", "getPlanetWarRank", "getPlanetWarRivalInfo",
                                        "setPlanetWarResult", "fetchRankByType"};
constexpr std::string_view kBless[] = {"blessPublish", "blessPray", "blessList", "blessBeenWs"};

// What to say; a call of something else is the caller's fault.
std::string Missing(std::span<const std::string_view> operations, std::string_view operation, const char* says) {
  // An unknown name is reported but does not stop anything: the line is still built, and the
  // caller is answered as for a known name.
  if (std::ranges::find(operations, operation) == operations.end()) {
    engine::Report(engine::LogKind::Error, "alliances have no " + std::string(operation));
  }
  return std::string(operation) + says;
}

}  // namespace

void QAllianceAPI::Call(std::string_view operation, const sdk::Answer& callback) {
  QLog::d(Missing(kAlliance, operation, " >>> Not imple on this platform"));
  // The callback runs before Call returns, so the caller's state must be ready for it beforehand.
  // An empty one is skipped.
  if (callback) callback("");
}
void QAllianceBattleModule::Call(std::string_view operation) {
  engine::Log(engine::LogKind::Info, Missing(kBattle, operation, " 没有实现"));
}
void QAllianceBlessModule::Call(std::string_view operation) {
  engine::Log(engine::LogKind::Info, Missing(kBless, operation, " 未实现"));
}
