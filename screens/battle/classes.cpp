/*
 * Adds the component types of the battle screens to the table of classes that is handed in, one
 * call for each type. The list is alphabetical with capitals before small letters, which is why
 * talk comes last. BattleModuleMediator is not in it.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/battle/battle_level_ui.h"
#include "screens/battle/battle_load.h"
#include "screens/battle/choose_skill.h"
#include "screens/battle/clear_view.h"
#include "screens/battle/free_revive_clock.h"
#include "screens/battle/game_over.h"
#include "screens/battle/next_steps.h"
#include "screens/battle/pause_window.h"
#include "screens/battle/reborn_window.h"
#include "screens/battle/run_road.h"

// A type has to be complete here, so a new entry needs the header that defines it, too.
void AddBattleScreens(engine::Classes& classes) {
  classes.Add<BattleBossHPCtrl>();
  classes.Add<BattleExpCtrl>();
  classes.Add<BattleLevelAchieveCtrl>();
  classes.Add<BattleLevelUICtrl>();
  classes.Add<BattleLevelWaveCtrl>();
  classes.Add<BattleLoadUICtrl>();
  classes.Add<BattleRebornUICtrl>();
  classes.Add<BattleTalkCtrl>();
  classes.Add<BossInfo>();
  classes.Add<ChooseSkillColumnCtrl>();
  classes.Add<ChooseSkillUICtrl>();
  classes.Add<ClearView>();
  classes.Add<CurrrentTimeTest>();
  classes.Add<FirstGameCtrl>();
  classes.Add<GameOverLevelCtrl>();
  classes.Add<NextStep>();
  classes.Add<NextSteps>();
  classes.Add<PauseUICtrl>();
  classes.Add<RunRoad>();
  classes.Add<talk>();
}
