#include "screens/battle/battle_stage.h"

#include "screens/battle/choose_skill.h"
#include "ui/window_ui.h"

void BattleStage::ChooseSkill(int kind) { ChooseSkillProxy::Open(ChooseSkillProxy::ChooseSkillType(kind)); }
void BattleStage::ShowReborn() { WindowUI::ShowWindow(WindowID_BattleReborn); }
