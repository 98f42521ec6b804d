#include "screens/classes.h"

#include "engine/class_of.h"

void AddCardsScreens(engine::Classes&) {}
