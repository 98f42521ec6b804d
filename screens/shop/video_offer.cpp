/*
 * Plays a video for a prize and draws the button that offers it. Watch turns the player away while
 * the shared AddLog still holds seconds for the offer; otherwise it hands playAd a callback that
 * starts the rest, gives the prize and reports it. The button reads those seconds on every frame,
 * so a video taken at one place greys the others that share its Rest.
 */
#include "screens/shop/video_offer.h"

#include <utility>

#include "ads/play_ad.h"
#include "core/text.h"
#include "screens/shop/shop_one.h"
#include "ui/grid.h"
#include "ui/tips_ui_manager.h"

int VideoOffer::Seconds() const {
  const AddLog* shared = AddLog::Instance();
  return rest && shared ? std::max(shared->*rest->seconds, 0) : 0;
}

void VideoOffer::Watch(Seen seen, std::function<void()> otherwise) const {
  constexpr int kRest = 300;
  if (Seconds() > 0) return TipsUIManager::Get().Show(ETips::Tips_AdColl);
  // Prize and rest are copied, not the offer itself, which may be gone when the video ends.
  auto give = [prize = prize, rest = rest, seen = std::move(seen)] {
    if (AddLog* shared = AddLog::Instance(); rest && shared) {
      shared->*rest->seconds = kRest;
      shared->*rest->ready = false;
    }
    const LocalSave::Got got = prize.empty() ? LocalSave::Got() : LocalSave::Give(prize);
    if (seen) seen(got);
  };
  playAd(placement, page, std::move(give), std::move(otherwise));
}

void VideoOfferCtrl::Created() {
  if (Image_Prize) Beckon(*this, *Image_Prize, [this] { return Active() && Button_Ad->Enabled(); });
}
void VideoOfferCtrl::Offer(VideoOffer offer, VideoOffer::Seen seen) {
  offer_ = std::move(offer);
  seen_ = std::move(seen);
  rednode->SetType(RedNodeType::eRedEmpty);
  Button_Ad->onClick = {this, [this] { offer_.Watch(seen_); }};
  Button_Ad->onDisable = [] { TipsUIManager::Get().Show(ETips::Tips_AdColl); };
  // Seconds never goes below 0, so -1 makes Show draw everything, and without the pop, which needs
  // a count that ran down from above 0.
  shown_ = -1;
  Show();
}

void VideoOfferCtrl::Show() {
  const int left = offer_.Seconds();
  const int before = std::exchange(shown_, left);
  if (before == left) return;
  const bool ready = left == 0;
  if (ready && before > 0) Play(Pop(GetObject(), 0.8f, 1, 0.25f).Ease(engine::Ease::OutBack)).Unscaled();
  Button_Ad->SetEnable(ready);
  rednode->SetValue(ready);
  if (Image_Rim) Image_Rim->SetActive(ready);
  for (engine::Object* part : {Image_Ad.get(), &Text_Ad->GetObject()}) part->SetActive(ready);
  for (engine::Object* part : {Image_Clock.get(), &Text_AdLast->GetObject()}) part->SetActive(!ready);
  // 125 seconds read 02:05.
  Text_AdLast->SetText(Vyx::Util::Utils::FormatString("{0:D2}:{1:D2}", left / 60, left % 60));
}
