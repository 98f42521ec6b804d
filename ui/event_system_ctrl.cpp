#include "ui/event_system_ctrl.h"

#include <climits>

#include "core/layout_size.h"

void EventSystemCtrl::Created() {
  instance_ = this;
  defaultDragThreshold_ = int(float(engine::EventSystem::Get().dragThreshold) * GameLogic::WidthScale);
  SetDragEnable(true);
}
void EventSystemCtrl::SetDragEnable(bool value) {
  engine::EventSystem::Get().dragThreshold = value ? defaultDragThreshold_ : INT_MAX;
}
