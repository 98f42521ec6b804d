#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/battle/choose_skill.h"
#include "screens/battle/pause_window.h"
#include "screens/battle/reborn_window.h"

void AddBattleScreens(engine::Classes& classes) {
  classes.Add<BattleRebornUICtrl>();
  classes.Add<ChooseSkillColumnCtrl>();
  classes.Add<ChooseSkillUICtrl>();
  classes.Add<PauseUICtrl>();
}
