#include "ads/play_ad.h"

#include "core/run_doors.h"
#include "core/undo.h"
#include "sdk/pay_and_ad_utils.h"

namespace {

// The placements of a run's wheels, second lives, event rooms and skills.
bool InRun(int placement) {
  return placement == -6 || placement == -7 || placement == -12 || (placement <= -16 && placement >= -24);
}

}  // namespace

void playAd(int placement, std::string_view page, std::function<void()> seen, std::function<void()> otherwise) {
  if (!page.empty()) SDKTool::CountPage(InRun(placement) ? SDKTool::kInRun : SDKTool::kOutsideRun, page);
  auto time = std::make_shared<core::Undo>();  // one for all copies of what is called
  if (GameLogic::InGame()) time->Keep(GameLogic::HoldTime());
  auto ended = [time, seen = std::move(seen), otherwise = std::move(otherwise)](bool prize) {
    time->End();
    if (auto& next = prize ? seen : otherwise) next();
  };
  SDKTool::PayAndAdUtils::doPlayVideo(placement, std::move(ended));
}
