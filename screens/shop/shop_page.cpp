/*
 * Builds the shop's scrolling page from a table of sections and fills the section of video offers.
 * Opening runs InitUI, which makes, shows and stacks the sections, and then ComeIn, which animates
 * them. kSections and mList_ share one index, and Goto relies on it to find a section by name.
 * While the page is open, notifications can stack it again or scroll to a section.
 */
#include "screens/shop/shop_page.h"

#include <algorithm>
#include <any>
#include <utility>

#include "core/notify_const.h"
#include "core/platform_helper.h"
#include "core/text.h"
#include "engine/template.h"
#include "save/doors.h"
#include "save/equips.h"
#include "save/guide.h"
#include "save/timed_boxes.h"
#include "screens/main/purse.h"
#include "screens/shop/video_offer.h"
#include "ui/grid.h"

using namespace engine;
using Vyx::Util::Utils::FormatString;

namespace {

// Nobody is sold chests before there is something that they could be for.
bool BoxesAreSold() {
  using namespace LocalSave;
  constexpr int kSystem = 1;
  // One of the four signs is enough. A single equip does not count, as the test asks for more than
  // one.
  return mGuideData().is_system_open(kSystem) || mGuideData().IsOpen(Tours::Equipment) ||
         GetDiamondBoxFreeCount(BoxChoose_DiamondNormal) > 0 || GetHaveEquips(true).size() > 1;
}

// The order here is the order on the page. A name serves both as the panel's path and as the
// target for Goto, and there must be an entry for each place in mList_.
constexpr struct {
  const char* name;
  bool (*shown)();  // none: always
} kSections[] = {{"ShopOneDiamondBox", BoxesAreSold},
                 {"ShopFicheBox", BoxesAreSold},
                 {"ShopAdFree", nullptr},
                 {"ShopOneGold", nullptr}};

constexpr float kHead = 53;   // the scallops of the roof hang over the list
constexpr float kFoot = 210;  // and the chosen tab of the menu's bar

}  // namespace

// --- the page ---

// A notch takes its part of the screen away from above.
void ShopUICtrl::OnInit() {
  const float notch = PlatformHelper::GetFringeHeight();
  RectTransform& list = *mScrollRect->GetObject().GetRect();
  list.SetSizeDelta(list.SizeDelta() - Vec2{0, notch});
  // Half the notch, because the list also shrinks: with a notch of 60 and a centred pivot, the top
  // comes down by 60 and the bottom stays. The roof keeps its size and moves the full 60. Both
  // start from the present values, so a second run would shift them again.
  list.SetAnchoredPosition(list.AnchoredPosition() - Vec2{0, notch / 2});
  RectTransform& roof = *Roof->Parent()->GetRect();
  roof.SetAnchoredPosition(roof.AnchoredPosition() - Vec2{0, notch});
}
void ShopUICtrl::OnSetArgs(const std::any& pages) {
  // The argument must hold exactly this Ref type; any_cast throws on anything else.
  mScrollRect->outer = std::any_cast<Ref<ScrollRectBase>>(pages).get();
}

void ShopUICtrl::OnOpen() {
  InitUI();
  ComeIn();
  if (AddLog* shared = AddLog::Instance()) shared->videosSeen = true;
}
void ShopUICtrl::OnClose() {
  for (auto& section : mList_) {
    if (section) section->OnDeinit();
  }
}

void ShopUICtrl::InitUI() {
  float height = kHead;
  for (size_t i = 0; i < mList_.size(); ++i) {
    const bool shown = !kSections[i].shown || kSections[i].shown();
    // A section is made when it is first shown and kept from then on; later it is just switched on
    // and off.
    if (shown && !mList_[i]) {
      Object* made =
          MakeFrom(FormatString("UIPanel/ShopUI/{0}", kSections[i].name), &mScrollRect->content->GetObject());
      mList_[i] = made ? made->Get<ShopOneBase>() : nullptr;
    }
    // A panel that could not be made leaves no gap in the list and is tried again the next time.
    if (!mList_[i]) continue;
    mList_[i]->GetObject().SetActive(shown);
    if (!shown) continue;
    mList_[i]->OnInit();
    // Placed after OnInit, which may change the section's height. Heights of 300 and 400 put the
    // sections at -53 and -353, and the content becomes 753 + 210 = 963 high.
    RectTransform& place = *mList_[i]->GetObject().GetRect();
    place.SetAnchoredPosition({0, -height});
    height += place.Height();
  }
  mScrollRect->content->SetSizeDelta({0, height + kFoot});
  // Remaining swing would carry the list away from the top again.
  mScrollRect->velocity = {};
  mScrollRect->Goto(0, false);
}

