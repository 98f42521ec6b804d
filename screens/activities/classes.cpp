#include "screens/classes.h"

#include "engine/class_of.h"
#include "engine/resources.h"
#include "save/activity.h"
#include "screens/activities/activities.h"
#include "screens/activities/explore.h"

void AddActivitiesScreens(engine::Classes& classes) {
  classes.Add<ActiveDiffCtrl>();
  classes.Add<ActiveOneCtrl>();
  classes.Add<ActiveUICtrl>();
  classes.Add<ExploreItem>();
  classes.Add<ExploreUICtrl>();
  classes.Add<ScrollIntActiveCtrl>();
  engine::Resources::Get().AddRecordKind<ActivityRewardConfig>("campaigns");
}
