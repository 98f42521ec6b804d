// A service is made once by whoever starts the game (or a test) and reached from everywhere as T::Get().
// Nothing survives its owner: the next test makes its own.
#pragma once

#include <cassert>

namespace engine {

template <class T>
class Service {
 public:
  static T& Get() {
    assert(current_ && "this service is not running");
    return *static_cast<T*>(current_);
  }
  static bool Exists() { return current_ != nullptr; }

  Service(const Service&) = delete;
  Service& operator=(const Service&) = delete;

 protected:
  Service() { current_ = this; }
  ~Service() {
    if (current_ == this) current_ = nullptr;
  }

 private:
  static inline Service* current_ = nullptr;
};

}  // namespace engine
