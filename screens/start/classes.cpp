/*
 * Adds the windows and film components of the start screens to the class table that the caller
 * passes in.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/start/outside_windows.h"
#include "screens/start/start_windows.h"

void AddStartScreens(engine::Classes& classes) {
  classes.Add<AdInsideTimeCtrl>();
  classes.Add<AdInsideUICtrl>();
  classes.Add<ChangeAccountUICtrl>();
  classes.Add<ForceUpdateUICtrl>();
  classes.Add<LoginUICtrl>();
  classes.Add<LoginVideoCtrl>();
  classes.Add<VideoUICtrl>();
}
