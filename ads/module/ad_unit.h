// What the publisher's ad module knows of one advertisement, and the phone's side that loads and shows it.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/text.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/threads.h"
#include "sdk/java_class.h"

namespace QAdModule {

// The kind of an advertisement, and the pool that it lies in. Stored settings have these names.
enum class AdType { Null = -1, AD, Video, Banner, ScreenVideo, NativeModel, NatveRendering, OpenScreen };
inline constexpr int kPools = 7;

std::string NameOf(AdType type);       // the number, for one that is none
std::string_view AdName(AdType type);  // as those who count know it

using Done = std::function<void(bool seen)>;

// One advertisement of a network. It belongs to one pool for the whole run.
struct AdDetail {
  std::string mAdPlat;  // the network
  float mAdUnitECPM = 0;
  int mAdUnitLimit = 0;  // plays a day
  AdType mAdUnitType = AdType::Null;
  std::string mAdAppID, mAdAppKey, mAdUnitID;
  AdType pool = AdType::Null;

  bool loading = false, ready = false;
  bool failed = false;  // a moment ago
  engine::MainQueue::Timer timeout, pause;

  // Of the last show.
  int shows = 0;  // which one it is
  int position = 0;
  bool bottom = false;
  std::optional<std::string> bgColor;
  Done waiting;  // who is to hear how it ended

  engine::Json Description() const;  // what the phone's side is told
  std::string Text() const;          // for the log; has no keys
};

// What may be shown at one place of the game.
struct AdCoverParam {
  int mPushRate = 0;  // percent, between two screens
  int maxPlayTimeOneDay = 0;
};

// What the phone's side reports of an advertisement.
struct EventData {
  std::string channel, unit;
  AdType type = AdType::AD, poolType = AdType::AD;
  int code = 0;
  std::string message;

  static EventData Parse(std::string_view text);  // whatever was sent
  std::string Fault() const;                      // "3_no fill"
};

// --- plays are counted by the player's own calendar ---
std::string GetDayKey();
int PlaysToday(const AdDetail& unit);
int PlaysToday(int position);
void CountPlay(const AdDetail& unit);
void CountPlay(int position);
inline bool HasPlaysLeft(const AdDetail& unit) { return PlaysToday(unit) < unit.mAdUnitLimit; }

extern const sdk::JavaClass platform;
void SendQVLog(std::string_view network, AdType type, int position, std::string_view message, std::string_view unit);
// To both who count what players do.
void SendEvent(std::string_view name, std::string_view value);

// The module's own lines; nobody reads them unless a maker switches them on.
namespace LogHelper {

inline bool openLog = false;
inline bool useSDKLog = false;  // to the phone's log
void Write(engine::LogKind kind, const std::string& line);

template <class... Args>
void logI(std::string_view format, const Args&... arguments) {
  if (openLog) Write(engine::LogKind::Info, Vyx::Util::Utils::FormatString(format, arguments...));
}
// Always written.
template <class... Args>
void logE(std::string_view format, const Args&... arguments) {
  Write(engine::LogKind::Error, Vyx::Util::Utils::FormatString(format, arguments...));
}

}  // namespace LogHelper

}  // namespace QAdModule
