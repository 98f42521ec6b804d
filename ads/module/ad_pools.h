// All advertisements that may be shown, those that pay best first, and the loader that keeps some of them ready.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "ads/module/ad_unit.h"

namespace QAdModule {

struct AdPool {
  std::vector<std::unique_ptr<AdDetail>> units;
  std::string control;   // the places where its ads are offered: "all", "none" or their numbers
  bool waiting = false;  // for a moment when there is something to load again

  // Those that can be shown, in their order. Whoever has not said yet how its last show went comes last: perhaps it
  // never will.
  std::vector<AdDetail*> Ready() const;
};

class AdPools {
 public:
  std::map<int, AdCoverParam> rules;  // by place
  std::map<AdType, AdPool> pools;

  const AdCoverParam* RuleAt(int position) const;
  const AdPool* PoolOf(AdType type) const;
  AdDetail* Find(const EventData& event) const;
  bool CanPlayToday(int position, AdType type) const;

  // Loads ahead from now on.
  void Start();

  // --- what the phone's side reports ---
  void Loaded(bool success, const EventData& event);
  void Played(bool success, int position, const EventData& event);
  void Closed(const EventData& event);

 private:
  bool WantsMore(AdType type) const;
  std::vector<AdDetail*> NextToLoad(AdType type) const;
  void Load(AdType type);
  void LoadLater(AdType type);
  void Settle(AdDetail& unit, bool success);
  int Failures(const AdDetail& unit) const;
  template <class F>
  engine::MainQueue::Timer After(int seconds, F work);

  std::map<std::string, int> failures_;  // in a row, by network and unit
  std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};

// Reads a configuration into the pools. What is wrong with a line leaves out that line; the rest of a configuration
// that is worse than that is not read, and the answer says why.
std::string ReadAdConfig(const engine::Json& config, AdPools& pools);

}  // namespace QAdModule
