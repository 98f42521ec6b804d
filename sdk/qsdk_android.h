// The first publisher's side on a phone of its own platform, as tables. Answers that come later come either to the call
// itself, or to the game's object of this publisher, under the name that the row passes.
#pragma once

#include <span>

#include "sdk/java_class.h"

namespace QSDK {

inline constexpr std::string_view kSdkApi = "com.tessm.gamecenter.sdk.offline.api.SdkAPI";
inline constexpr std::string_view kLogApi = "com.tessm.gamecenter.sdk.offline.api.LogAPI";

// Accounts, pages, mails, archives, ranks and the phone. Nothing answers before "doInitTess", but what belongs to other
// classes does.
extern const std::span<const sdk::JavaOperation> kTessRows;

// The methods of the game's object of this publisher that hear one answer each.
inline constexpr const char* kHearers[] = {
    "IsNameOK",
    "OnGotCDKeyData",
    "OnGetMailResult",
    "OnDelMailResultCallback",
    "OnGotActivityPageData",
    "OnGotClipboardResult",
    "OnCheckHeartResult",
    "OnUploadGameArchiveFileResult",
    "OnDownloadGameArchiveFileResult",
    "OnNotifyArchiveToServerResult",
    "OnGetArchiveStatusResult",
    "OnGameArchiveResult",
    "OnGetGameArchiveResult",
    "OnGotRankInfo",
    "OnGetAllRanksResult",
    "OnSetAllRanksResult",
    "OnAddPvpScoreResult",
    "OnGetPvpUserListResult",
    "OnGetPvpRankResult",
    "OnGetPvpUserDataResult",
    "OnGetPVPWarRewardListResult",
    "OnSave3V3ScoreResult",
    "OnGet3V3RankResult",
    "OnGet3V3RandomByRangeResult",
    "OnGet3V3Top10Result",
};
std::string_view HearerOf(std::string_view operation);  // "" when the answer comes to the call itself, or never

}  // namespace QSDK
