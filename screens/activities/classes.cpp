#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/activities/activities.h"

void AddActivitiesScreens(engine::Classes& classes) {
  classes.Add<ActiveDiffCtrl>();
  classes.Add<ActiveOneCtrl>();
  classes.Add<ActiveUICtrl>();
  classes.Add<ScrollIntActiveCtrl>();
}
