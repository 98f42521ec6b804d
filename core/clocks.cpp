/*
 * Makes calls when their time has come. TimeClock and TimeRegister keep Repeat objects in one
 * component on the dispatcher's object, which steps each of them every frame. TimeClass and
 * KeySpeedAnimation are not registered anywhere and advance only when their owner calls them.
 */
#include "core/clocks.h"

#include <map>

#include "core/lists.h"
#include "core/updater.h"

namespace Vyx::Util {
namespace {

// A clock or repeat: due whenever `period` has passed.
struct Repeat : engine::Live {
  bool onGameTime = false;
  float period = 0;
  float passed = 0;  // since the last call, for clocks
  float start = 0;   // of the current period, for repeats
  std::function<void()> action;

  void Step(float delta) {
    if (onGameTime) {
      if (period > Updater::AliveTime() - start) return;
      // Moves on by one period, not to the present, so that no call is lost. With period 1, start
      // 10 and time 12.5 it calls now and in the next frame, then waits for 13.
      start += period;
    } else {
      passed += delta;
      if (period > passed) return;
      passed -= period;
    }
    engine::Keep<Repeat> self(this);  // the action may unregister it
    if (action) action();
  }
};

// Hangs on the dispatcher's object and so ends with it.
struct Repeats : engine::Component {
  std::map<int64_t, engine::Own<Repeat>> clocks, repeats;
  int64_t lastClock = 0;

  static Repeats& Get() { return Updater::GetUpdater().GetObject().GetOrAdd<Repeats>(); }
  // Creates nothing, so giving back an id after the dispatcher has gone doesn't bring up a new
  // one.
  static Repeats* Existing() {
    auto* updater = Updater::Existing();
    return updater ? updater->GetObject().Get<Repeats>() : nullptr;
  }
};

void Start(engine::Own<Repeat>& place, Repeat* repeat) {
  place = engine::Own<Repeat>(repeat);
  Updater::AddUpdate({repeat, &Repeat::Step});
}

void Stop(std::map<int64_t, engine::Own<Repeat>>& list, int64_t id) {
  auto found = list.find(id);
  if (found == list.end()) return;
  // Before the erase, which ends the Repeat that the dispatcher would still call.
  Updater::RemoveUpdate({found->second.get(), &Repeat::Step});
  list.erase(found);
}

}  // namespace

int64_t TimeClock::Register(float period, std::function<void()> action) {
  auto* clock = new Repeat;
  clock->period = period;
  clock->action = std::move(action);
  auto& repeats = Repeats::Get();
  int64_t id = ++repeats.lastClock;
  Start(repeats.clocks[id], clock);
  return id;
}
void TimeClock::Unregister(int64_t id) {
  if (auto* repeats = Repeats::Existing()) Stop(repeats->clocks, id);
}
void TimeClock::Clear() {
  auto* repeats = Repeats::Existing();
  if (!repeats) return;
  while (!repeats->clocks.empty()) Stop(repeats->clocks, repeats->clocks.begin()->first);
  repeats->lastClock = 0;
}

int TimeRegister::Register(float updatetime, std::function<void()> callback, bool firstdo, float delaytime) {
  // Handles are never given twice: an owner may give one back after the battle in which it got it.
  static int lastHandle = 0;
  auto* repeat = new Repeat;
  repeat->onGameTime = true;
  repeat->period = updatetime;
  // At time 100 with a period of 2 and a delay of 3, start is 103 and the first call comes at 105;
  // with `firstdo` start is 101 and it comes at 103.
  repeat->start = Updater::AliveTime() + delaytime - (firstdo ? updatetime : 0);
  repeat->action = std::move(callback);
  Start(Repeats::Get().repeats[++lastHandle], repeat);
  return lastHandle;
}
void TimeRegister::UnRegister(int handle) {
  if (auto* repeats = Repeats::Existing()) Stop(repeats->repeats, handle);
}

}  // namespace Vyx::Util

void TimeClass::RemoveCallBack(const Call& callback) { core::EraseFirst(waiting_, callback, &Waiting::callback); }
bool TimeClass::IsCallBackOver(const Call& callback) const {
  return std::none_of(waiting_.begin(), waiting_.end(), [&](auto& one) { return one.callback == callback; });
}

void TimeClass::StartPerFrame(Call callback) {
  // Keeps a callback from being listed twice; starting it again moves it to the end.
  StopPerFrame(callback);
  perFrame_.push_back(std::move(callback));
}
void TimeClass::StopPerFrame(const Call& callback) { core::EraseFirst(perFrame_, callback); }

void TimeClass::UpdateTimeClass(float aliveTime) {
  // Backwards, so that the erase below shifts only entries already visited.
  for (size_t i = waiting_.size(); i-- > 0;) {
    if (i >= waiting_.size() || waiting_[i].delay > aliveTime - waiting_[i].start)
      continue;  // a call may remove others
    // Taken out before it is called, so that it counts as over and may put itself back.
    auto due = waiting_[i].callback;
    waiting_.erase(waiting_.begin() + long(i));
    due();
  }
  // A copy, since calls may start or stop others; one stopped meanwhile is still called in this
  // round.
  auto calls = perFrame_;
  for (auto& call : calls) call();
}

void TimeClass::Reset() {
  waiting_.clear();
  perFrame_.clear();
}

bool KeySpeedAnimation::Update(float delta) {
  // The call that completes the last phase still returns false; true comes with the next.
  if (phaseIndex_ >= keyList_.size()) return true;
  const KeyInfo& phase = keyList_[phaseIndex_];
  timeCount_ += delta;
  if (timeCount_ < phase.time) {
    // From speed 2 to 6 in 4 seconds, after 1 second: 2 + 4 * 1 / 4 = 3. A phase of length 0 never
    // gets here with time running forwards, so nothing is divided by zero.
    speed_ = phase.spdFrom + (phase.spdTo - phase.spdFrom) * timeCount_ / phase.time;
    if (onUpdate_) onUpdate_(int(phaseIndex_), speed_, delta);
  } else {
    // The time left over goes to the next phase, but onUpdate_ is not called in this step.
    timeCount_ -= phase.time;
    ++phaseIndex_;
  }
  return false;
}

void KeySpeedAnimation::Reset() {
  phaseIndex_ = 0;
  timeCount_ = speed_ = 0;
}

float KeySpeedAnimation::GetTotalLength() const {
  float length = 0;
  // Mean speed times duration: from 2 to 6 in 4 seconds covers 16.
  for (auto& phase : keyList_) length += phase.time * (phase.spdFrom + phase.spdTo) / 2;
  return length;
}
