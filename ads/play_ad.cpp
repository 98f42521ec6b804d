#include "ads/play_ad.h"

#include "ads/ad_film.h"
#include "core/text.h"
#include "sdk/sdk_manager.h"

void playAd(int placement, std::string_view page, std::function<void()> seen, std::function<void()> otherwise) {
  SdkManager::send_event(Vyx::Util::Utils::FormatString("{0} {1}", page, placement));
  ShowAdFilm([seen = std::move(seen), otherwise = std::move(otherwise)](bool whole) {
    if (auto& next = whole ? seen : otherwise) next();
  });
}
