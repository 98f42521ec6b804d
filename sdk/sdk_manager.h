// What the game tells its outside services, and what it asks the phone: events that are counted, the sign-in with the
// phone's game services, the time of the first start. Error reports: core/error_reports.h. What players press and see
// is counted elsewhere: sdk/pay_and_ad_utils.h.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "save/user_info.h"
#include "sdk/battle_source.h"
#include "ui/window_id.h"

enum class CoinExchangeSource;

enum class BattleEndType { EMAIN_GAMEOVER, EPAUSE };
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
enum class ADSource { eKey, eTurntable, eDiamondNormal };
enum class KeyBuySource { EMAIN_BATTLE, ECURRENCY };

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

// Nobody counts the rest; the calls mark the places of the game that are worth it.
// clang-format off
inline void send_app_end() {}
inline void send_deadlayer(int /*layer*/) {}
inline void send_event_http(Text /*step*/) {}
inline void send_event_page_show(WindowID, Text /*step*/) {}
inline void send_event_revival(Text /*result*/, int /*stage*/, int /*layer*/, int /*gems*/) {}
inline void send_event_game_start(BattleSource, int /*chapter*/) {}
inline void send_event_game_end(int /*survive_times*/, BattleSource, BattleEndType, int /*coins*/, int /*equipment*/,
                                int /*end_stage*/, int /*end_layer*/, int /*newbest*/, int /*exp*/,
                                int /*levelupcount*/, int /*level*/) {}
inline void send_event_talent(Text /*step*/, int /*talent*/, int /*target_level*/, int /*coins*/) {}
inline void send_event_mysteries(Text /*step*/, int /*shoptype*/, int /*index*/, int /*equipment*/, int /*equipment1*/,
                                 int /*2*/, int /*3*/, int /*4*/, int /*5*/, int /*6*/, int /*7*/, int /*8*/,
                                 int /*coins*/, int /*gems*/, Text /*result*/, Text /*reason*/) {}
inline void send_event_shop(Text /*purchase*/, int /*coins*/, int /*gems*/, int /*equipment*/, int /*continue_count*/) {}
inline void send_event_exchange(CoinExchangeSource, int /*coins*/, int /*gems*/) {}
inline void send_event_strength(Text /*step*/, KeyBuySource, Text /*result*/, Text /*reason*/, int /*gems*/) {}
inline void send_event_ad(ADSource, Text /*step*/, int /*coins*/, int /*gems*/, Text /*result*/, Text /*reason*/) {}
inline void send_event_harvest(Text /*step*/, Text /*result*/, Text /*reason*/, int /*coins*/, int /*gems*/) {}
inline void ShuShu_Login(Text /*name*/) {}
// clang-format on

}  // namespace SdkManager
