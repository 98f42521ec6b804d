/*
 * Enters the widgets' component classes in the registry that the caller hands over. Nothing here
 * registers itself: the classes get there when AddWidgetClasses runs, which therefore has to come
 * before a template that names one of them is read. Each Add needs the complete type, hence the
 * long list of headers; one header can serve several entries, as ui/button_ctrl.h does for three
 * buttons and ToggleCtrl.
 */
#include "ui/classes.h"

#include "engine/class_of.h"
#include "ui/button_ctrl.h"
#include "ui/count_down_ctrl.h"
#include "ui/drag_round.h"
#include "ui/event_system_ctrl.h"
#include "ui/fits_screen.h"
#include "ui/front_event_ctrl.h"
#include "ui/gold_text_ctrl.h"
#include "ui/infinity_scroll_group.h"
#include "ui/info_bubble.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/power_update.h"
#include "ui/progress_ctrl.h"
#include "ui/prop_one.h"
#include "ui/red_node.h"
#include "ui/scroll_circle.h"
#include "ui/scroll_rect_base.h"
#include "ui/tabs.h"
#include "ui/tap_to_close.h"
#include "ui/text_effects.h"
#include "ui/tips_ui_manager.h"
#include "ui/ui_line_ctrl.h"

// The entries are in alphabetical order. A derived class such as ButtonGoldCtrl has its own line
// beside its base ButtonCtrl, being a type of its own.
void AddWidgetClasses(engine::Classes& classes) {
  classes.Add<ButtonCtrl>();
  classes.Add<ButtonGoldCtrl>();
  classes.Add<ButtonSwitchCtrl>();
  classes.Add<CountDownCtrl>();
  classes.Add<DragRound>();
  classes.Add<EventSystemCtrl>();
  classes.Add<FitsScreen>();
  classes.Add<FrontEventCtrl>();
  classes.Add<GoldTextCtrl>();
  classes.Add<GradientColor>();
  classes.Add<GrayColor>();
  classes.Add<InfoBubble>();
  classes.Add<Label>();
  classes.Add<MediatorCtrlBase>();
  classes.Add<OutLineVyx>();
  classes.Add<PowerUpdateCtrl>();
  classes.Add<ProgressCtrl>();
  classes.Add<ProgressTextCtrl>();
  classes.Add<PropOneEquip>();
  classes.Add<RedNodeCtrl>();
  classes.Add<RedNodeOneCtrl>();
  classes.Add<ScrollCircle>();
  classes.Add<ScrollRectBase>();
  classes.Add<TabCtrl>();
  classes.Add<TabsCtrl>();
  classes.Add<TapToCloseCtrl>();
  classes.Add<TargetRedCtrl>();
  classes.Add<TextColorCtrl>();
  classes.Add<TextColorVyx>();
  classes.Add<TiledImage>();
  classes.Add<TipsUICtrl>();
  classes.Add<ToggleCtrl>();
  classes.Add<UIBlur>();
  classes.Add<UILineCtrl>();
  classes.Add<UILineCtrlOne>();
  classes.Add<UIWidthScaler>();
  classes.Add<Vyx::UI::InfinityScrollContent>();
  classes.Add<Vyx::UI::InfinityScrollGroup>();
}
