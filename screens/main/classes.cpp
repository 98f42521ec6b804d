/*
 * Registers the component classes of the main screens with the engine, in one function that takes
 * the registry and adds them one by one. Each Add names the class as a template argument, which is
 * why the headers above are included.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/main/battle_page.h"
#include "screens/main/currency_bar.h"
#include "screens/main/layer_box_window.h"
#include "screens/main/level_bar.h"
#include "screens/main/level_up_window.h"
#include "screens/main/main_window.h"
#include "screens/main/menu_widgets.h"
#include "screens/main/pop_windows.h"
#include "screens/main/reward_windows.h"
#include "screens/main/small_windows.h"
#include "screens/main/stage_windows.h"

// A new component class in these headers needs a line here as well; including its header does not
// register it.
void AddMainScreens(engine::Classes& classes) {
  classes.Add<BoxOpenGetCtrl>();
  classes.Add<CheckBattleInUICtrl>();
  classes.Add<CurrencyExpCtrl>();
  classes.Add<CurrencyKeyCtrl>();
  classes.Add<CurrencyLevelCtrl>();
  classes.Add<CurrencyUICtrl>();
  classes.Add<LayerBoxOneCtrl>();
  classes.Add<LayerBoxUICtrl>();
  classes.Add<LayerRewardOneCtrl>();
  classes.Add<LevelUpUICtrl>();
  classes.Add<MainBottomUICtrl>();
  classes.Add<MainChapterCtrl>();
  classes.Add<MainDownCtrl>();
  classes.Add<MainModuleCtrl>();
  classes.Add<MainUIBattleLayerCtrl>();
  classes.Add<MainUIBattleLevelCtrl>();
  classes.Add<MainUIGoldAddCtrl>();
  // Parts of a screen are listed like the screens themselves: MainUIPageBattleCtrl holds this one
  // as mStageItem, and MainUIBattleLayerCtrl as mLayerCtrl.
  classes.Add<MainUILevelItem>();
  classes.Add<MainUIPageBattleCtrl>();
  classes.Add<NetDoingUICtrl>();
  classes.Add<PopWindowOneUICtrl>();
  classes.Add<PopWindowUICtrl>();
  classes.Add<RewardShowUICtrl>();
  classes.Add<RewardSimpleUICtrl>();
  classes.Add<ServerAssertUICtrl>();
  classes.Add<ScrollIntLayerBoxCtrl>();
  classes.Add<ScrollIntStageListCtrl>();
  classes.Add<StageListOneCtrl>();
  classes.Add<StageListSkillsCtrl>();
  classes.Add<StageListUICtrl>();
  classes.Add<StrengthContent>();
  classes.Add<StrengthenUICtrl>();
  classes.Add<UnlockModuleOne>();
  classes.Add<UnlockStageSkillOneCtrl>();
  classes.Add<UnlockStageUICtrl>();
}
