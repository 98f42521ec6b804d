/*
 * Keeps a list of listeners per kind of event and calls those of the event's TAG.
 */
#include "sdk/event_dispatcher.h"

#include <algorithm>

// The map keeps only a view of the tag, so its text must outlive the dispatcher, as the kTag
// constants do.
void QGameEventDispatcher::addListener(std::string_view tag, OnEvent listener) {
  auto& listeners = events_[tag];
  if (std::ranges::find(listeners, listener) == listeners.end()) listeners.push_back(std::move(listener));
}

void QGameEventDispatcher::removeListener(std::string_view tag, const OnEvent& listener) {
  if (auto found = events_.find(tag); found != events_.end()) std::erase(found->second, listener);
}

void QGameEventDispatcher::dispatcherEvent(engine::Live* sender, const QGameEvent& event) const {
  auto found = events_.find(event.TAG);
  if (found == events_.end()) return;
  // A listener removed during the round is still called in it.
  auto listeners = found->second;  // they may come and go meanwhile
  for (const OnEvent& listener : listeners) listener(sender, event);
}
