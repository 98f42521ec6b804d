/*
 * Fills one class list with the components of the windows by calling each folder's own function in
 * turn. Nothing here finds a folder by itself, so a new one needs its call added.
 */
#include "screens/classes.h"

void AddScreenClasses(engine::Classes& classes) {
  AddAchieveScreens(classes);
  AddActivitiesScreens(classes);
  AddBattleScreens(classes);
  AddBoxesScreens(classes);
  AddCardsScreens(classes);
  AddDebugScreens(classes);
  AddEquipScreens(classes);
  AddEventsScreens(classes);
  AddGuideScreens(classes);
  AddHarvestScreens(classes);
  AddHeroScreens(classes);
  AddMailScreens(classes);
  AddMainScreens(classes);
  AddMatchScreens(classes);
  AddSettingsScreens(classes);
  AddShopScreens(classes);
  AddStartScreens(classes);
  AddTasksScreens(classes);
  AddWantedScreens(classes);
}
