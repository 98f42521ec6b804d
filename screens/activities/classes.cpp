/*
 * Adds the component classes of the activity, campaign and explore screens to the engine's class
 * register, in one plain function that keeps no state.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "engine/resources.h"
#include "save/activity.h"
#include "screens/activities/activities.h"
#include "screens/activities/campaigns.h"
#include "screens/activities/explore.h"

void AddActivitiesScreens(engine::Classes& classes) {
  classes.Add<ActiveDiffCtrl>();
  classes.Add<ActiveOneCtrl>();
  classes.Add<ActiveUICtrl>();
  classes.Add<ActivityChapterBar>();
  classes.Add<ActivityChapterInfinity>();
  classes.Add<ActivityDrawItem>();
  classes.Add<ActivityExchangeBar>();
  classes.Add<ActivityExchangeInfinity>();
  classes.Add<ActivityMainUICtrl>();
  classes.Add<ActivityPanel>();
  classes.Add<ActivityUICtrl>();
  classes.Add<ExploreItem>();
  classes.Add<ExploreUICtrl>();
  classes.Add<ScrollIntActiveCtrl>();
  // Unlike the classes above, this goes to the shared Resources object: it ties the record type to
  // the name "campaigns".
  engine::Resources::Get().AddRecordKind<ActivityRewardConfig>("campaigns");
}
