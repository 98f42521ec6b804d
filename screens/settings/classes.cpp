/*
 * Puts the settings screens' component classes into the table the caller hands in: the windows,
 * the rows inside them, and parts such as SlabSwitch that a row holds. SettingRow has no entry,
 * since it is only the base of the rows.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/settings/credits.h"
#include "screens/settings/gift_code.h"
#include "screens/settings/language_window.h"
#include "screens/settings/menu_pages.h"
#include "screens/settings/setting_rows.h"
#include "screens/settings/settings_window.h"

void AddSettingsScreens(engine::Classes& classes) {
  classes.Add<LanguageInfinity>();
  classes.Add<LanguageOneCtrl>();
  classes.Add<LanguageUICtrl>();
  classes.Add<MainUIPage3Ctrl>();
  classes.Add<ProducterOneCtrl>();
  classes.Add<ProducterUICtrl>();
  classes.Add<ReportUICtrl>();
  classes.Add<SettingExitUICtrl>();
  classes.Add<SettingLanguageCtrl>();
  classes.Add<SettingMusicCtrl>();
  classes.Add<SettingProducterCtrl>();
  classes.Add<SettingQualityCtrl>();
  classes.Add<SettingReportCtrl>();
  classes.Add<SettingSoundCtrl>();
  classes.Add<SettingUICtrl>();
  classes.Add<SlabSwitch>();
}
