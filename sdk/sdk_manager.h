// What the game tells its outside services, and what it asks the phone: events that are counted, the sign-in with the
// phone's game services, the time of the first start. Error reports: core/error_reports.h. What players press and see
// is counted elsewhere: sdk/pay_and_ad_utils.h.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "save/user_info.h"

enum class EquipSource {
  EEquip_page,
  EMain_battle,
  EBlack_shop,
  EDiamond_box_normal,
  EDiamond_box_large,
  EFiche_box_normal,
  EFiche_box_large,
  EEquip_Combine
};

namespace SdkManager {

using LocalSave::LoginType;
using Text = std::string_view;

// --- the first start ---
bool set_first_setup_time();     // keeps its time; true when this start is the first one of the installation
int64_t get_first_setup_time();  // ticks, UTC; 0 before

// --- sign-in ---
struct LoginData {
  bool bSuccess = false;
  std::string userid, username;
};
// Each calls `callback` once; at once when there are no game services, as on every machine that we build for.
void Login(std::function<void(const LoginData&)> callback);                // may ask the player
void TryLogin(std::function<void(LoginType, const LoginData&)> callback);  // never asks, and stores nothing
void OnLogin();                                                            // back to the login window
inline int GetLoginType() { return 1; }

// The other phones' game services.
void GameCenter_Login(std::function<void(const LoginData&)> callback);
void GameCenter_TryLogin(std::function<void(LoginType, const LoginData&)> callback);
int GameCenter_get_login_count();  // how often they have refused to sign in
void GameCenter_add_login_count();
void GameCenter_clear_login_count();

// --- events ---
inline bool bLogEnable = false;  // events are written to the log
void send_event(Text eventId);

// These two leave a line in the error log.
void send_event_equipment(Text step, int equipment, int count, int target_level, EquipSource source, int coins);
void send_event_equip_combine(Text step, int equipment, Text result, Text reason);

}  // namespace SdkManager
