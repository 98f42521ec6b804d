/*
 * Decides whether an advertisement may be shown at a position, has the phone's side show it and
 * gives the caller's callback the outcome. Created names this object for events and asks for the
 * configuration; TakeConfig fills the pools, and while they are empty Show refuses. On success Try
 * leaves the callback in the unit's waiting, from where OnPlay takes it, prompted by a result or
 * by OnClose when none came. Events are matched to their unit through pools.Find.
 */
#include "ads/module/ad_module.h"

#include <chrono>

#include "engine/clock.h"
#include "engine/numbers.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "sdk/opt_json.h"

using namespace engine;
using namespace std::chrono_literals;

namespace QAdModule {
namespace {

using LogHelper::logI;

constexpr int kConfigRequests = 3;
constexpr auto kConfigPause = 30s, kPlayingPause = 3s;
constexpr auto kResultDelay = 1s;  // the phone may say that it has closed before it says how it went
constexpr const char* kConfigKept = "ad_config_cache_pre";
constexpr const char* kVipKnown = "__vip__fix__";

// Counts one more and answers how many that are.
int CountUp(const std::string& key) {
  int count = Settings::Get().GetInt(key) + 1;
  Settings::Get().SetInt(key, count);
  return count;
}

// Each of these is told once in the life of an installation.
void TellOnce(const std::string& flag, const std::string& event) {
  if (Settings::Get().GetInt(flag) == 1) return;
  Settings::Get().SetInt(flag, 1);
  SendEvent(event, "");
}

// Who watches many videos on the first day likes them.
void CountFirstDay(const std::string& network, AdType pool) {
  if (pool != AdType::Video || Settings::Get().GetText(kFirstInit) != GetDayKey()) return;
  auto tell = [](const std::string& event, int count, std::initializer_list<int> steps) {
    // Steps already passed are tried again and stopped by TellOnce: at a count of 5 the step 3 is
    // silent and 5 is told. A step that was missed is thus made up for.
    for (int step : steps) {
      if (count >= step) TellOnce(event + ToText(step), event + ToText(step));
    }
  };
  std::string lower = network;
  std::ranges::transform(lower, lower.begin(), [](unsigned char letter) { return std::tolower(letter); });
  if (lower == "facebook") tell("VideoFirstDayFBCount_", CountUp("fb_video_success_times__"), {3, 5, 7});
  int count = CountUp("video_success_times__");
  if (count > 2) TellOnce("__VideoLike__Send__", "VideoLike");
  tell("VideoFirstDayCount_", count, {7, 10, 13});
}

}  // namespace

void AdModule::Created() {
  Single::Created();
  platform.Call("setEventObjName", {std::string(Name())});
  AskForConfig();
  if (Settings::Get().GetInt(kVipKnown)) return;
  // Asked once in an installation; the flag set below keeps later starts from asking again.
  QAdsAPI::SetVIP(platform.Ask<bool>("checkIsVIP"));
  Settings::Get().SetInt(kVipKnown, 1);
}

// --- the configuration ---

void AdModule::AskForConfig() {
  // Counts calls, not failures. When each answer is empty and comes at once, requests go out at 0,
  // 30 and 60 seconds, and the fourth call, at 90, gives up and logs it.
  if (mAdReloadTimes_ >= kConfigRequests) {
    logI("广告配置重复请求3次， 不再重复请求");
    return SendQVLog("AdConfig", AdType::Null, 0, "empty", "");
  }
  ++mAdReloadTimes_;
  logI("开始加载广告配置");
  platform.Call("getAdConfig", {}, [self = Self<AdModule>()](const std::string& config) {
    if (self) self->TakeConfig(config);
  });
}

// The newest one that there is: just sent, kept from another day, or built into the phone's side.
void AdModule::TakeConfig(std::string config) {
  if (!config.empty()) Settings::Get().SetText(kConfigKept, config);
  if (config.empty()) config = Settings::Get().GetText(kConfigKept);
  if (config.empty()) config = platform.Ask<std::string>("getDefaultAdConfig");
  if (config.empty()) {
    logI("没有获取到广告控制参数， 间隔30秒重新请求");
    MainQueue::Get().After(kConfigPause, [self = Self<AdModule>()] {
      if (self) self->AskForConfig();
    });
    return;
  }
  Json json = sdk::ParseObject(config);
  // Any other status, or none, ends here: the pools stay as they were and no new request is
  // planned.
  if (sdk::optInt(json, "status") != 1) return;
  std::string fault = ReadAdConfig(json, pools);
  if (fault.empty()) return pools.Start();
  LogHelper::logE("解析广告配置报错: {0}", fault);
  SendQVLog("AdConfig", AdType::Null, 0, "e2:" + fault, "");
}

// --- a show ---

AdStatus AdModule::Show(int position, AdType pool, bool bottom, std::string_view colour, Done callback) {
  std::string network;
  // Starts as an error, which stands if Try does not get as far as returning. Try empties callback
  // once it has called or stored it, so one that is still set has heard nothing and is told false.
  Outcome outcome{"error", AdStatus::ERROR};
  Guarded("a show", [&] { outcome = Try(position, pool, bottom, colour, callback, network); });
  if (outcome.status == AdStatus::ERROR && callback) Guarded("a show", [&] { std::exchange(callback, {})(false); });
  CountRequest(pool, outcome.word, network);
  return outcome.status;
}

AdModule::Outcome AdModule::Try(int position, AdType pool, bool bottom, std::string_view colour, Done& callback,
                                std::string& network) {
  auto refuse = [&](const char* word, AdStatus status) {
    // Taken out before the call, so that Show cannot call it a second time.
    if (callback) std::exchange(callback, {})(false);
    return Outcome{word, status};
  };
  if (pools.pools.empty()) return refuse("no_data", AdStatus::NO_CONFIG);
  if (requests_[pool].playing) return refuse("playing", AdStatus::PLAYING);
  const AdCoverParam* rule = pools.RuleAt(position);
  int plays = PlaysToday(position);
  if (rule && plays > rule->maxPlayTimeOneDay) {
    logI("位置{0} 今日播放次数已超过上限{1} / {2}， 不播放广告", position, plays, rule->maxPlayTimeOneDay);
    return refuse("limit", AdStatus::PALY_TIMES_LIMIT);
  }
  if (pool == AdType::AD) {
    if (Settings::Get().GetInt(kVip) == 1) return refuse("vip", AdStatus::VIP);
    // Other pools may play at a position without a rule, and then without a daily limit.
    if (!rule) {
      logI("位置{0} 没有配置高级选项， 不播放插屏", position);
      return refuse("no_advance", AdStatus::NO_ADVANCE);
    }
    static Generator chance = Generator::FromClock();  // the rules of the game have nothing to do with it
    int draw = chance.Int(1, 101);
    // With a rate of 50 a draw of 50 passes and one of 51 is skipped.
    bool skipped = draw > rule->mPushRate;
    logI("位置{0} 今日已播放{1} / {2}次， {3} -> {4}, {5}", position, plays, rule->maxPlayTimeOneDay, draw,
         rule->mPushRate, skipped ? "概率控制不播放插屏" : "概率通过");
    if (skipped) return refuse("no_rate", AdStatus::RATE_SKIP);
  }
  const AdPool* ads = pools.PoolOf(pool);
  std::vector<AdDetail*> ready = ads ? ads->Ready() : std::vector<AdDetail*>();
  if (ready.empty()) return refuse("no_ready", AdStatus::NO_READY);

  auto starts = [&](AdDetail* unit) {
    unit->position = position;
    unit->bgColor = colour;
    unit->bottom = bottom;
    network = unit->mAdPlat;
    // Only an explicit false counts as a refusal and moves find_if on to the next unit; an answer
    // without a value, as LocalAds gives, means that it has started. After a total failure network
    // holds the last one tried.
    return platform.Call("ShowAd", {position, WriteJson(unit->Description())}) != BridgeValue(false);
  };
  auto shown = std::ranges::find_if(ready, starts);
  if (shown == ready.end()) return {"error", AdStatus::ERROR};
  AdDetail* unit = *shown;
  // Numbers the show, so that the delayed part of OnClose can tell it from a later one.
  ++unit->shows;
  requests_[pool].playing = true;
  // The pool is blocked for three seconds from the start, however long the show lasts; its closing
  // does not clear the flag here.
  MainQueue::Get().After(kPlayingPause, [self = Self<AdModule>(), pool] {
    if (self) self->requests_[pool].playing = false;
  });
  // Whoever still waits for an earlier show of it will not hear of that any more.
  if (Done earlier = std::exchange(unit->waiting, std::exchange(callback, {}))) {
    // By now the new callback is in place and the pool is marked as playing, so a Show of this
    // pool from within the earlier one is refused.
    Guarded("an earlier show", [&] { earlier(false); });
  }
  return {"play", AdStatus::PLAYING};
}

// Some requests come every frame: those that had no advertisement are counted once a second.
void AdModule::CountRequest(AdType pool, const char* word, const std::string& network) {
  std::string name = std::string(AdName(pool)) + "Request";
  SendEvent(name, word);
  auto now = int64_t(Clock::Get().RealTime());
  int64_t since = now - std::exchange(requests_[pool].last, now);
  // Without a configuration the request is sent as an event but not logged, and lastSendAction_
  // keeps its word.
  if (word == std::string_view("no_data")) return;
  if ((lastSendAction_ == "playing" || lastSendAction_ == "no_ready") && since <= 1) return;
  lastSendAction_ = word;
  SendQVLog(network, pool, 0, name, word);
}

// Leaves out the VIP flag, the draw and a show in progress, so Show may still refuse after a true.
// The rule is checked for the AD pool alone, while Show applies its limit to every pool.
bool AdModule::CanShow(int position, AdType pool) const {
  if (pool == AdType::AD) {
    const AdCoverParam* rule = pools.RuleAt(position);
    if (!rule || PlaysToday(position) > rule->maxPlayTimeOneDay) return false;
  }
  const AdPool* ads = pools.PoolOf(pool);
  return ads && !ads->Ready().empty();
}

// --- what the phone's side reports ---

template <bool success>
void AdModule::OnLoad(const std::string& text) {
  EventData event = EventData::Parse(text);
  pools.Loaded(success, event);
  if (success && event.poolType == AdType::Banner && pools.Find(event) && banner) {
    // Copied first, so that the parts passed on stay valid whatever ShowBanner does with banner.
    Banner again = *banner;
    QAdsAPI::ShowBanner(again.position, again.colour, again.bottom, again.callback);
  }
}

void AdModule::OnStart(const std::string& text) {
  EventData event = EventData::Parse(text);
  const AdDetail* unit = pools.Find(event);
  SendQVLog(event.channel, event.poolType, unit ? unit->position : 0, AdName(event.poolType), event.unit);
}

void AdModule::OnClose(const std::string& text) {
  EventData event = EventData::Parse(text);
  if (AdDetail* unit = pools.Find(event); unit && unit->waiting) {
    MainQueue::Get().After(kResultDelay, [self = Self<AdModule>(), unit, shows = unit->shows, text] {
      // A result that came within the second has emptied waiting. A new show has raised the
      // number, say from 4 to 5, and its callback must not be told of the old one's end. Otherwise
      // no result came and the show counts as failed.
      if (!self || !unit->waiting || unit->shows != shows) return;
      self->OnPlay<false>(text);
      self->OnClose(text);
    });
  }
  pools.Closed(event);
}

template <bool success>
void AdModule::OnPlay(const std::string& text) {
  EventData event = EventData::Parse(text);
  AdDetail* unit = pools.Find(event);
  int position = unit ? unit->position : 0;
  // Taken before it is called: a second report of the same show pays nothing.
  if (Done waiting = unit ? std::exchange(unit->waiting, {}) : Done()) {
    Guarded("the end of a show", [&] { waiting(success); });
  }
  // Called even when no unit matches the event; the position is then 0 and the first day's count
  // is left alone.
  pools.Played(success, position, event);
  if (unit && success) CountFirstDay(event.channel, event.poolType);
}

void AdModule::Fields(engine::Fields& f) {
  // The names must match, letter for letter, the events that the phone's side and LocalAds send.
  f.Method("onLoadSuccess", &AdModule::OnLoad<true>).Method("onLoadFail", &AdModule::OnLoad<false>);
  f.Method("onStartShow", &AdModule::OnStart).Method("onClose", &AdModule::OnClose);
  f.Method("onPlaySuccess", &AdModule::OnPlay<true>).Method("onPlayFail", &AdModule::OnPlay<false>);
}

}  // namespace QAdModule
