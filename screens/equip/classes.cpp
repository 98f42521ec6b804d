#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/equip/equip_row.h"

void AddEquipScreens(engine::Classes& classes) {
  classes.Add<EquipMentManager>();
  classes.Add<EquipOneCtrl>();
}
