#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/start/start_windows.h"

void AddStartScreens(engine::Classes& classes) {
  classes.Add<ForceUpdateUICtrl>();
  classes.Add<LoginUICtrl>();
  classes.Add<LoginVideoCtrl>();
  classes.Add<VideoUICtrl>();
}
