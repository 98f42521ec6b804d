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
// One log is collected between "initLogT" and "sendLogT".
extern const std::span<const sdk::JavaOperation> kLogRows;

}  // namespace QSDK
