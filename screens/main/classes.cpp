#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/main/level_bar.h"
#include "screens/main/level_up_window.h"
#include "screens/main/pop_windows.h"
#include "screens/main/reward_windows.h"

void AddMainScreens(engine::Classes& classes) {
  classes.Add<BoxOpenGetCtrl>();
  classes.Add<LevelUpUICtrl>();
  classes.Add<MainUIBattleLevelCtrl>();
  classes.Add<MainUIGoldAddCtrl>();
  classes.Add<NetDoingUICtrl>();
  classes.Add<PopWindowOneUICtrl>();
  classes.Add<PopWindowUICtrl>();
  classes.Add<RewardShowUICtrl>();
  classes.Add<RewardSimpleUICtrl>();
  classes.Add<ServerAssertUICtrl>();
  classes.Add<UnlockModuleOne>();
}
