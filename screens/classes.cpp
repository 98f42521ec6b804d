#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/debug/benches.h"
#include "screens/debug/setting_debug_mediator.h"
#include "screens/settings/language_window.h"
#include "screens/start/start_windows.h"

void AddScreenClasses(engine::Classes& classes) {
  classes.Add<AnimationTest>();
  classes.Add<ForceUpdateUICtrl>();
  classes.Add<LanguageInfinity>();
  classes.Add<LanguageOneCtrl>();
  classes.Add<LanguageUICtrl>();
  classes.Add<LoginUICtrl>();
  classes.Add<LoginVideoCtrl>();
  classes.Add<Navtest>();
  classes.Add<Samples>();
  classes.Add<SettingDebugMediator>();
  classes.Add<SkillTest_Ctrl>();
  classes.Add<Test_GridInfinity>();
  classes.Add<VideoUICtrl>();
  classes.Add<txtTest>();
}
