// The components of the windows, by the names that templates use: each folder has its list, in its classes.cpp.
#pragma once

namespace engine {
class Classes;
}

void AddScreenClasses(engine::Classes& classes);  // all of them

void AddAchieveScreens(engine::Classes& classes);
void AddActivitiesScreens(engine::Classes& classes);
void AddBattleScreens(engine::Classes& classes);
void AddBoxesScreens(engine::Classes& classes);
void AddCardsScreens(engine::Classes& classes);
void AddDebugScreens(engine::Classes& classes);
void AddEquipScreens(engine::Classes& classes);
void AddEventsScreens(engine::Classes& classes);
void AddGuideScreens(engine::Classes& classes);
void AddHarvestScreens(engine::Classes& classes);
void AddHeroScreens(engine::Classes& classes);
void AddMailScreens(engine::Classes& classes);
void AddMainScreens(engine::Classes& classes);
void AddMatchScreens(engine::Classes& classes);
void AddSettingsScreens(engine::Classes& classes);
void AddShopScreens(engine::Classes& classes);
void AddStartScreens(engine::Classes& classes);
void AddTasksScreens(engine::Classes& classes);
void AddWantedScreens(engine::Classes& classes);
