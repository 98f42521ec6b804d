#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/settings/language_window.h"

void AddSettingsScreens(engine::Classes& classes) {
  classes.Add<LanguageInfinity>();
  classes.Add<LanguageOneCtrl>();
  classes.Add<LanguageUICtrl>();
}
