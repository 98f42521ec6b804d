#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/settings/language_window.h"
#include "screens/settings/menu_pages.h"
#include "screens/settings/setting_rows.h"

void AddSettingsScreens(engine::Classes& classes) {
  classes.Add<LanguageInfinity>();
  classes.Add<LanguageOneCtrl>();
  classes.Add<LanguageUICtrl>();
  classes.Add<MainUIPage3Ctrl>();
  classes.Add<MainUIPage4Ctrl>();
  classes.Add<SettingExitUICtrl>();
  classes.Add<SettingLanguageCtrl>();
  classes.Add<SettingMusicCtrl>();
  classes.Add<SettingProducterCtrl>();
  classes.Add<SettingQualityCtrl>();
  classes.Add<SettingReportCtrl>();
  classes.Add<SettingSoundCtrl>();
}
