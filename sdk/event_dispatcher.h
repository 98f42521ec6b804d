// What the first publisher's item store and game numbers tell whoever listens, by kind.
//
//   QGameEventDispatcher::Instance().addListener(QItemUpgradeEvent::kTag, {this, &Window::OnUpgrade});
#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "core/singletons.h"
#include "engine/callback.h"
#include "sdk/sdk_types.h"

struct QGameEvent {
  std::string_view TAG;  // its kind: a listener of a kind hears only events of that one
};

struct QItemCountChangeEvent : QGameEvent {
  static constexpr std::string_view kTag = "QItemCountChangeEvent";
  QItemCountChangeEvent(int itemId, int nums, const LogData* data)
      : QGameEvent{kTag}, itemId(itemId), isConsume(nums < 0), nums(nums), mLogData(data) {}
  int itemId;
  bool isConsume;
  int nums;                 // the change
  const LogData* mLogData;  // none for most; only until the listener returns
};
struct QItemUpgradeEvent : QGameEvent {
  static constexpr std::string_view kTag = "QItemUpgradeEvent";
  explicit QItemUpgradeEvent(int itemId) : QGameEvent{kTag}, itemId(itemId) {}
  int itemId;
};
struct QGameDataChanedEvent : QGameEvent {
  static constexpr std::string_view kTag = "QGameDataChanedEvent";
  explicit QGameDataChanedEvent(int dataId) : QGameEvent{kTag}, dataId(dataId) {}
  int dataId;
};

using OnEvent = engine::Callback<void(engine::Live* sender, const QGameEvent& event)>;

class QGameEventDispatcher : public CInstance<QGameEventDispatcher> {
 public:
  void addListener(std::string_view tag, OnEvent listener);  // once, however often it is added
  void removeListener(std::string_view tag, const OnEvent& listener);
  // Calls the listeners as they stand now, in the order of adding.
  void dispatcherEvent(engine::Live* sender, const QGameEvent& event) const;

 private:
  std::map<std::string_view, std::vector<OnEvent>> events_;
};
