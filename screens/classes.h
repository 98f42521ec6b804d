// The components of the windows, by the names that templates use: each folder has its list, in its classes.cpp.
#pragma once

namespace engine {
class Classes;
}

void AddScreenClasses(engine::Classes& classes);  // all of them

void AddBattleScreens(engine::Classes& classes);
void AddDebugScreens(engine::Classes& classes);
void AddEquipScreens(engine::Classes& classes);
void AddEventsScreens(engine::Classes& classes);
void AddHeroScreens(engine::Classes& classes);
void AddMainScreens(engine::Classes& classes);
void AddMatchScreens(engine::Classes& classes);
void AddMetaScreens(engine::Classes& classes);
void AddSettingsScreens(engine::Classes& classes);
void AddShopScreens(engine::Classes& classes);
void AddStartScreens(engine::Classes& classes);
