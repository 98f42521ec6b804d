// What the game tells its outside services, and what it remembers for them. Error reports: core/error_reports.h.
#pragma once

#include <string_view>

namespace SdkManager {

void first_setup_time();  // remembers when the game was first started

inline bool bLogEnable = false;  // events are written to the log
void send_event(std::string_view eventId);

// How often the phone's game services have refused to sign in.
int GameCenter_get_login_count();
void GameCenter_add_login_count();

}  // namespace SdkManager
