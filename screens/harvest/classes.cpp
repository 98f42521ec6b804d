/*
 * Adds the harvest window and its coin heap to the engine's class registry.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/harvest/coin_heap.h"
#include "screens/harvest/harvest_window.h"

void AddHarvestScreens(engine::Classes& classes) {
  classes.Add<AdHarvestUICtrl>();
  classes.Add<CoinHeap>();
}
