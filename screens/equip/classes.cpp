/*
 * Registers the components of the equipment windows with the class list, so that templates can
 * name them. Besides whole windows these include building blocks such as EquipOneCtrl, EquipBGCtrl
 * and EquipMentManager, and the lone EquipCombineManager, which keeps the allowance of fusions.
 * The entries stand in alphabetical order.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/equip/fusion_manager.h"
#include "screens/equip/fusion_result.h"
#include "screens/equip/fusion_window.h"
#include "screens/equip/item_book.h"
#include "screens/equip/ways.h"
#include "screens/equip/wear_page.h"

void AddEquipScreens(engine::Classes& classes) {
  classes.Add<BookAcquireButton>();
  classes.Add<CharSortCtrl>();
  classes.Add<CharUIScrollInfinity>();
  classes.Add<EquipBGCtrl>();
  classes.Add<EquipBookInfoUICtrl>();
  classes.Add<EquipCombineAttCtrl>();
  classes.Add<EquipCombineChooseOne>();
  classes.Add<EquipCombineInfinity>();
  classes.Add<EquipCombineManager>();
  classes.Add<EquipCombineOne>();
  classes.Add<EquipCombineParent>();
  classes.Add<EquipCombineUICtrl>();
  classes.Add<EquipCombineUpUICtrl>();
  classes.Add<EquipInfoAttributeOne>();
  classes.Add<EquipInfoNeedCtrl>();
  classes.Add<EquipInfoUICtrl>();
  classes.Add<EquipMentManager>();
  classes.Add<EquipOneCtrl>();
  classes.Add<ItemLines>();
}
