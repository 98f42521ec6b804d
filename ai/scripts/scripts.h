// All behaviours, by character id: a row each.
#pragma once

#include "ai/script.h"

namespace ai {

std::vector<Script> MonsterScripts();
std::vector<Script> BossScripts();
std::vector<Script> HelperScripts();  // parts of bodies, traps and pets

}  // namespace ai
