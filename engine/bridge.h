// Services outside the game: advertisements, sign-in, the publisher's own.
//
// The game calls them by class and method and has a default for when nobody answers. What they have to say later comes
// as a message: the name of a scene object, one of its methods, one text.
//
//   int height = Bridge::Get().Ask("com.maker.Banner", "getHeight", {}, 0);
//
// On the machines that we build for, only what this program brings itself can answer:
//
//   OutsideClass banner("com.maker.Banner", {{"getHeight", [](BridgeArguments) { return 50; }}});
#pragma once

#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/service.h"

namespace engine {

struct BridgeObject;

// What is passed and answered. An object is one of the game's that the other side may ask.
using BridgeValue =
    std::variant<std::monostate, std::string, int, bool, float, int64_t, double, std::shared_ptr<const BridgeObject>>;
using BridgeArguments = std::span<const BridgeValue>;

// The argument at this place, or the fallback when there is none of that type.
template <class T>
T ArgumentAt(BridgeArguments arguments, size_t place, T fallback = {}) {
  const T* found = place < arguments.size() ? std::get_if<T>(&arguments[place]) : nullptr;
  return found ? *found : fallback;
}

// Methods by name.
struct BridgeObject {
  using Methods = std::map<std::string, std::function<BridgeValue(BridgeArguments)>, std::less<>>;
  Methods methods;

  BridgeValue Call(std::string_view method, std::initializer_list<BridgeValue> arguments = {}) const {
    return CallWith(method, {arguments.begin(), arguments.size()});
  }
  BridgeValue CallWith(std::string_view method, BridgeArguments arguments) const;
};

class Bridge : public Service<Bridge> {
 public:
  // Nothing happens, and the answer is none, when there is no such class or method.
  BridgeValue Call(std::string_view type, std::string_view method, std::initializer_list<BridgeValue> arguments = {}) {
    return CallWith(type, method, {arguments.begin(), arguments.size()});
  }
  BridgeValue CallWith(std::string_view type, std::string_view method, BridgeArguments arguments);
  bool Has(std::string_view type, std::string_view method) const;
  // The fallback answers for an absent class, and when the answer is of another type.
  template <class T>
  T Ask(std::string_view type, std::string_view method, std::initializer_list<BridgeValue> arguments, T fallback) {
    BridgeValue answer = Call(type, method, arguments);
    T* found = std::get_if<T>(&answer);
    return found ? std::move(*found) : std::move(fallback);
  }

  // For the other side, from any thread: calls the method on the first object of that name, on every component that
  // offers it, at the beginning of the next frame.
  static void Send(std::string object, std::string method, std::string text);

 private:
  friend class OutsideClass;
  std::shared_ptr<const BridgeObject> Find(std::string_view type) const;
  std::vector<class OutsideClass*> classes_;
};

// A class on the other side, from its making to its end. Of several with one name the newest answers.
class OutsideClass {
 public:
  OutsideClass(std::string name, BridgeObject::Methods methods);
  OutsideClass(const OutsideClass&) = delete;
  OutsideClass& operator=(const OutsideClass&) = delete;
  ~OutsideClass();

 private:
  friend class Bridge;
  std::string name_;
  std::shared_ptr<const BridgeObject> methods_;
};

}  // namespace engine
