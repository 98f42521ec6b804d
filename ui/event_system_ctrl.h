// Whether a finger that moves drags something. A guide that points at a button switches it off.
#pragma once

#include "core/single.h"
#include "engine/ui/event_system.h"

class EventSystemCtrl : public core::Single<EventSystemCtrl> {
 public:
  void SetDragEnable(bool value);

  void Created() override;
};
