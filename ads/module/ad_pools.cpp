/*
 * Keeps some advertisements of each pool loaded ahead and takes in what the phone's side reports
 * of them. Start sorts the pools by pay and sends the first requests, so they must be filled
 * before it. From then on an answer, a timeout, a look-again timer or a closed show may lead to
 * the next Load. An answer or timeout for a known unit goes through Settle first, which clears its
 * timers and counts its failures. Units are passed on as plain pointers and must stay in their
 * pool while a timer refers to them.
 */
#include "ads/module/ad_pools.h"

#include <algorithm>

#include "engine/numbers.h"
#include "engine/settings.h"

using namespace engine;

namespace QAdModule {
namespace {

using LogHelper::logI;

constexpr int kReadyAhead = 3;  // of one pool
// An answer is awaited for 60 seconds and a failed unit rests for 30. A pool with nothing to ask
// for is looked at again after 60, when a unit that had just failed is through with its rest.
constexpr int kAnswerSeconds = 60, kPauseSeconds = 30, kLookAgainSeconds = 60;

std::string UnitKey(const AdDetail& unit) { return unit.mAdPlat + "_" + unit.mAdUnitID; }

int StoredFor(const char* what, AdType pool) { return Settings::Get().GetInt(what + ToText(int(pool)), 3); }

}  // namespace

std::vector<AdDetail*> AdPool::Ready() const {
  std::vector<AdDetail*> ready;
  for (auto& unit : units) {
    if (unit->ready) ready.push_back(unit.get());
  }
  // The partition is stable, so both groups keep the order by pay: of A, B and C with A still
  // waiting, the answer is B, C, A.
  std::ranges::stable_partition(ready, [](AdDetail* unit) { return !unit->waiting; });
  return ready;
}

const AdCoverParam* AdPools::RuleAt(int position) const {
  auto found = rules.find(position);
  return found == rules.end() ? nullptr : &found->second;
}

const AdPool* AdPools::PoolOf(AdType type) const {
  auto found = pools.find(type);
  return found == pools.end() ? nullptr : &found->second;
}

AdDetail* AdPools::Find(const EventData& event) const {
  const AdPool* pool = PoolOf(event.poolType);
  if (!pool) return nullptr;
  auto found = std::ranges::find_if(
      pool->units, [&](auto& unit) { return unit->mAdPlat == event.channel && unit->mAdUnitID == event.unit; });
  return found == pool->units.end() ? nullptr : found->get();
}

// Says nothing of whether one is loaded. Only the AD pool is bound to a rule of the place, and a
// place without a rule gets none there.
bool AdPools::CanPlayToday(int position, AdType type) const {
  const AdPool* pool = PoolOf(type);
  if (!pool) return false;
  if (type == AdType::AD) {
    const AdCoverParam* rule = RuleAt(position);
    if (!rule || PlaysToday(position) >= rule->maxPlayTimeOneDay) return false;
  }
  return std::ranges::any_of(pool->units, [](auto& unit) { return HasPlaysLeft(*unit); });
}

void AdPools::Start() {
  for (auto& [type, pool] : pools) {
    // Units that pay the same keep the order in which they were filled in. Only the owning
    // pointers move, so the addresses of the units stay valid.
    std::ranges::stable_sort(pool.units, std::greater(), [](auto& unit) { return unit->mAdUnitECPM; });
    std::string order;
    for (auto& unit : pool.units) order += "\t" + unit->Text() + "\n";
    logI("广告池[{0}]的排序为： {1}", NameOf(type), order);
  }
  for (int type = 0; type < kPools; ++type) Load(AdType(type));
}

template <class F>
MainQueue::Timer AdPools::After(int seconds, F work) {
  // The work usually holds a bare this. The weak pointer expires with the pools, so a timer that
  // fires after them does nothing.
  return MainQueue::Get().After(std::chrono::seconds(seconds), [alive = std::weak_ptr(alive_), work] {
    if (!alive.expired()) work();
  });
}

int AdPools::Failures(const AdDetail& unit) const {
  auto found = failures_.find(UnitKey(unit));
  return found == failures_.end() ? 0 : found->second;
}

bool AdPools::WantsMore(AdType type) const {
  const AdPool* pool = PoolOf(type);
  if (!pool || pool->units.empty()) return false;
  auto underWay = std::ranges::count_if(pool->units, [](auto& unit) { return unit->ready || unit->loading; });
  // Decides whether to ask, not for how many: with two under way a batch of three still goes out,
  // which makes five.
  return underWay < (type == AdType::Banner || type == AdType::OpenScreen ? 1 : kReadyAhead);
}

std::vector<AdDetail*> AdPools::NextToLoad(AdType type) const {
  std::vector<AdDetail*> next;
  int most = StoredFor("batchSize_", type), tries = StoredFor("retryTimes_", type);
  for (auto& unit : pools.at(type).units) {
    if (type != AdType::Banner && !HasPlaysLeft(*unit)) continue;
    // Two different brakes: failed is lifted by a timer, while the failures in a row stay. With
    // three tries, a unit that has failed three times is passed over until a late success sets it
    // back to 0.
    if (unit->failed || unit->loading || unit->ready || Failures(*unit) >= tries) continue;
    next.push_back(unit.get());
    if (int(next.size()) >= most) break;
  }
  return next;
}

void AdPools::Load(AdType type) {
  if (!WantsMore(type)) return logI("当前不需要再缓存广告， 本次请求终止[{0}]", NameOf(type));
  auto batch = NextToLoad(type);
  if (batch.empty()) return LoadLater(type);
  Json::List units;
  for (AdDetail* unit : batch) {
    units.push_back(unit->Description());
    // Marked and timed before the call goes out, so that the answer finds a unit that is loading
    // and a timer to cancel.
    unit->loading = true;
    unit->timeout = After(kAnswerSeconds, [this, unit, type] {
      if (!unit->loading) return;  // answered in the same frame
      logI("[{0}, {1}, {2}] 加载超时， 尝试下一家加载", unit->mAdPlat, NameOf(unit->mAdUnitType), unit->mAdUnitID);
      // Must come before Load: it marks the unit as failed, so the next batch passes over it and
      // takes others.
      Settle(*unit, false);
      Load(type);
    });
  }
  platform.Call("LoadAd", {int(type), WriteJson(units)});
}

void AdPools::LoadLater(AdType type) {
  logI("当前没有可以缓存的广告版位， 本次请求终止[{0}]， 等1分钟之后进行重新尝试", NameOf(type));
  // One timer for each pool is enough; further calls leave the running one as it is.
  if (std::exchange(pools.at(type).waiting, true)) return;
  After(kLookAgainSeconds, [this, type] {
    // Cleared before Load, which may come back to LoadLater. With the flag still set no new timer
    // would start, and the pool would not be looked at again by itself.
    pools.at(type).waiting = false;
    Load(type);
  });
}

void AdPools::Settle(AdDetail& unit, bool success) {
  unit.loading = false;
  unit.timeout.Cancel();
  // The rest after an earlier failure may still be running; left alone, it would lift the mark of
  // a new failure too early.
  unit.pause.Cancel();
  unit.failed = !success;
  int& failures = failures_[UnitKey(unit)];
  failures = success ? 0 : failures + 1;
  logI("{0}, {1}[{2}, {3}]， 当前失败次数为: {4}", UnitKey(unit), success ? "加载成功" : "加载失败", NameOf(unit.pool),
       NameOf(unit.mAdUnitType), failures);
  if (!success) unit.pause = After(kPauseSeconds, [&unit] { unit.failed = false; });
}

void AdPools::Loaded(bool success, const EventData& event) {
  AdType type = event.poolType;
  AdDetail* unit = Find(event);
  if (unit && success) {
    // One that has used up its plays for today is loaded but does not become ready.
    unit->ready |= HasPlaysLeft(*unit);
    std::string first = std::string(AdName(type)) + "_FirstHit";
    if (!Settings::Get().GetInt(first)) {
      auto& units = pools.at(type).units;
      // The place in the order by pay, from 0 for the best. It is sent for the first load of each
      // kind only, as the stored flag then stays.
      auto place = std::ranges::find(units, unit, &std::unique_ptr<AdDetail>::get) - units.begin();
      platform.Call("sendFirebaseLog", {first, ToText(place)});
      Settings::Get().SetInt(first, 1);
    }
    if (type != AdType::Banner) SendQVLog(event.channel, type, 0, "loaded", event.unit);
  } else {
    SendQVLog(event.channel, type, 0, event.Fault(), event.unit);
  }
  // Must come before WantsMore and NextToLoad, which would still count the unit as loading.
  if (unit) Settle(*unit, success);
  if (type == AdType::OpenScreen || !WantsMore(type)) return;
  if (NextToLoad(type).empty()) {
    LoadLater(type);
  } else {
    Load(type);
  }
}

void AdPools::Played(bool success, int position, const EventData& event) {
  AdDetail* unit = Find(event);
  std::string name = std::string(AdName(event.poolType)) + (unit && success ? "PlaySuccess" : "PlayFail");
  SendEvent(name, event.channel);
  platform.Call("sendFirebaseLog", {name + "_" + event.channel, ""});
  SendQVLog(event.channel, event.poolType, position, unit && success ? "1" : event.Fault(), event.unit);
  // A report that fits no unit is logged as a failure but changes no count and no state.
  if (!unit) return;
  if (success) {
    CountPlay(position);
    CountPlay(*unit);
  }
  // A banner stays ready after it was shown; others have to be loaded anew for each show.
  if (unit->pool != AdType::Banner) unit->ready = false;
  logI("[{0}, {1}, {2}, {3}] 播放成功, 已播放次数为: {4} / {5}", NameOf(unit->pool), unit->mAdPlat, unit->mAdUnitID,
       unit->mAdUnitECPM, PlaysToday(*unit), unit->mAdUnitLimit);
}

void AdPools::Closed(const EventData& event) {
  if (event.poolType != AdType::OpenScreen && WantsMore(event.poolType)) Load(event.poolType);
}

}  // namespace QAdModule
