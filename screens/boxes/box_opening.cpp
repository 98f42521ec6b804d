/*
 * Takes an opening from the press to its result window. OpenNext asks the shared BoxOpening for
 * its next offer; tickets and diamonds go straight to Finish, a free offer goes there only after
 * its video. Finish takes the drops from OpenBox, stores them in the same object and shows the
 * window that reads them. BoxOpening::awaited marks the opening whose video is still pending.
 */
#include "screens/boxes/box_opening.h"

#include <algorithm>

#include "ads/play_ad.h"
#include "engine/sequence.h"
#include "sdk/pay_and_ad_utils.h"
#include "ui/window_ui.h"

using namespace LocalSave;

// The rows are static, so the reference may be kept for good, as BoxOpening::kind does. A type
// that is not in the table gets the first row.
const BoxKind& BoxKind::Of(int type) {
  static constexpr BoxKind kKinds[] = {
      {BoxChoose_DiamondNormal, EquipSource::EDiamond_box_normal, WindowID_BoxOpenSingle, WindowID_BoxOpenMore, -1,
       "playerbox_ADbutton", "playerbox_Succeedbutton", "playerbox_Keybutton", "playerbox_Diamondbutton",
       "playerbox_Keybutton", "playerbox_Diamondbutton"},
      {BoxChoose_DiamondLarge, EquipSource::EDiamond_box_large, WindowID_BoxOpenSingle, WindowID_BoxOpenMore, -15,
       "playerEpicbox_ADbutton", "playerEpicbox_Succeedbutton", "playerEpicbox_Keybutton",
       "playerEpicbox_Diamondbutton", "playerEpicbox_Keybutton", "playerEpicbox_Diamondbutton"},
      {BoxChoose_FicheNormal, EquipSource::EFiche_box_normal, WindowID_FicheOpenSingle, WindowID_FicheOpenMore, -1,
       "playerFichebox_ADSamllbutton", "playerFichebox_SucceedSmallbutton_Ad", "playerFichebox_KeySmallbutton",
       "playerFichebox_DiamondSmallbutton", "playerFichebox_KeySmallbutton_nine",
       "playerFichebox_DiamondSmallbutton_nine"},
      {BoxChoose_FicheLarge, EquipSource::EFiche_box_large, WindowID_FicheOpenSingle, WindowID_FicheOpenMore, -15,
       "playerFichecbox_ADBigbutton", "playerFichebox_SucceedBigbutton_Ad", "playerFichebox_KeyBigbutton",
       "playerFichebox_DiamondBigbutton", "playerFichebox_KeyBigbutton_nine", "playerFichecbox_DiamondBigbutton_nine"},
  };
  auto found = std::ranges::find(kKinds, TimeBoxType(type), &BoxKind::type);
  return found == std::end(kKinds) ? kKinds[0] : *found;
}

namespace {

bool Finish(const BoxOpeningRef& opening, const BoxOffer& offer) {
  const BoxKind& kind = *opening->kind;
  auto drops = OpenBox(kind.type, opening->many, offer);
  // Without drops nothing is counted, paid stays as it was and no window changes.
  if (!drops) return false;
  const bool diamonds = drops->paid == BoxPay::Diamonds;
  SDKTool::CountPage(SDKTool::kOutsideRun, drops->paid == BoxPay::Free ? kind.free
                                           : diamonds ? (opening->many ? kind.manyDiamonds : kind.diamonds)
                                                      : (opening->many ? kind.tickets : kind.ticket));
  // Raised before the window shows, since its retry button asks Next() for the price that follows.
  if (diamonds) ++opening->paid;
  opening->data = std::move(drops->list);
  const WindowID window = opening->many ? kind.many : kind.one;
  // Must be read before CloseWindow: it decides whether the box jumps where it stands or falls in.
  opening->again = WindowUI::IsWindowOpened(window);
  WindowUI::CloseWindow(window);
  WindowUI::Show<BoxResultProxy>(window, opening);
  return true;
}

}  // namespace

bool OpenNext(const BoxOpeningRef& opening) {
  const BoxOffer offer = opening->Next();
  if (!CanOpenBox(offer)) {
    TipsUIManager::Get().Show(ETips::Tips_DiamondNotEnough);
    return false;
  }
  if (offer.pay != BoxPay::Free) return Finish(opening, offer);
  // A press while another opening still waits must not take over awaited. Its otherwise then does
  // nothing, so videos stays true for it.
  const bool first = BoxOpening::awaited.expired();
  if (first) BoxOpening::awaited = opening;
  // Whatever becomes of the shop meanwhile: who has seen the video gets the box.
  auto seen = [opening, offer] {
    // The callback holds a shared pointer, so the opening outlives the cell or window that began
    // it; awaited alone is weak and would not keep it.
    BoxOpening::awaited.reset();
    opening->videos = true;
    Finish(opening, offer);
  };
  // The price comes a moment later: not below a finger that presses twice.
  auto otherwise = [opening, first] {
    if (!first) return;
    BoxOpening::awaited.reset();
    engine::Sequence::Make().Wait(0.5f).Call([opening] { opening->videos = false; }).Unscaled();
  };
  playAd(opening->kind->video, opening->kind->asks, seen, otherwise);
  // Says only that the video was asked for; the box itself opens later, in seen.
  return true;
}
