#include "ui/event_system_ctrl.h"

void EventSystemCtrl::Created() {
  instance_ = this;
  SetDragEnable(true);
}
void EventSystemCtrl::SetDragEnable(bool value) { engine::EventSystem::Get().drags = value; }
