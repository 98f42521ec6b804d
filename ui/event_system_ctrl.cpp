/*
 * Sets the event system's drags flag, switching it on at creation.
 */
#include "ui/event_system_ctrl.h"

void EventSystemCtrl::Created() {
  Single::Created();
  SetDragEnable(true);
}
void EventSystemCtrl::SetDragEnable(bool value) { engine::EventSystem::Get().drags = value; }
