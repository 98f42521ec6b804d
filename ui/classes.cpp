#include "ui/classes.h"

#include "engine/class_of.h"
#include "ui/scroll_rect_base.h"

void AddWidgetClasses(engine::Classes& classes) { classes.Add<ScrollRectBase>(); }
