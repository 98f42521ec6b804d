#include "core/timer.h"

#include "core/game_node.h"
#include "core/run_doors.h"
#include "core/updater.h"
#include "engine/device.h"
#include "engine/log.h"

namespace Vyx::Util {

bool CanMakeTimers() { return engine::Device::AppRunning(); }
engine::Object* BattleRoot() { return GameNode::m_Battle; }

void TimerBase::Changed() {
  SetEnabled(queue_.Count() > 0);
  onTimerChanged();
}

void TimerBase::Add(Key key, float delay, float interval, OnTimer onTimer, int times, OnCanceled onCanceled) {
  if (auto* old = queue_.Find(key)) {
    auto canceled = old->value.onCanceled;
    queue_.RemoveFromQueue(key);
    if (canceled) engine::Guarded("Timer", canceled);
    queue_.RemoveFromQueue(key);  // what was called may have taken the key
  }
  double due = double(Updater::AliveTime() + delay);
  auto call = std::make_shared<const OnTimer>(std::move(onTimer));
  queue_.Enqueue(std::move(key), {interval, times, std::move(call), std::move(onCanceled)}, due);
  Changed();
}

bool TimerBase::Remove(const Key& key) {
  if (!queue_.RemoveFromQueue(key)) return false;
  Changed();
  return true;
}

void TimerBase::FrameStep() {
  if (inGameUpdate_ && !GameLogic::InGame()) return;
  float now = Updater::AliveTime();
  engine::Keep<TimerBase> self = this;
  while (!Doomed() && queue_.Count() && queue_.Peek().priority <= double(now)) {
    auto timer = queue_.Dequeue();
    auto onTimer = timer.value.onTimer;
    // Again before the call, which may unregister or replace it. One that is late fires for each period it missed.
    if (timer.value.times != 1) {
      if (timer.value.times > 1) --timer.value.times;
      double next = timer.priority + double(timer.value.interval);
      // Without a period it fires once a step.
      if (timer.value.interval <= 0) next = std::nextafter(double(now), HUGE_VAL);
      queue_.Enqueue(timer.key, std::move(timer.value), next);
    }
    engine::Guarded("Timer", [&] { (*onTimer)(float(double(now) - timer.priority)); });
    Changed();
  }
}

}  // namespace Vyx::Util
