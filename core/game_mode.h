// Kinds of runs, by the numbers that tables and the save use.
#pragma once

namespace GameMode {
enum : int {
  eNone = 1000,
  eLevel = 1001,  // a chapter
  eGold1 = 1010,
  eChest1 = 1020,
  eChallenge101 = 2101,
  eChallenge102,
  eChallenge103,
  eChallenge104,
  eBombRun = 3001,
  eBombDodge,
  eFlyDodge,
  eMatchDefenceTime = 3101,
};
}
