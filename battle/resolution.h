// How finely the picture is drawn: so many pixels wide, never more than the screen has.
#pragma once

namespace GameLogic {

// The player's choice, 1 to 3; kept in the settings.
int QualityID();
void SetQualityID(int id);

bool SetResolution(int width);  // false: the screen is narrower and shows all it has
void UpdateResolution();        // as the player has chosen, for a battle
void ResetMaxResolution();      // as fine as it gets, for the menus

}  // namespace GameLogic
