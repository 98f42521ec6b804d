// A component that stands in the start scene once, and is found by its class:
//
//   class AddLog : public core::Single<AddLog> { … };
//   if (AddLog* log = AddLog::Instance()) …           none in a scene without it
//
// Whoever needs a Created of its own calls this one in it. A window says that it is one, too:
// core::Single<MainModuleCtrl, MediatorCtrlBase>.
#pragma once

#include "engine/object.h"

namespace core {

template <class T, class Kind = engine::Component>
class Single : public Kind {
 public:
  static T* Instance() { return instance_.get(); }
  void Created() override {
    Kind::Created();
    instance_ = static_cast<T*>(this);
  }

 private:
  static inline engine::Ref<T> instance_;
};

}  // namespace core
