// The second publisher's accounts: what the game may ask of them, and the few questions that need more than a call.
#include "sdk/opt_json.h"
#include "sdk/zyqsdk_link.h"

using sdk::AnswerBy, sdk::AnswerTo, sdk::AsBool, sdk::AsDouble, sdk::AsInt, sdk::AsLong, sdk::AsObject, sdk::AsText;

namespace ZYQSDK {

// The As... entries are filled from the caller's arguments in the order of the row, while fixed
// values are sent as they stand: uploadRankScore is called with the score alone, and the
// receiver's name comes from here. getHelp shows the other columns: it is "gethelpstr" on the
// phone, "" when nobody is there and "help_pc" in the editor.
static const sdk::JavaOperation kUser[] = {
    // Called; taken; answered when nobody is there; its name there; the object that hears; another class; in the editor
    {"doInit", {AsObject, AsBool, AsObject, SDKCallbackInf::kName}, {}, "initAPI"},
    {"getNickName", {}, "", {}, {}, {}, "pc"},
    {"getChannelId", {}, "9999999", {}, {}, {}, "9999999"},
    {"getUid", {}, "", {}, {}, {}, "123456789"},
    {"getHelp", {}, "", "gethelpstr", {}, {}, "help_pc"},
    {"getAbout", {}, "", "getaboutstr", {}, {}, "about_pc"},
    {"getCountryCode", {}, "", {}, {}, {}, "CN"},
    {"getNeverReadMailNum", {}, 0, {}, {}, {}, 1},
    {"isInstallFB", {}, false, {}, {}, {}, true},
    {"updateUserInfo", {AsText, AsText, AnswerBy}},  // the phone's number, the name
    {"getCDKey", {AsText}},
    {"getCDKeyWithCallback", {AsText, AnswerTo}, "", {}, "SDK_CDKEY_RESULT__", {}, ""},
    {"getMailList", {AnswerTo}, "", "getAllMailListT", "getMailList_Callback_", {}, ""},
    {"sendGameRequest", {AnswerTo, AsText}, {}, {}, "App_Request_Facebook_Callback_", {}, "1"},
    {"shareFackbook", {AnswerTo, false, AsText}, {}, "shareFBWithCallback", "Share_Facebook_Callback_", {}, "1"},
    {"uploadRankScore", {AsInt, "OnUploadRankScoreResultReceiver"}, {}, "uploadRankScoreT", {}, {}, ""},
    {"getRankData", {"OnGetRankDataResultReceiver"}, {}, "getRanksDataT", {}, {}, ""},
    {"getRemoteStringParam", {AsText, AsText}},
    {"getRemoteBooleanParam", {AsText, AsBool}},
    {"getRemoteLongParam", {AsText, AsLong}},
    {"getRemoteDoubleParam", {AsText, AsDouble}},
    {"sendFBEvent", {AsText, AsText}},  // the second is "" or a JSON object
    {"sendFBValueEvent", {AsText, AsDouble}},
    {"showToast", {AsText}, {}, "showToastT"},
    {"showTestToast", {AsText}},
    {"showTipsDialog", {AsText}, {}, "showDialog"},
    {"requestPermission", {AsText}},
    {"jumpToFBPage", {AsText}},
    {"getAdPage"},
    {"showMailDialog"},
    {"showActivityDialog"},
    {"jumpToGP"},
    {"sendJoinGroupPageShow"},
    {"exitGame"},
};
// The span only points at kUser, so the table has to live as long as the program. The extern
// declaration in the header is what lets other sources see this const.
const std::span<const sdk::JavaOperation> kUserRows = kUser;

const sdk::JavaClass& User() { return SDKLinkUI::Made().user; }

void updateUserInfo(std::string_view nickname, std::string_view phone,
                    std::function<void(bool ok, const std::string& data)> callback) {
  // The phone number goes first, as the row wants it, although the function takes the nickname
  // first.
  User().Call("updateUserInfo", {std::string(phone), std::string(nickname)},
              [callback = std::move(callback)](const std::string& data) {
                // An empty answer counts as success. Otherwise the status must be 1, and a missing
                // one is read as -1, a failure.
                if (callback) callback(data.empty() || sdk::optInt(sdk::ParseObject(data), "status", -1) == 1, data);
              });
}

void uploadRankScore(int score, sdk::Answer callback) {
  // Stored before the call goes out: the result is addressed to OnUploadRankScoreResultReceiver,
  // which reads this field, and an early answer would otherwise find the previous callback.
  SDKLinkUI::Made().uploadRankCB = callback;
  User().Call("uploadRankScore", {score}, callback);
}
void getRankData(sdk::Answer callback) {
  // Works as in uploadRankScore: a newer question replaces the callback of one still waiting.
  SDKLinkUI::Made().getRanksDataCB = callback;
  User().Call("getRankData", {}, callback);
}

void getCDKey(std::string_view code, std::function<void(const std::string& answer, const Rewards& items)> callback) {
  User().Call("getCDKeyWithCallback", {std::string(code)}, [callback = std::move(callback)](const std::string& answer) {
    auto items = RewardsOf(answer);
    // A refusal is told by the empty text, not by the empty list, since an accepted code may bring
    // no items. Nothing goes to the SDKCallback on this way, so handing out the items is up to the
    // caller.
    if (callback) callback(items ? answer : "", items.value_or(Rewards()));
  });
}

}  // namespace ZYQSDK
