#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/main/pop_windows.h"

void AddMainScreens(engine::Classes& classes) {
  classes.Add<NetDoingUICtrl>();
  classes.Add<PopWindowOneUICtrl>();
  classes.Add<PopWindowUICtrl>();
  classes.Add<ServerAssertUICtrl>();
}
