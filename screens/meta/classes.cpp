/*
 * Adds the components of the windows in outside_windows.h to the caller's table.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/meta/outside_windows.h"

void AddMetaScreens(engine::Classes& classes) {
  classes.Add<AdInsideTimeCtrl>();
  classes.Add<AdInsideUICtrl>();
  classes.Add<ChangeAccountUICtrl>();
}
