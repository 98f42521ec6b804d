// Chooses a run outside the chapters by the number of its activity; for an achievement the chapter that it belongs to,
// too.
#pragma once

#include "battle/battle_module_data.h"
#include "tables/registry.h"
#include "tables/tasks.h"

inline void ChooseActivity(int id) {
  BattleModuleData& run = BattleModuleData::Get();
  int chapter = Tables().Achieve_Achieve().GetStage(id);
  run.SetLevel_CurrentStage(chapter);  // none but for achievements
  chapter ? run.Challenge_MainUpdateMode(id) : run.Challenge_UpdateMode(id);
}
