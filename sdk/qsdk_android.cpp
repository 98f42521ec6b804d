/*
 * Describes as data what can be asked of the publisher's Java classes, so that one generic caller
 * can serve all the operations. A row ties the name the game uses to the Java method, its
 * arguments and the answers for when nobody is there. The rows leave this file through kTessRows,
 * which ITess builds its Java class from. HearerOf reads the same table the other way: it tells
 * which method of the game's object an operation's answer goes to, by looking for a name from
 * kHearers among the row's fixed arguments.
 */
#include "sdk/qsdk_android.h"

#include <algorithm>

using sdk::AnswerTo, sdk::AsBool, sdk::AsInt, sdk::AsText;

namespace QSDK {

// These go into the class column of a row. Rows that leave it empty belong to the class the table
// is opened with, which ITess gives as kSdkApi.
static constexpr std::string_view kAccounts = "com.tessm.gamecenter.sdk.acc.AccInterface",
                                  kGame = "com.tessm.gamecenter.sdk.p50011.GameAPI",
                                  kCertificates = "com.tessm.certification.api.CertifiactionAPI";

// What the phone runs the game in.
static sdk::JavaArgument Activity() {
  // The value is fixed in the row and not taken from the caller: "doInitTess" is called with the
  // app's id alone, although the activity stands before it in the row.
  sdk::JavaArgument activity(sdk::Always);
  activity.always = std::make_shared<const engine::BridgeObject>();
  return activity;
}

// AsInt, AsText and AsBool take the caller's values in order, AnswerTo stands for the call's own
// answer, and literals are passed as they are. So "delMail" takes one text from the caller, and
// "OnDelMailResultCallback" follows it by itself. An operation name must be unique, since a search
// stops at the first match; that is why the second "doGameServerLogin" carries the prefix
// "GameAPI." while its Java name does not. A hearer renamed here has to be renamed in kHearers
// too, or HearerOf no longer finds it.
static const sdk::JavaOperation kTess[] = {
    // Called; taken; answered when nobody is there; its name there; the object that hears; another class; in the editor
    {"doInitTess", {Activity(), AsInt, ""}, {}, "initAPIT", {}, kSdkApi},  // the app's id
    {"setPlayerScore", {AsInt}},
    {"setPlayerLevel", {AsInt}},
    {"setPlayerDropCount", {AsText}},

    // accounts
    {"doInit", {AsInt, AnswerTo}, "", {}, "SDK_doInit____Result_Callback_"},
    {"getAccount", {}, ""},
    {"doPlatLogin", {AsInt, AnswerTo}, "", {}, "SDK_doPlatLogin____Result_Callback_", kAccounts},
    {"doAutoPlatLogin", {AsInt, AnswerTo}, "", {}, "SDK_doAutoPlatLogin____Result_Callback_", kAccounts},
    {"doGameServerLogin", {AsText, AsText, AnswerTo}, "", {}, "SDK_doGameServerLogin____Result_Callback_", kAccounts},
    {"GameAPI.doGameLogin", {AnswerTo}, {}, "doGameLogin", "doGameLogin_Result_Callback_", kGame},
    {"GameAPI.doGameServerLogin",
     {AsText, AsText, AnswerTo},
     {},
     "doGameServerLogin",
     "doGameServerLogin_Result_Callback_",
     kGame},
    {"showLoginUI", {AnswerTo}, "", "loginUI", "SDK_showLoginUI____Result_Callback_"},
    {"getChannelID", {}, "", "getChannelId"},
    {"getUID", {}, "", "getUid"},
    {"GetNickName", {}, "", "getNickNameT"},
    {"UpdateNickName", {AsText, AsText, "IsNameOK"}, {}, "updateUserT", {}, {}, ""},  // the name, the phone's number
    {"onGameLoginResultForVersion", {Activity(), AsText}, {}, "onLoginResultForVesion", {}, kCertificates},
    {"setUserCertificationInfo", {AsText, AsBool, AsInt, AsInt}, {}, "setCertificationInfo", {}, kCertificates},
    {"getGameTime", {}, 0, "getGametimelenth", {}, kCertificates},

    // pages, mails and gift codes
    {"getPackageListData", {"onGotPackageListData"}, {}, "getPacksListT", {}, {}, ""},
    {"GetCDKeyData", {AsText, "OnGotCDKeyData"}, "", "getCDKeyT", {}, {}, ""},
    {"OpenKefu", {}, {}, "showKefu"},
    {"GetAdPage", {}, {}, "getAdPage"},
    {"setPlayerData", {AsText}},
    {"showWebPage", {AsText}},
    {"ShowMailDialog", {}, {}, "getMailPage"},
    {"GetUnReadMailNum", {}, 0, "getNeverReadMailNum", {}, {}, 1},
    {"getMailList", {"OnGetMailResult"}, {}, "getAllMailListT"},
    {"delMail", {AsText, "OnDelMailResultCallback"}, {}, "delMailT"},
    {"ShowActivityPage", {}, false, "getActivityPage"},
    {"GetActivityPageData", {"OnGotActivityPageData"}, {}, "getActivityPageData"},
    {"jumpUserServerPage"},
    {"jumpUserprivacyPage"},
    {"getBasicWebParams", {}, ""},
    {"GetGameParam", {AsText}, {}, "getGameParam"},
    {"checkInvalidWord",
     {AsText, AnswerTo},
     "",
     "checkInvalidContentT",
     "checkInvalidContentT_Result_Callback_",
     {},
     ""},

    // archives
    {"getGameArchivePath", {}, ""},
    {"dealUploadGameArchive", {AsText, AsInt, "OnUploadGameArchiveFileResult"}, {}, "uploadGameArchiveFileT"},
    {"downloadGameArchiveFile", {AsText, "OnDownloadGameArchiveFileResult"}, {}, "downloadGameArchiveFileT"},
    {"NotifyArchiveToServer", {AsText, "OnNotifyArchiveToServerResult"}, {}, "notifyGameArchiveFileT"},
    {"getArchiveStatus", {AsInt, "OnGetArchiveStatusResult"}, {}, "getArchiveStatusT"},
    {"GameArchive", {AsText, "OnGameArchiveResult"}, {}, "gameArchiveT"},
    {"getGameArchive", {AsText, "OnGetGameArchiveResult"}, {}, "getgameArchiveT"},
    {"resetUserArchives", {AnswerTo}, "", "resetgameArchiveT", "resetUserArchives_Result_Callback_"},
    {"getResVersion",
     {AsText, AsText, AnswerTo},
     "",
     "getGameResourceVersion",
     "getResVersion_Result_Callback_",
     {},
     ""},
    {"DesEncrypt", {AsText}, "", "getEncryptionData"},

    // ranks and matches
    {"GetGameRank", {"0", "OnGotRankInfo"}, {}, "getAddRankT", {}, {}, ""},
    {"submitRankScore", {AsText, ""}, {}, "addRankDataT"},
    {"getAllRanks", {AsText, "OnGetAllRanksResult"}, {}, "getAllRanksT"},
    {"setAllRanks", {AsText, AsText, "OnSetAllRanksResult"}, {}, "setAllRanksT"},
    {"addPvpScore", {AsText, AsText, AsText, AsText, "OnAddPvpScoreResult"}, {}, "addPvpScoreT"},  // won, and 3 numbers
    {"getPvpUserList", {"OnGetPvpUserListResult"}, {}, "getPvpUserListT"},
    {"getPvpRank", {AsText, "OnGetPvpRankResult"}, {}, "getPvpRankT"},
    {"getPvpUserData", {AsText, "OnGetPvpUserDataResult"}, {}, "getPvpUserDataT"},
    {"getPVPWarRewardList", {AsText, "OnGetPVPWarRewardListResult"}, {}, "getPVPWarRewardListT"},
    {"save3V3Score", {AsText, AsText, "OnSave3V3ScoreResult"}, {}, "save3V3ScoreT"},
    {"get3V3Rank", {AsInt, "OnGet3V3RankResult"}, {}, "get3V3RankT"},
    {"get3V3RandomByRange", {"OnGet3V3RandomByRangeResult"}, {}, "get3V3RandomByRangeT"},
    {"get3V3Top10", {"OnGet3V3Top10Result"}, {}, "get3V3Top10T"},

    // the phone
    {"RestartGame", {1000}, {}, "doRestart"},
    {"IsPackageInstalled", {AsText}, false, "isInstall"},
    {"OpenApp", {AsText}, {}, "goToMarket"},
    {"GetClipboardContent", {"OnGotClipboardResult"}, {}, "getClipboardStr"},
    {"checkHeart", {"OnCheckHeartResult"}, {}, "checkHeartT"},
    {"getPhoneScreenInfo", {}, ""},
    {"getDeviceId", {}, "", "getAndroidID", {}, {}, "device_pc"},
    {"isInstallDY", {}, false, "isinstallDY", {}, kSdkApi},
    {"isInstallQQ", {}, false, "isinstallQQ", {}, kSdkApi},
    {"isInstallWX", {}, false, "isinstallWX", {}, kSdkApi},
    {"isFormGameCenter", {}, false},
    {"launchGameCenter"},
    {"initLogFlag"},
    {"exitGame"},
    {"jumpOPPOGameCenter", {AnswerTo}, "", {}, "jumpOPPOGameCenter__Result_Callback_"},
};
// Only a view: the rows stay in kTess, which lives as long as the program.
const std::span<const sdk::JavaOperation> kTessRows = kTess;

// For "GetGameRank" the fixed arguments are "0" and "OnGotRankInfo"; the first is no hearer, so
// the search goes on and returns the second. "getPackageListData" gives "", because its fixed name
// is not in kHearers.
std::string_view HearerOf(std::string_view operation) {
  auto row = std::ranges::find(kTess, operation, &sdk::JavaOperation::operation);
  // An unknown operation gets the same "" as one without a hearer, so the caller cannot tell the
  // two apart.
  if (row == std::end(kTess)) return "";
  for (const sdk::JavaArgument& argument : row->arguments) {
    // Null for whatever is not fixed text, such as the 1000 of "RestartGame" or the activity.
    auto* text = std::get_if<std::string>(&argument.always);
    // Compares the characters, not the pointers, because one side is a std::string.
    auto hearer = text ? std::ranges::find(kHearers, *text) : std::end(kHearers);
    // Returns the literal from kHearers, so the view stays valid for good.
    if (hearer != std::end(kHearers)) return *hearer;
  }
  return "";
}

}  // namespace QSDK
