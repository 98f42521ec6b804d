/*
 * Registers the test components and the window that tunes the joystick, so that templates can name
 * them; AddScreenClasses calls it.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/debug/benches.h"
#include "screens/debug/setting_debug_mediator.h"

void AddDebugScreens(engine::Classes& classes) {
  classes.Add<AnimationTest>();
  classes.Add<Navtest>();
  classes.Add<Samples>();
  classes.Add<SettingDebugMediator>();
  classes.Add<SkillTest_Ctrl>();
  classes.Add<Test_GridInfinity>();
  classes.Add<txtTest>();
}
