/*
 * Signs the player in through the phone's game services, keeps the time of the first start and a
 * login count in the encrypted preferences, and writes events to the log. The sign-ins give
 * Authenticate a callback that reads the user when the answer has come and passes a LoginData on.
 * Login and GameCenter_Login can store the user's id; the two TryLogin forms leave the stored id
 * alone and never set `bSuccess`.
 */
#include "sdk/sdk_manager.h"

#include <algorithm>

#include "core/ask.h"
#include "core/debugger.h"
#include "core/player_prefs.h"
#include "core/text.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/log.h"
#include "sdk/doors.h"
#include "ui/window_ui.h"

namespace SdkManager {
namespace {

using engine::LogKind;
using Vyx::Util::Utils::FormatString;

constexpr const char* kSetupTime = "set_first_setup_time";
constexpr const char* kLoginCount = "gamecenter_login_count";

std::string_view NameOf(EquipSource source) {
  // The names stand in the order of EquipSource, so a new source needs its name at the same place:
  // 5 gives "EFiche_box_normal". The cast turns a negative value into a huge one, so the one
  // comparison catches both ends.
  constexpr std::string_view kNames[] = {"EEquip_page",         "EMain_battle",       "EBlack_shop",
                                         "EDiamond_box_normal", "EDiamond_box_large", "EFiche_box_normal",
                                         "EFiche_box_large",    "EEquip_Combine"};
  return size_t(source) < std::size(kNames) ? kNames[size_t(source)] : "";
}

sdk::GameServices& Services() { return core::Ask<sdk::GameServices>(); }

std::string YesNo(bool yes) { return yes ? "True" : "False"; }

sdk::GameServices::User GameCenterUser() {
  auto user = Services().LocalUser();
  // Ids are used without colons, "a:12" as "a12". GameCenter_Login compares this form with the
  // stored id and also stores it, so both must come from here.
  std::erase(user.id, ':');
  return user;
}

}  // namespace

// --- the first start ---

bool set_first_setup_time() {
  // The first time is never overwritten; later starts find the key and get false.
  if (PlayerPrefsEncrypt::HasKey(kSetupTime)) return false;
  PlayerPrefsEncrypt::SetLong(kSetupTime, engine::Clock::Get().UtcTicks());
  return true;
}
int64_t get_first_setup_time() { return PlayerPrefsEncrypt::GetLong(kSetupTime); }

// --- sign-in ---

void Login(std::function<void(const LoginData&)> callback) {
  // Without game services or a network the callback hears an empty LoginData at once, and nothing
  // is stored.
  if (!Services().Available() || !engine::Device::Get().Online()) return callback({});
  Debugger::Log("SdkManager_Google.Google_Login start");
  Services().Authenticate([callback = std::move(callback)](bool success, const std::string&) {
    // On failure this stays empty, and the callback is still called.
    LoginData data;
    if (success) {
      auto user = Services().LocalUser();
      data = {true, user.id, user.name};
      Debugger::Log("SdkManager_Google login google 登录成功");
      LocalSave::SetUserLoginSDK(true);
      LocalSave::SetUserID(LoginType::eGP, user.id, user.name);
    } else {
      engine::Log(LogKind::Info, "SdkManager_Google google Init return false.");
    }
    callback(data);
  });
}

void TryLogin(std::function<void(LoginType, const LoginData&)> callback) {
  if (!Services().Available()) return callback(LoginType::eGP, {});
  Debugger::Log("SdkManager_Google googlelogin Google_TryLogin start");
  Services().Authenticate([callback = std::move(callback)](bool success, const std::string&) {
    Debugger::Log("SdkManager_Google googlelogin Google_TryLogin start callback " + YesNo(success));
    Debugger::Log(success ? "SdkManager_Google Google_TryLogin success " : "SdkManager_Google Google_TryLogin fail ");
    auto user = success ? Services().LocalUser() : sdk::GameServices::User();
    // `bSuccess` is false even after a sign-in that worked. What differs is the user: his id and
    // name on success, empty texts on failure.
    callback(LoginType::eGP, {false, user.id, user.name});
  });
}

void OnLogin() {
  // Closing comes first, or the login window would be closed with the others.
  WindowUI::CloseAllWindows();
  WindowUI::ShowWindow(WindowID_Login);
}

void GameCenter_Login(std::function<void(const LoginData&)> callback) {
  Services().Authenticate([callback = std::move(callback)](bool success, const std::string&) {
    auto user = GameCenterUser();
    Debugger::Log("GameCenter Login Callback " + YesNo(success));
    // The name is passed on in any case; the id only when the sign-in counts.
    LoginData data{false, "", user.name};
    if (success && !user.id.empty()) {
      // Another player than the stored one is signed in on the phone. The stored id is not
      // replaced: WindowUI takes over, and this callback hears no success.
      if (LocalSave::GetUserID() != user.id) {
        WindowUI::TryLogin();
      } else {
        data = {true, user.id, user.name};
        LocalSave::SetUserLoginSDK(true);
        LocalSave::SetUserID(LoginType::eGameCenter, user.id, user.name);
      }
    }
    callback(data);
  });
}

void GameCenter_TryLogin(std::function<void(LoginType, const LoginData&)> callback) {
  Services().Authenticate([callback = std::move(callback)](bool success, const std::string&) {
    auto user = GameCenterUser();
    LoginData data;
    // Success with an empty id is treated as a failure, as in GameCenter_Login.
    if (success && !user.id.empty()) {
      data = {false, user.id, user.name};
      // Only the mark is set. The id is neither compared with the stored one nor stored.
      LocalSave::SetUserLoginSDK(true);
    }
    callback(LoginType::eGameCenter, data);
  });
}

int GameCenter_get_login_count() { return PlayerPrefsEncrypt::GetInt(kLoginCount); }
// The sign-ins above do not touch this count; whoever calls them has to raise and clear it.
void GameCenter_add_login_count() { PlayerPrefsEncrypt::SetInt(kLoginCount, GameCenter_get_login_count() + 1); }
void GameCenter_clear_login_count() { PlayerPrefsEncrypt::SetInt(kLoginCount, 0); }

// --- events ---

void send_event(Text eventId) {
  // Asked first, so that no text is built while logging is off.
  if (!bLogEnable) return;
  std::string event = FormatString("shushu send_event: eventId:{0}", eventId);
  engine::Log(LogKind::Info, FormatString("ShuShu TGAnalysis : {0}", event));
}

void send_event_equipment(Text step, int equipment, int count, int target_level, EquipSource source, int coins) {
  // One line with its parts joined by underscores, such as "buy_1010_1_2_EEquip_page_300". Some
  // source names hold underscores themselves, so the line cannot simply be split at them.
  engine::Log(LogKind::Error,
              FormatString("{0}_{1}_{2}_{3}_{4}_{5}", step, equipment, count, target_level, NameOf(source), coins));
}
void send_event_equip_combine(Text step, int equipment, Text result, Text reason) {
  engine::Log(LogKind::Error, FormatString("{0}_{1}_{2}_{3}", step, equipment, result, reason));
}

}  // namespace SdkManager
