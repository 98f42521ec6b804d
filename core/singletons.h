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

// A component that the scene may bring along, else one on an object of its own. None once the app quits or the one has
// been destroyed: it is not made a second time.
template <class T>
class Singleton : public engine::Component {
 public:
  static T* Instance() {
    if (ended_ || !engine::Device::AppRunning()) return nullptr;
    if (!instance_) instance_ = engine::Scene::Get().FindComponent<T>();
    if (!instance_) {
      engine::Object& object = engine::Object::Make("(singleton) " + engine::ClassOf<T>().name);
      object.KeepAcrossScenes();
      instance_ = &object.Add<T>();
    }
    return instance_.get();
  }
  void Destroyed() override {
    if (engine::Device::AppRunning()) ended_ = &engine::Object::Make(GetObject().name + " has ended");
  }

 private:
  static inline engine::Ref<T> instance_;
  static inline engine::Ref<engine::Object> ended_;  // a mark in the scene, so that it is gone with it
};

namespace Vyx {

// A component on an object of its own, named after the class.
template <class T>
class SingletonMono : public engine::Component {
 public:
  static T& Instance() {
    if (!instance_) {
      engine::Object& object = engine::Object::Make(engine::ClassOf<T>().shortName);
      object.KeepAcrossScenes();
      instance_ = &object.Add<T>();
      instance_->OnInstanceCreate();
    }
    return *instance_;
  }

 protected:
  virtual void OnInstanceCreate() {}

 private:
  static inline engine::Ref<T> instance_;
};

}  // namespace Vyx
