// Where a run was entered from: a part of the run's state, and of what is told about it.
#pragma once

enum class BattleSource { eWorld, eActivity, eChallenge, eMatch };
