// The object that the phone's side reports to, with everything that the module knows in this run.
#pragma once

#include "ads/module/ad_pools.h"
#include "ads/module/qads_api.h"
#include "core/single.h"

namespace QAdModule {

// Stored settings.
inline constexpr const char* kVip = "__ad_vip__";
inline constexpr const char* kFirstInit = "firstEnterGameTime";  // the day of the last start

class AdModule : public core::Single<AdModule> {
 public:
  AdPools pools;

  void Created() override;
  AdStatus Show(int position, AdType pool, bool bottom, std::string_view colour, Done callback);
  bool CanShow(int position, AdType pool) const;

  // The last banner that was asked for, until it is hidden.
  struct Banner {
    int position;
    std::string colour;
    bool bottom;
    Done callback;
  };
  std::optional<Banner> banner;

  // --- what the phone's side reports ---
  template <bool success>
  void OnLoad(const std::string& text);
  void OnStart(const std::string& text);
  void OnClose(const std::string& text);
  template <bool success>
  void OnPlay(const std::string& text);
  void Fields(engine::Fields& f);

 private:
  struct Outcome {
    const char* word;  // as it is counted
    AdStatus status;
  };
  Outcome Try(int position, AdType pool, bool bottom, std::string_view colour, Done& callback, std::string& network);
  void CountRequest(AdType pool, const char* word, const std::string& network);
  void AskForConfig();
  void TakeConfig(std::string config);

  int mAdReloadTimes_ = 0;
  struct Requests {
    bool playing = false;  // for a moment after each start
    int64_t last = 0;      // in whole seconds
  };
  std::map<AdType, Requests> requests_;
  std::string lastSendAction_;
};

}  // namespace QAdModule
