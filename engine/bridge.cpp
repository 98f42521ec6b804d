/*
 * Routes calls by class and method name to whichever OutsideClass objects exist at that moment,
 * and carries messages the other way through the main queue. An OutsideClass enters itself in the
 * bridge's list when made and leaves it when destroyed. A lookup hands out shared ownership of the
 * method table, so a running call can outlast its class.
 */
#include "engine/bridge.h"

#include "engine/scene.h"
#include "engine/threads.h"

namespace engine {

BridgeValue BridgeObject::CallWith(std::string_view method, BridgeArguments arguments) const {
  auto found = methods.find(method);
  return found == methods.end() ? BridgeValue() : found->second(arguments);
}

std::shared_ptr<const BridgeObject> Bridge::Find(std::string_view type) const {
  for (size_t i = classes_.size(); i-- > 0;) {
    if (classes_[i]->name_ == type) return classes_[i]->methods_;
  }
  return nullptr;
}

BridgeValue Bridge::CallWith(std::string_view type, std::string_view method, BridgeArguments arguments) {
  auto methods = Find(type);  // kept: the call may end the class
  return methods ? methods->CallWith(method, arguments) : BridgeValue();
}

bool Bridge::Has(std::string_view type, std::string_view method) const {
  auto methods = Find(type);
  return methods && methods->methods.contains(method);
}

void Bridge::Send(std::string object, std::string method, std::string text) {
  // The strings move into the closure, so nothing of the sender's needs to live until the main
  // queue runs it.
  MainQueue::Get().Post([object = std::move(object), method = std::move(method), text = std::move(text)] {
    Scene::Get().Message(object, method, text);
  });
}

OutsideClass::OutsideClass(std::string name, BridgeObject::Methods methods)
    : name_(std::move(name)), methods_(std::make_shared<const BridgeObject>(BridgeObject{std::move(methods)})) {
  Bridge::Get().classes_.push_back(this);
}

OutsideClass::~OutsideClass() {
  // An OutsideClass may outlive the Bridge, and then there is no list left to leave.
  if (Bridge::Exists()) std::erase(Bridge::Get().classes_, this);
}

}  // namespace engine
