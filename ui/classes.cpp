#include "ui/classes.h"

#include "engine/class_of.h"
#include "ui/button_press.h"
#include "ui/drag_round.h"
#include "ui/infinity_scroll_group.h"
#include "ui/power_update.h"
#include "ui/scroll_circle.h"
#include "ui/scroll_rect_base.h"

void AddWidgetClasses(engine::Classes& classes) {
  classes.Add<ButtonPress>();
  classes.Add<DragRound>();
  classes.Add<Vyx::UI::InfinityScrollContent>();
  classes.Add<Vyx::UI::InfinityScrollGroup>();
  classes.Add<PowerUpdateCtrl>();
  classes.Add<ScrollCircle>();
  classes.Add<ScrollRectBase>();
}
