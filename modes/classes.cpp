#include "modes/classes.h"

#include "engine/class_info.h"
#include "modes/goods/goods2001.h"
#include "modes/map_goods.h"
#include "modes/room_control.h"

void AddModeClasses(engine::Classes& classes) {
  classes.Add<Goods2001>();
  classes.Add<MapGood1001>();
  classes.Add<MapGood1004>();
  classes.Add<MapGood1007>();
  classes.Add<MapGood1008>();
  classes.Add<MapGood1009>();
  classes.Add<RoomControl>();
  classes.Add<RoomGateCtrl>();
}
