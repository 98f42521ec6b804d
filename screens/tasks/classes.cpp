/*
 * Adds the daily task window, its rows and boxes, and the box window to the engine's classes.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/tasks/box_window.h"
#include "screens/tasks/task_window.h"

void AddTasksScreens(engine::Classes& classes) {
  classes.Add<DailyBoxUICtrl>();
  classes.Add<DailyTaskUICtr>();
  classes.Add<TaskBoxCtrl>();
  classes.Add<TaskOne>();
}
