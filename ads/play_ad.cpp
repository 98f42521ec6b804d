#include "ads/play_ad.h"
#include "core/ask.h"

#include "ads/ad_film.h"
#include "save/doors.h"

// The game's own film stands at every placement.
void playAd(int, std::string_view page, std::function<void()> seen, std::function<void()> otherwise) {
  core::Ask<LocalSave::Analytics>().doSendPageLog(0, "游戏内", page, "1");
  ShowAdFilm([seen = std::move(seen), otherwise = std::move(otherwise)](bool whole) {
    if (auto& next = whole ? seen : otherwise) next();
  });
}
