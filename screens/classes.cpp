#include "screens/classes.h"

void AddScreenClasses(engine::Classes& classes) {
  AddBattleScreens(classes);
  AddDebugScreens(classes);
  AddEquipScreens(classes);
  AddEventsScreens(classes);
  AddHeroScreens(classes);
  AddMainScreens(classes);
  AddMatchScreens(classes);
  AddMetaScreens(classes);
  AddSettingsScreens(classes);
  AddShopScreens(classes);
  AddStartScreens(classes);
}
