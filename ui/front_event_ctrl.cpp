/*
 * Puts a CanvasGroup and a StateMachine on its object when they are needed, and plays the opening
 * or closing state.
 */
#include "ui/front_event_ctrl.h"

#include "engine/state_machine.h"
#include "engine/ui/canvas.h"
#include "media/resource_manager.h"

using namespace engine;

void FrontEventCtrl::Play(bool show) {
  GetObject().GetOrAdd<CanvasGroup>().touches = show;  // what is about to go takes no more of them
  auto* ani = GetObject().Get<StateMachine>();
  // Only a machine made here gets the controller and unscaled time; one that is already there
  // keeps its own.
  if (!ani) {
    ani = &GetObject().Add<StateMachine>();
    ani->SetController(ResourceManager::Load<Controller>("UIPanel/ACommon/FrontEventCtrl"));
    ani->unscaled = true;
  }
  ani->Play(show ? "FrontEvent_Show" : "FrontEvent_Hide");
}
