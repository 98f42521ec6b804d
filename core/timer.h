// Timers on the game's time: Timer for the running battle, with which they end, TimerUI for screens.
//
//   TimerUI::Register(2, [] { … });                    once, in two seconds
//   Timer::Register("meteor", 1, 0.5f, &Fall, 0);      after one second, then each half second, until unregistered
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <string>
#include <variant>

#include "core/keyed_priority_queue.h"
#include "engine/object.h"

namespace Vyx::Util {

class TimerBase : public engine::Component {
 public:
  // Called without arguments or with the seconds by which it comes late.
  class OnTimer {
   public:
    template <class F>
    requires(!std::same_as<F, OnTimer> && (std::invocable<F> || std::invocable<F, float>)) OnTimer(F call) {
      if constexpr (std::is_invocable_v<F, float>) {
        call_ = std::move(call);
      } else {
        call_ = [call = std::move(call)](float) mutable { call(); };
      }
    }
    void operator()(float late) const { call_(late); }

   private:
    std::function<void(float)> call_;
  };
  using OnCanceled = std::function<void()>;
  using Key = std::variant<uint64_t, std::string>;

  engine::CallbackList<void()> onTimerChanged;

  // `times` 1 is once, more counts down, 0 or less goes on for ever.
  void Add(Key key, float delay, float interval, OnTimer onTimer, int times, OnCanceled onCanceled);
  bool Remove(const Key& key);
  size_t Count() const { return queue_.Count(); }
  uint64_t NextId() { return ++lastId_; }

  void FrameStep() override;

 protected:
  explicit TimerBase(bool inGameUpdate) : inGameUpdate_(inGameUpdate) {}

 private:
  struct Data {
    float interval = 0;
    int times = 1;
    std::shared_ptr<const OnTimer> onTimer;
    OnCanceled onCanceled;
  };
  void Changed();

  Vyx::Collections::KeyedPriorityQueue<Key, Data, double> queue_;
  uint64_t lastId_ = 0;
  bool inGameUpdate_;
};

// The operations of one service T. Without a running app nothing is registered, and the id is 0.
template <class T>
class TimerOf : public TimerBase {
 public:
  using TimerBase::TimerBase;

  static uint64_t Register(float delay, float interval, OnTimer onTimer, int times = 1) {
    T* timers = GetInstance();
    if (!timers) return 0;
    uint64_t id = timers->NextId();
    timers->Add(id, delay, interval, std::move(onTimer), times, {});
    return id;
  }
  static uint64_t Register(float timeout, OnTimer onTimer, int times = 1) {
    return Register(timeout, timeout, std::move(onTimer), times);
  }
  // A timer with a key takes the place of the one that has it, whose `onCanceled` is called.
  static void Register(const std::string& key, float delay, float interval, OnTimer onTimer, int times = 1,
                       OnCanceled onCanceled = {}) {
    if (T* timers = GetInstance()) {
      timers->Add(key, delay, interval, std::move(onTimer), times, std::move(onCanceled));
    }
  }
  static void Register(const std::string& key, float timeout, OnTimer onTimer, int times = 1,
                       OnCanceled onCanceled = {}) {
    Register(key, timeout, timeout, std::move(onTimer), times, std::move(onCanceled));
  }

  static bool Unregister(const Key& idOrKey) {
    T* timers = GetInstance();
    return timers && timers->Remove(idOrKey);
  }
  static void Unregister() {                                  // all of them, without a call
    if (instance_) engine::Destroy(&instance_->GetObject());  // it fires no more
    instance_ = nullptr;
  }
  static size_t GetTimers() { return instance_ ? instance_->Count() : 0; }
  static T* GetInstance();

 private:
  static inline engine::Ref<T> instance_;
};

class Timer : public TimerOf<Timer> {
 public:
  static constexpr const char* kName = "Timer";
  static constexpr bool kInBattle = true;
  Timer() : TimerOf(kInBattle) {}
};

class TimerUI : public TimerOf<TimerUI> {
 public:
  static constexpr const char* kName = "TimerUI";
  static constexpr bool kInBattle = false;
  TimerUI() : TimerOf(kInBattle) {}
};

bool CanMakeTimers();
engine::Object* BattleRoot();

template <class T>
T* TimerOf<T>::GetInstance() {
  if (!instance_ && CanMakeTimers()) {
    instance_ = &engine::Object::Make(T::kName, T::kInBattle ? BattleRoot() : nullptr).template Add<T>();
  }
  return instance_.get();
}

}  // namespace Vyx::Util
