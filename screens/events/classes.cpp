/*
 * Hands the components of the event screens to the engine's class list: the windows themselves,
 * and also the parts that stand inside them, such as the merchant's cells and the skill cards.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/events/cup_game.h"
#include "screens/events/equip_buy_info.h"
#include "screens/events/gifts.h"
#include "screens/events/shops.h"
#include "screens/events/wheel_windows.h"

// One call for each class; a component that is new to these screens needs its own line here.
void AddEventsScreens(engine::Classes& classes) {
  classes.Add<BlackItemOnectrl>();
  classes.Add<EquipBuyInfoUICtrl>();
  classes.Add<EventAdTurnTableUICtrl>();
  classes.Add<EventAdUICtrl>();
  classes.Add<EventAngelUICtrl>();
  classes.Add<EventBlackShopUICtrl>();
  classes.Add<EventChest1UICtrl>();
  classes.Add<EventDemonUICtrl>();
  classes.Add<EventFirstGoldUICtrl>();
  classes.Add<EventFirstShopUICtrl>();
  classes.Add<EventInPurchasingUICtrl>();
  classes.Add<EventRewardTurnUICtrl>();
  classes.Add<EventSkillCard>();
  classes.Add<FirstItemOnectrl>();
  classes.Add<GameThreeUICtrl>();
  classes.Add<GameTurnTableCtrl>();
  classes.Add<GameTurnTableOneCtrl>();
  classes.Add<GameTurnTableUICtrl>();
}
