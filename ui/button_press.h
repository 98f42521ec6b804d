// What every button does under a finger: it sinks, springs back and clicks. Grey ones stay as they are.
#pragma once

#include "engine/object.h"
#include "engine/ui/pointer_events.h"

class ButtonPress : public engine::Component, public engine::PointerDownHandler, public engine::PointerUpHandler {
 public:
  void OnPointerDown(const engine::PointerEvent&) override;
  void OnPointerUp(const engine::PointerEvent&) override;
};
