// Alliances of players, their battles and blessings. No platform has them: whoever asks leaves a line in the log.
//
//   QAllianceAPI::Call("queryRoleInfo", [](const std::string& role) { … });   // hears "" at once
#pragma once

#include <string_view>

#include "sdk/receiver.h"

namespace QAllianceAPI {
void Call(std::string_view operation, const sdk::Answer& callback);
}
// Nobody answers these.
namespace QAllianceBattleModule {
void Call(std::string_view operation);
}
namespace QAllianceBlessModule {
void Call(std::string_view operation);
}
