/*
 * Adds the component types of the two achievement windows, with their rows, pages and cups, to the
 * given class registry, one call for each type.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/achieve/achieve_window.h"
#include "screens/achieve/battle_achieve_window.h"

void AddAchieveScreens(engine::Classes& classes) {
  classes.Add<AchieveCupCtrl>();
  classes.Add<AchieveInfinity>();
  classes.Add<AchieveItemCtrl>();
  classes.Add<AchieveKindCtrl>();
  classes.Add<AchieveOneCtrl>();
  classes.Add<AchieveUICtrl>();
  classes.Add<BattleAchieveOneCtrl>();
  classes.Add<BattleAchieveUICtrl>();
  classes.Add<ScrollIntAchieveCtrl>();
}
