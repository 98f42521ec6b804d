// Callbacks that can be compared and taken off again, and the ordered lists that every event of the game uses.
//
//   CallbackList<void(int)> onLevelUp;
//   onLevelUp.Add({this, &EntityHero::LevelUp});
//   onLevelUp(3);
#pragma once

#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/live.h"

namespace engine {

template <class Sig>
class Callback;

// A target and one of its functions. With a target that is Live, the callback ends with it.
template <class R, class... Args>
class Callback<R(Args...)> {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  template <class T, class Base>
  Callback(T* target, R (Base::*method)(Args...)) : target_(target) {
    Store(method);
    call_ = [](const Callback& self, Args... args) -> R {
      R (Base::*called)(Args...);
      std::memcpy(&called, self.method_, sizeof(called));
      return (static_cast<T*>(self.target_)->*called)(std::forward<Args>(args)...);
    };
    if constexpr (std::is_base_of_v<Live, T>) {
      live_ = static_cast<Live*>(target);
      bound_ = true;
    }
  }
  Callback(R (*function)(Args...)) {
    if (!function) return;
    Store(function);
    call_ = [](const Callback& self, Args... args) -> R {
      R (*called)(Args...);
      std::memcpy(&called, self.method_, sizeof(called));
      return called(std::forward<Args>(args)...);
    };
  }
  // A lambda equals only copies of the callback made from it.
  template <class F, class = std::enable_if_t<!std::is_same_v<std::decay_t<F>, Callback> && !std::is_pointer_v<F> &&
                                              std::is_invocable_r_v<R, F&, Args...>>>
  Callback(F function) : closure_(std::make_shared<std::function<R(Args...)>>(std::move(function))) {
    target_ = closure_.get();
    call_ = [](const Callback& self, Args... args) -> R {
      auto running = self.closure_;  // whoever replaces this callback meanwhile does not end what still runs
      return (*running)(std::forward<Args>(args)...);
    };
  }
  // A lambda that ends with `owner`.
  template <class F>
  Callback(Live* owner, F function) : Callback(std::move(function)) {
    live_ = owner;
    bound_ = true;
  }

  explicit operator bool() const { return call_ && (!bound_ || live_.get()); }
  // Calling an empty or ended callback does nothing.
  R operator()(Args... args) const {
    if (!*this) return R();
    return call_(*this, std::forward<Args>(args)...);
  }
  bool operator==(const Callback& other) const {
    return target_ == other.target_ && call_ == other.call_ && !std::memcmp(method_, other.method_, sizeof(method_));
  }

 private:
  template <class M>
  void Store(M method) {
    static_assert(sizeof(method) <= sizeof(method_));
    std::memcpy(method_, &method, sizeof(method));
  }

  void* target_ = nullptr;
  R (*call_)(const Callback&, Args...) = nullptr;
  char method_[2 * sizeof(void*)] = {};
  std::shared_ptr<std::function<R(Args...)>> closure_;
  Ref<Live> live_;
  bool bound_ = false;
};

// A lambda of several lines that ends with `owner`, for who takes a callback: button.onClick = Bound(this, [this] {…});
template <class Owner, class F>
struct Bound {
  Owner* owner;
  F function;

  Bound(Owner* owner, F function) : owner(owner), function(std::move(function)) {}
  template <class Sig>
  operator Callback<Sig>() && {
    return {owner, std::move(function)};
  }
};

// Called in the order of adding, over the list as it stood when the call began: one removed meanwhile is still
// called in this round, one whose target has ended is not.
template <class Sig>
class CallbackList;

template <class... Args>
class CallbackList<void(Args...)> {
 public:
  using Entry = Callback<void(Args...)>;

  // Replaces all that were there; nullptr leaves none.
  CallbackList& operator=(Entry callback) {
    Clear();
    if (callback) Add(std::move(callback));
    return *this;
  }
  void Add(Entry callback) { Own().push_back(std::move(callback)); }
  // Takes off the entry that was added last; an absent one changes nothing.
  void Remove(const Entry& callback) {
    for (size_t i = Size(); i-- > 0;) {
      if ((*entries_)[i] == callback) {
        auto& own = Own();
        own.erase(own.begin() + long(i));
        return;
      }
    }
  }
  void Clear() { entries_.reset(); }
  size_t Size() const { return entries_ ? entries_->size() : 0; }
  bool Empty() const { return Size() == 0; }

  void operator()(Args... args) const {
    if (Empty()) return;
    auto snapshot = entries_;  // whoever changes the list now copies it first
    for (const Entry& entry : *snapshot) entry(args...);
  }

 private:
  std::vector<Entry>& Own() {
    if (!entries_) {
      entries_ = std::make_shared<std::vector<Entry>>();
    } else if (entries_.use_count() > 1) {
      entries_ = std::make_shared<std::vector<Entry>>(*entries_);
    }
    return *entries_;
  }
  std::shared_ptr<std::vector<Entry>> entries_;
};

}  // namespace engine
