#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/battle/choose_skill.h"

void AddBattleScreens(engine::Classes& classes) {
  classes.Add<ChooseSkillColumnCtrl>();
  classes.Add<ChooseSkillUICtrl>();
}
