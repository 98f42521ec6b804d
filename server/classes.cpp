/*
 * Registers PingTest with the engine's classes, so that it can be made by name.
 */
#include "server/classes.h"

#include "engine/class_info.h"
#include "server/pings.h"

void AddServerClasses(engine::Classes& classes) { classes.Add<PingTest>(); }
