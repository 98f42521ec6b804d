#include "ui/classes.h"

#include "engine/class_of.h"
#include "ui/button_ctrl.h"
#include "ui/drag_round.h"
#include "ui/front_event_ctrl.h"
#include "ui/gold_text_ctrl.h"
#include "ui/infinity_scroll_group.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/power_update.h"
#include "ui/scroll_circle.h"
#include "ui/scroll_rect_base.h"
#include "ui/tips_ui_manager.h"

void AddWidgetClasses(engine::Classes& classes) {
  classes.Add<ButtonCtrl>();
  classes.Add<ButtonGoldCtrl>();
  classes.Add<ButtonSwitchCtrl>();
  classes.Add<DragRound>();
  classes.Add<FrontEventCtrl>();
  classes.Add<GoldTextCtrl>();
  classes.Add<Label>();
  classes.Add<MediatorCtrlBase>();
  classes.Add<PowerUpdateCtrl>();
  classes.Add<ScrollCircle>();
  classes.Add<ScrollRectBase>();
  classes.Add<TipsUICtrl>();
  classes.Add<ToggleCtrl>();
  classes.Add<Vyx::UI::InfinityScrollContent>();
  classes.Add<Vyx::UI::InfinityScrollGroup>();
}
