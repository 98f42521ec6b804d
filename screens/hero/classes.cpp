#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/hero/hero_figure.h"

void AddHeroScreens(engine::Classes& classes) { classes.Add<CharUIHeroCtrl>(); }
