#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/equip/item_window.h"

void AddEquipScreens(engine::Classes& classes) {
  classes.Add<EquipInfoAttributeOne>();
  classes.Add<EquipInfoNeedCtrl>();
  classes.Add<EquipInfoUICtrl>();
  classes.Add<EquipMentManager>();
  classes.Add<EquipOneCtrl>();
  classes.Add<ItemLines>();
}
