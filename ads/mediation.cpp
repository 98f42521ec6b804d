#include "ads/mediation.h"

#include "engine/threads.h"

void LocalMediation::Initialise(const Setup& setup, std::function<void(const std::string&)> done) {
  if (done) engine::MainQueue::Get().Post([done, unit = setup.unit] { done(unit); });
}

template <class Event>
void LocalMediation::TellLater(Event event, AdNews news) {
  engine::MainQueue::Get().Post([this, alive = std::weak_ptr(alive_), event, news = std::move(news)] {
    if (!alive.expired()) Tell(event, news);
  });
}

void LocalMediation::RequestRewarded(const std::string& unit) {
  ready_.insert(unit);
  TellLater(RewardedEvent::Loaded, {unit});
}

void LocalMediation::ShowRewarded(const std::string& unit) {
  if (!ready_.erase(unit)) return TellLater(RewardedEvent::FailedToPlay, {unit, "nothing is loaded"});
  TellLater(RewardedEvent::Shown, {unit});
  show_([this, alive = std::weak_ptr(alive_), unit](bool seen) {
    if (alive.expired()) return;
    if (seen) TellLater(RewardedEvent::RewardReceived, {unit, "", "reward", 1});
    TellLater(RewardedEvent::Closed, {unit});
  });
}

void LocalMediation::RequestInterstitial(const std::string& unit) { TellLater(InterstitialEvent::Loaded, {unit}); }

void LocalMediation::ShowInterstitial(const std::string& unit) {
  TellLater(InterstitialEvent::Shown, {unit});
  show_([this, alive = std::weak_ptr(alive_), unit](bool) {
    if (!alive.expired()) TellLater(InterstitialEvent::Dismissed, {unit});
  });
}
