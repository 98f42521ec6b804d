#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/boxes/one_reward.h"

void AddBoxesScreens(engine::Classes& classes) {
  classes.Add<BoxOpenOneCurrencyCtrl>();
  classes.Add<BoxOpenOneEquipCtrl>();
  classes.Add<BoxOpenOneUICtrl>();
}
