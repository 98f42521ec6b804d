/*
 * Makes the component types of the wanted board and of the treasure wheel known to the engine's
 * list of classes.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/wanted/wanted_window.h"
#include "screens/wanted/wheel_window.h"

void AddWantedScreens(engine::Classes& classes) {
  classes.Add<BossFigure>();
  classes.Add<TreasureRewardUICtrl>();
  classes.Add<TreasureUICtrl>();
  classes.Add<WantedPoster>();
  classes.Add<WantedPosters>();
  classes.Add<WantedPrize>();
  classes.Add<WantedUICtrl>();
}
