/*
 * Shows remaining time as a filled disc, a turned hand and a text in the two largest fitting
 * units.
 */
#include "ui/count_down_ctrl.h"

#include "core/text.h"
#include "media/language_manager.h"

void CountDownCtrl::Show(bool show) { child->SetActive(show); }

std::string CountDownCtrl::TimeString(int64_t seconds) {
  auto& texts = LanguageManager::Get();
  // Totals, not remainders: 3900 seconds give 65 minutes and 1 hour, shown as 1 and 65 % 60 = 5.
  int64_t minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
  if (days) return texts.GetLanguageByTID("倒计时_dh", days, hours % 24);
  if (hours) return texts.GetLanguageByTID("倒计时_hm", hours, minutes % 60);
  if (minutes)
    return texts.GetLanguageByTID("倒计时_ms", minutes, Vyx::Util::Utils::FormatString("{0:D2}", seconds % 60));
  return texts.GetLanguageByTID("倒计时_s", seconds);
}

void CountDownCtrl::Refresh(int64_t seconds, float percent) {
  Image_Fill->SetFillAmount(percent);
  // A quarter left gives 0 degrees, half gives -90.
  Image_Arrow->GetObject().SetLocalEuler({0, 0, 90 - 360 * percent});
  Text_Time->SetText(TimeString(seconds));
}