// The roof falls into its place; the first time the sections pop up, too.
void ShopUICtrl::ComeIn() {
  constexpr float kFalls = 40;
  Roof->SetLocalPosition({0, kFalls, 0});
  Timeline().Append(LocalMoveTo(*Roof, Axis::Y, 0, 0.25f).Ease(Ease::OutBack));
  if (std::exchange(known_, true)) return;
  float at = 0;
  for (auto& section : mList_) {
    // Hidden sections take no turn, so the visible ones follow each other without a pause.
    if (!section || !section->Active()) continue;
    Sequence::Make(this)
        .Wait(at += 0.04f)
        .Append(Pop(section->GetObject(), 0.9f, 1, 0.2f).Ease(Ease::OutBack))
        .Unscaled();
  }
}

void ShopUICtrl::Goto(std::string_view name) {
  for (size_t i = 0; i < mList_.size(); ++i) {
    if (kSections[i].name != name || !mList_[i] || !mList_[i]->Active()) continue;
    Object& section = mList_[i]->GetObject();
    const RectTransform& list = *mScrollRect->GetObject().GetRect();
    const float furthest = std::max(mScrollRect->content->Height() - list.Height(), 0.f);
    // Undoes the stacking: a section at -353 needs a scroll of 300 to lie right under the roof.
    // The limit keeps the last sections from scrolling past the end, and is 0 when everything
    // fits.
    mScrollRect->Goto(std::clamp(-section.GetRect()->AnchoredPosition().y - kHead, 0.f, furthest), true);
    Timeline().Wait(0.35f).Append(Pop(section, 1.04f, 1, 0.2f));
  }
}

void ShopUICtrl::OnHandleNotification(const Notification& notification) {
  if (!IsOpen()) return;
  // Stacking comes first and returns to the top, so a scroll to a section has to follow it.
  if (notification == NotifyConst::ShopUI::UpdateUI) InitUI();
  if (notification == NotifyConst::MainUI::GotoShop) {
    if (const auto* name = notification.Get<std::string>()) Goto(*name);
  }
}

// --- for a video ---

void ShopAdFree::OnInit() {
  const VideoOffer offers[] = {
      {-2, "playerfreeTiLi_button", {LocalSave::Keys(15)}, &VideoOffer::kKeyRest},
      {-3, "playerfreediamond_button", {LocalSave::Diamonds(30)}, &VideoOffer::kDiamondRest},
      {-4, "playerfreegold_button", {LocalSave::Coins(3000)}, &VideoOffer::kGoldRest},
  };
  // Offers and buttons are matched by their order, so the panel needs at least three buttons, in
  // this order.
  auto buttons = GetObject().GetAllBelow<VideoOfferCtrl>();
  for (size_t i = 0; i < std::size(offers); ++i) {
    Object& shown = *buttons[i]->Image_Prize;
    const TableTool::DropData& prize = offers[i].prize[0];
    shown.Get<GoldTextCtrl>()->SetCurrencyType(TableTool::CurrencyType(prize.id));
    shown.Get<GoldTextCtrl>()->SetValue(prize.count);
    // The video may end after the button has gone. The Ref tells, and the gain is then shown
    // without a starting place.
    buttons[i]->Offer(offers[i], [from = Ref<Object>(&shown)](const LocalSave::Got& got) {
      from ? ShowGot(got, from->Position()) : ShowGot(got);
    });
  }
}
