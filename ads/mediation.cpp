/*
 * Passes plug-in events to the listeners of their kind, and implements the plug-in with the game's
 * own film. LocalMediation sends its events through the main queue, so Request and Show return
 * before a listener hears of them.
 */
#include "ads/mediation.h"

#include "engine/threads.h"

void Mediation::Listen(AdKind kind, Listener listener) {
  std::lock_guard lock(mutex_);
  listeners_[int(kind)].push_back(std::move(listener));
}

void Mediation::Tell(AdKind kind, AdEvent event, const AdNews& news) {
  std::unique_lock lock(mutex_);
  // Copied and unlocked before the calls, so that a listener may itself call Listen without
  // locking the mutex twice.
  auto all = listeners_[int(kind)];
  lock.unlock();
  for (auto& listener : all) listener(event, news);
}

// --- the game's own film ---

void LocalMediation::Initialise(const Setup& setup, std::function<void(const std::string&)> done) {
  if (done) engine::MainQueue::Get().Post([done, unit = setup.unit] { done(unit); });
}

void LocalMediation::TellLater(AdKind kind, AdEvent event, AdNews news) {
  engine::MainQueue::Get().Post([this, alive = std::weak_ptr(alive_), kind, event, news = std::move(news)] {
    if (!alive.expired()) Tell(kind, event, news);
  });
}

void LocalMediation::Request(AdKind kind, const std::string& unit) {
  if (kind == AdKind::Rewarded) ready_.insert(unit);
  TellLater(kind, AdEvent::Loaded, {unit});
}

void LocalMediation::Show(AdKind kind, const std::string& unit) {
  bool prize = kind == AdKind::Rewarded;
  // Erasing uses up the request: a second rewarded Show without a new Request fails to play.
  if (prize && !ready_.erase(unit)) return TellLater(kind, AdEvent::FailedToPlay, {unit, "nothing is loaded"});
  TellLater(kind, AdEvent::Shown, {unit});
  show_([this, alive = std::weak_ptr(alive_), kind, prize, unit](bool seen) {
    if (alive.expired()) return;
    if (prize && seen) TellLater(kind, AdEvent::RewardReceived, {unit, "", "reward", 1});
    TellLater(kind, AdEvent::Closed, {unit});
  });
}
