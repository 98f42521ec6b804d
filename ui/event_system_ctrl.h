// Whether a finger that moves drags something. A guide that points at a button switches it off.
#pragma once

#include "engine/ui/event_system.h"

class EventSystemCtrl : public engine::Component {
 public:
  static EventSystemCtrl* Instance() { return instance_.get(); }
  void SetDragEnable(bool value);

  void Created() override;

 private:
  static inline engine::Ref<EventSystemCtrl> instance_;
};
