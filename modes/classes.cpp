/*
 * Makes the components of rooms, goods, food and their labels known to the engine's class list in
 * a single call.
 */
#include "modes/classes.h"

#include "engine/class_info.h"
#include "modes/equip_name.h"
#include "modes/food_base.h"
#include "modes/goods/event_goods.h"
#include "modes/goods/goods2001.h"
#include "modes/goods/room_goods.h"
#include "modes/map_goods.h"
#include "modes/match/match_bar.h"
#include "modes/room_control.h"
#include "modes/room_stage.h"
#include "modes/swaying.h"

// Each type is given as a template argument, so its full definition has to be included above; a
// forward declaration is not enough. A new component of this kind needs both its header and its
// line here. The lines are sorted by name, which makes a forgotten one easy to spot.
void AddModeClasses(engine::Classes& classes) {
  classes.Add<BattleMatchDefenceTime_ConditionCtrl>();
  classes.Add<BattleMatchDefenceTime_InfoCtrl>();
  classes.Add<EquipNameCtrl>();
  classes.Add<EventNormalWindowCtrl>();
  classes.Add<EventWindowCtrl>();
  classes.Add<Food2001>();
  classes.Add<Food2004>();
  classes.Add<FoodBase>();
  classes.Add<FoodEquipBase>();
  classes.Add<Goods1002>();
  classes.Add<Goods1003>();
  classes.Add<Goods1004>();
  classes.Add<Goods1005>();
  classes.Add<Goods1101>();
  classes.Add<Goods1151>();
  classes.Add<Goods2001>();
  classes.Add<GoodsEventEmojiCtrl>();
  classes.Add<MapGood1001>();
  classes.Add<MapGood1004>();
  classes.Add<MapGood1007>();
  classes.Add<MapGood1008>();
  classes.Add<MapGood1009>();
  classes.Add<MapGood1010>();
  classes.Add<MapGood1011>();
  classes.Add<RoomControl>();
  classes.Add<RoomGateCtrl>();
  classes.Add<RoomStage>();
  classes.Add<Swaying>();
}
