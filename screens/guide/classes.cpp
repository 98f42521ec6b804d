#include "screens/classes.h"

#include "engine/class_of.h"

void AddGuideScreens(engine::Classes&) {}
