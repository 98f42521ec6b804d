// The ways from the menus into a run. Whoever calls them has seen to it that the player may.
#pragma once

namespace GameLogic {

void PlayBattle_Main();  // a chapter: costs keys
void PlayBattle_Chosen();  // the mode that has been set
void PlayYarrik_Main();  // a challenge of the wanted board: costs nothing

}  // namespace GameLogic
