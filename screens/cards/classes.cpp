/*
 * Registers the components of the card windows with the engine's class list; AddScreenClasses
 * calls it along with the other folders' lists.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/cards/card_level_up.h"
#include "screens/cards/card_window.h"

void AddCardsScreens(engine::Classes& classes) {
  classes.Add<CardLevelUpAtt2Ctrl>();
  classes.Add<CardLevelUpAttCtrl>();
  classes.Add<CardLevelUpUICtrl>();
  classes.Add<CardOneCtrl>();
  classes.Add<CardUICtrl>();
}
