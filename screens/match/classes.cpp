/*
 * Puts the match screens' component classes into the table the caller hands in, in alphabetical
 * order; those of the challenge ladder are declared together in challenge_window.h.
 */
#include "screens/classes.h"
#include "engine/class_of.h"
#include "screens/match/challenge_display.h"
#include "screens/match/challenge_window.h"
#include "screens/match/match_result.h"

void AddMatchScreens(engine::Classes& classes) {
  classes.Add<BattleChallengeUICtrl101>();
  classes.Add<BattleMatchDefenceTimeCtrl>();
  classes.Add<BattleMatchDefenceTime_DeadCtrl>();
  classes.Add<ChallengeHideCtrl>();
  classes.Add<ChallengeInfoCtrl>();
  classes.Add<ChallengeUICtrl>();
  classes.Add<GameOverMatchDefenceTimeCtrl>();
  classes.Add<MatchDefenceTimeUICtrl>();
}
