#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/equip/item_book.h"
#include "screens/equip/ways.h"

void AddEquipScreens(engine::Classes& classes) {
  classes.Add<BookAcquireButton>();
  classes.Add<EquipBookInfoUICtrl>();
  classes.Add<EquipInfoAttributeOne>();
  classes.Add<EquipInfoNeedCtrl>();
  classes.Add<EquipInfoUICtrl>();
  classes.Add<EquipMentManager>();
  classes.Add<EquipOneCtrl>();
  classes.Add<ItemLines>();
}
