// Things of which there is one, made when first asked for. They end with the scene, so the next game makes its own.
#pragma once

#include "engine/device.h"
#include "engine/scene.h"

// A plain object. One without state is better a namespace.
template <class T>
class CInstance {
 public:
  static T& Instance() {
    if (!held_) held_ = &engine::Object::Make(engine::ReadableName(typeid(T))).template Add<Held>();
    return held_->value;
  }

 private:
  struct Held : engine::Component {
    T value;
  };
  static inline engine::Ref<Held> held_;
};
