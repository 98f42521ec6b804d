/*
 * Each wait puts a component on an object that is found by its name. The answer arrives in
 * OnResult, which lets go of the receiver and then passes the text on.
 */
#include "sdk/receiver.h"

#include "engine/clock.h"
#include "engine/numbers.h"
#include "engine/scene.h"

using namespace engine;

Object& sdk::MakeReceiver(std::string_view tag) {
  // The tick is only where the search starts: when "a_100" is taken, "a_101" is tried.
  for (int64_t tick = Clock::Get().LocalTicks();; ++tick) {
    std::string name = std::string(tag) + ToText(tick);
    if (!Scene::Get().Find(name)) return Object::Make(std::move(name));
  }
}

namespace {

OnStringResult& WaitOn(Object& object, sdk::Answer callback) {
  auto& receiver = object.Add<OnStringResult>();
  receiver.callback = std::move(callback);
  return receiver;
}

}  // namespace

OnStringResult& OnStringResult::Wait(std::string_view tag, sdk::Answer callback) {
  return WaitOn(sdk::MakeReceiver(tag), std::move(callback));
}

OnStringResult& OnStringResult::WaitOnShared(sdk::Answer callback) {
  Object* shared = Scene::Get().Find(kShared);
  return WaitOn(shared ? *shared : Object::Make(kShared), std::move(callback));
}

void OnStringResult::OnResult(const std::string& text) {
  // Forget empties the field, so the answer is copied out before it.
  auto answer = callback;
  if (autoDestroy) Forget();  // first: whatever the answer leads to, it is not given twice
  if (answer) answer(text);
}

void OnStringResult::Forget() {
  callback = nullptr;
  // The shared object has to stay for others, so only this component goes. A tag must therefore
  // not contain that name, or its object would stay too.
  if (Name().find(kShared) == Name().npos) {
    Destroy(&GetObject());
  } else {
    Destroy(this);
  }
}
