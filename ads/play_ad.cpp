#include "ads/play_ad.h"

#include "sdk/pay_and_ad_utils.h"

namespace {

// The placements of a run's wheels, second lives, event rooms and skills.
bool InRun(int placement) {
  return placement == -6 || placement == -7 || placement == -12 || (placement <= -16 && placement >= -24);
}

}  // namespace

void playAd(int placement, std::string_view page, std::function<void()> seen, std::function<void()> otherwise) {
  if (!page.empty()) SDKTool::CountPage(InRun(placement) ? SDKTool::kInRun : SDKTool::kOutsideRun, page);
  SDKTool::PayAndAdUtils::doPlayVideo(placement,
                                      [seen = std::move(seen), otherwise = std::move(otherwise)](bool prize) {
                                        if (auto& next = prize ? seen : otherwise) next();
                                      });
}
