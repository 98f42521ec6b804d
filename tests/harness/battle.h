// The battle that goes on: the state of its run, its rooms and its hero.
#pragma once

#include "actors/entity_hero.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "modes/release_mode_manager.h"

inline BattleModuleData& State() { return BattleModuleData::Get(); }
inline RoomGenerateBase& Rooms() { return *GameLogic::Release()->Mode().RoomGenerate(); }
inline EntityHero& Hero() { return *GameLogic::Hero(); }
