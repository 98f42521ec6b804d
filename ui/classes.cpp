#include "ui/classes.h"

#include "engine/class_of.h"
#include "ui/drag_round.h"
#include "ui/scroll_circle.h"
#include "ui/scroll_rect_base.h"

void AddWidgetClasses(engine::Classes& classes) {
  classes.Add<DragRound>();
  classes.Add<ScrollCircle>();
  classes.Add<ScrollRectBase>();
}
