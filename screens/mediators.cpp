/*
 * Maps the names of mediators to functions that make them. The table is built on the first call,
 * and later calls return a reference to the same one.
 */
#include "screens/mediators.h"

#include "screens/battle/battle_window.h"
#include "screens/battle/game_over.h"
#include "screens/settings/store_page.h"

namespace {

// Gives every mediator type the same signature, so that all fit one table; the caller owns what it
// gets.
template <class T>
engine::Own<WindowMediator> New(const UIResourceDefine::WindowData& row) {
  return engine::MakeOwn<T>(row);
}

}  // namespace

const WindowMediators& ScreenMediators() {
  static const WindowMediators all{{"BattleModuleMediator", New<BattleModuleMediator>},
                                   {"GameOverModuleMediator", New<GameOverModuleMediator>},
                                   {"RateModuleMediator", New<RateModuleMediator>}};
  return all;
}
