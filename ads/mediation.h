// The plug-in that gets advertisements from several networks. Units are the ids that its makers give out.
#pragma once

#include <functional>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "ads/ad_film.h"
#include "engine/service.h"

enum class RewardedEvent {
  Loaded,
  FailedToLoad,
  Shown,
  FailedToPlay,
  Closed,
  Clicked,
  LeavingApplication,
  Expired,
  RewardReceived
};
enum class InterstitialEvent { Loaded, Failed, Shown, Dismissed, Clicked, Expired };

struct AdNews {
  std::string unit;
  std::string message{};  // of a failure
  std::string reward{};   // its name
  float amount = 0;
};

class Mediation : public engine::Service<Mediation> {
 public:
  struct Setup {
    std::string unit;
    std::vector<std::string> networks;
    bool legitimateInterest = false;
    int logLevel = 0;
  };
  virtual ~Mediation() = default;

  virtual void Initialise(const Setup& setup, std::function<void(const std::string&)> done) = 0;
  virtual void LoadRewardedPlugins(const std::vector<std::string>& units) = 0;
  virtual void RequestRewarded(const std::string& unit) = 0;
  virtual bool IsRewardedReady(const std::string& unit) const = 0;
  virtual void ShowRewarded(const std::string& unit) = 0;
  virtual void RequestInterstitial(const std::string& unit) = 0;
  virtual void ShowInterstitial(const std::string& unit) = 0;

  // Listeners hear the events of every unit, on whatever thread they happen, and stay.
  template <class Event>
  using Listener = std::function<void(Event event, const AdNews& news)>;
  void Listen(Listener<RewardedEvent> listener) { Add(rewarded_, std::move(listener)); }
  void Listen(Listener<InterstitialEvent> listener) { Add(interstitial_, std::move(listener)); }

 protected:
  void Tell(RewardedEvent event, const AdNews& news) { TellAll(rewarded_, event, news); }
  void Tell(InterstitialEvent event, const AdNews& news) { TellAll(interstitial_, event, news); }

 private:
  template <class Event>
  void Add(std::vector<Listener<Event>>& listeners, Listener<Event> listener) {
    std::lock_guard lock(mutex_);
    listeners.push_back(std::move(listener));
  }
  template <class Event>
  void TellAll(const std::vector<Listener<Event>>& listeners, Event event, const AdNews& news) {
    std::unique_lock lock(mutex_);
    auto all = listeners;
    lock.unlock();
    for (auto& listener : all) listener(event, news);
  }
  std::mutex mutex_;
  std::vector<Listener<RewardedEvent>> rewarded_;
  std::vector<Listener<InterstitialEvent>> interstitial_;
};

// Has the game's own film for every unit. Its events come a frame later, on the main thread.
class LocalMediation : public Mediation {
 public:
  explicit LocalMediation(ShowFilm show = ShowAdFilm) : show_(std::move(show)) {}

  void Initialise(const Setup& setup, std::function<void(const std::string&)> done) override;
  void LoadRewardedPlugins(const std::vector<std::string>&) override {}
  void RequestRewarded(const std::string& unit) override;
  bool IsRewardedReady(const std::string& unit) const override { return ready_.contains(unit); }
  void ShowRewarded(const std::string& unit) override;
  void RequestInterstitial(const std::string& unit) override;
  void ShowInterstitial(const std::string& unit) override;

 private:
  template <class Event>
  void TellLater(Event event, AdNews news);
  ShowFilm show_;
  std::set<std::string> ready_;  // rewarded ones
  std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};
