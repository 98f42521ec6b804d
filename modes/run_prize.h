// What a run pays when it ends: gold, experience, finds, the best room, the next chapter, a step of the ladder.
//
// Whoever ends a run calls EndRun. All of it is the player's before any window opens, and whatever becomes of the game
// then: the result only shows it.
#pragma once

#include <memory>
#include <vector>

#include "save/equip_one.h"
#include "save/purse.h"

struct RunPrize {
  int chapter = 0, layer = 0;  // where it was played, and the last room that was left by its door
  int rooms = 0;               // the same, counted from the first chapter on
  int room = 0;                // where the hero was, as the battle has counted
  int gold = 0;
  std::vector<LocalSave::EquipOne> finds;
  LocalSave::Got got;                   // both, the experience, and what new levels have brought
  bool best = false;                    // nobody had come that far
  bool wanted = false, killed = false;  // for a boss of the wanted board; it is gone
  TableTool::Drops climbed;             // for a step of the ladder
  int achieve = 0;                      // the achievement that it was made for
  int activity = 0;                     // or a run outside the chapters
  bool reached = false;                 // the goal of either
};

// Pays the run that BattleModuleData knows. Once: asked again, it answers the same.
std::shared_ptr<const RunPrize> PayRun();
void EndRun();      // pays it, and opens the result
bool PayLeftRun();  // the game ended while a dead hero could still rise: the same at the next start. False: none did
