// The ways from the menus into a run. Whoever calls them has seen to it that the player may.
#pragma once

#include <functional>

class BattleModuleData;

namespace GameLogic {

// Behind a curtain that still lifts another one would not fall: nothing would begin, and nothing could be pressed
// again. There none of these does anything.
bool CanPlayBattle();
// Of a chapter. Until the player has reached the second level this is the tutorial, however often that was lost or cut
// off: it begins anew, and costs none.
int KeysForRun();
void PlayBattle_Main();                                                            // a chapter: costs keys
void PlayBattle_Chosen(const std::function<void(BattleModuleData& run)>& choose);  // what this chooses
void PlayBattle_Achieve(int achieveid);  // for an achievement: costs the keys of a chapter, and can't be taken up again
bool PlayYarrik_Main();                  // the hunt that the wanted board has begun: takes a try. False: none is left

}  // namespace GameLogic
