#include "sdk/sdk_manager.h"

#include "core/player_prefs.h"
#include "core/text.h"
#include "engine/clock.h"
#include "engine/log.h"

namespace SdkManager {
namespace {

using Vyx::Util::Utils::FormatString;

constexpr const char* kSetupTime = "set_first_setup_time";
constexpr const char* kLoginCount = "gamecenter_login_count";

}  // namespace

void first_setup_time() {
  if (!PlayerPrefsEncrypt::HasKey(kSetupTime)) {
    PlayerPrefsEncrypt::SetLong(kSetupTime, engine::Clock::Get().UtcTicks());
  }
}

void send_event(std::string_view eventId) {
  if (!bLogEnable) return;
  std::string event = FormatString("shushu send_event: eventId:{0}", eventId);
  engine::Log(engine::LogKind::Info, FormatString("ShuShu TGAnalysis : {0}", event));
}

int GameCenter_get_login_count() { return PlayerPrefsEncrypt::GetInt(kLoginCount); }
void GameCenter_add_login_count() { PlayerPrefsEncrypt::SetInt(kLoginCount, GameCenter_get_login_count() + 1); }

}  // namespace SdkManager
