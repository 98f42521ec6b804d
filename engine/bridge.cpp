#include "engine/bridge.h"

#include "engine/scene.h"
#include "engine/threads.h"

namespace engine {

BridgeValue BridgeObject::Call(std::string_view method, std::initializer_list<BridgeValue> arguments) const {
  auto found = methods.find(method);
  return found == methods.end() ? BridgeValue() : found->second({arguments.begin(), arguments.size()});
}

BridgeValue Bridge::Call(std::string_view type, std::string_view method, std::initializer_list<BridgeValue> arguments) {
  for (size_t i = classes_.size(); i-- > 0;) {
    if (classes_[i]->name_ != type) continue;
    auto methods = classes_[i]->methods_;  // the call may end the class
    return methods->Call(method, arguments);
  }
  return {};
}

void Bridge::Send(std::string object, std::string method, std::string text) {
  MainQueue::Get().Post([object = std::move(object), method = std::move(method), text = std::move(text)] {
    Scene::Get().Message(object, method, text);
  });
}

OutsideClass::OutsideClass(std::string name, BridgeObject::Methods methods)
    : name_(std::move(name)), methods_(std::make_shared<const BridgeObject>(BridgeObject{std::move(methods)})) {
  Bridge::Get().classes_.push_back(this);
}

OutsideClass::~OutsideClass() {
  if (Bridge::Exists()) std::erase(Bridge::Get().classes_, this);
}

}  // namespace engine
