/*
 * Runs a menu page with setting rows, a version line and the user's number. OnInit wires the close
 * button, places the title and hides the window object; OnLanguageChange fills the texts and lets
 * each row below the page update itself.
 */
#include "screens/settings/menu_pages.h"

#include "core/platform_helper.h"
#include "engine/numbers.h"
#include "save/user_info.h"
#include "screens/settings/setting_rows.h"
#include "ui/window_ui.h"

void MainUIPage4Ctrl::OnInit() {
  ButtonCtrl_Close->onClick = [] { WindowUI::CloseWindow(WindowID_Setting); };
  engine::RectTransform& title = *titleparent->GetRect();
  // The fringe height is added to the title's present position, so a second run would shift it a
  // second time.
  title.SetAnchoredPosition(title.AnchoredPosition() + engine::Vec2{0, PlatformHelper::GetFringeHeight()});
  window->SetActive(false);
}

void MainUIPage4Ctrl::OnLanguageChange() {
  auto& texts = LanguageManager::Get();
  Text_Setting->Set("设置_标题");
  for (auto* row : GetObject().GetAllBelow<SettingRow>()) row->UpdateLanguage();
  Text_Version->SetText(texts.GetLanguageByTID("AppVersion") + ": " + PlatformHelper::GetAppVersionName());
  uint64_t id = LocalSave::GetServerUserID();  // none before the first answer of the game server
  Text_UserID->SetText(id ? texts.GetLanguageByTID("用户编号") + ": " + engine::ToText(id) : "");
}
