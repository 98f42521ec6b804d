// Words that lie over the floor make room for a fight.
#pragma once

#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"

inline bool InFight() { return GameLogic::Release() && GameLogic::Release()->Entity().GetActiveEntityCount() > 0; }
