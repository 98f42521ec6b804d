/*
 * Fits one button to one offer: offer.pay switches the faces and the ground picture. Ticket text
 * and diamond price are written on every call, also when their face is hidden, so nothing of an
 * earlier offer is left in them. Show may be called again whenever the offer changes.
 */
#include "screens/boxes/box_offer.h"

#include "core/text.h"
#include "engine/sequence.h"
#include "engine/ui/rect_transform.h"
#include "media/sprite_manager.h"

using LocalSave::BoxPay;

void BoxOfferCtrl::Show(LocalSave::TimeBoxType type, bool many, const LocalSave::BoxOffer& offer, int startPrice) {
  auto show = [](engine::Object* face, bool value) {
    if (face) face->SetActive(value);
  };
  show(freeparent.get(), offer.pay == BoxPay::Free);
  show(extraparent.get(), offer.pay == BoxPay::Tickets);
  show(notfreeparent.get(), offer.pay == BoxPay::Diamonds);
  Image_Ground->SetSprite(offer.pay == BoxPay::Diamonds ? Sprite_Price : Sprite_Free);
  Image_Extra->SetSprite(SpriteManager::GetUICommonCurrency(LocalSave::BoxTicket(type)));
  // With many and 7 tickets this reads 7/10, for a single box 7/1.
  Text_Extra->SetText(Vyx::Util::Utils::FormatString(many ? "{0}/10" : "{0}/1", offer.tickets));
  mGoldNow->SetCurrencyType(TableTool::Diamond);
  mGoldNow->SetValue(offer.price);
  mGoldNow->UseTextRed();
  if (!mGoldOld) return;
  // The first price, struck out, beside a higher one.
  const bool dearer = startPrice != offer.price;
  engine::RectTransform& now = *mGoldNow->GetObject().GetRect();
  // Moves aside by 54 to make room for the first price, and back to 0 once both are equal.
  now.SetAnchoredPosition({dearer ? 54.f : 0.f, now.AnchoredPosition().y});
  mGoldOld->GetObject().SetActive(dearer);
  mGoldOld->SetCurrencyType(TableTool::Diamond);
  mGoldOld->SetValue(startPrice);
}

void BoxOfferCtrl::SetBadge(int count) {
  if (!mRedNodeCtrl) return;
  mRedNodeCtrl->SetType(RedNodeType::eRedCount);
  mRedNodeCtrl->SetValue(count);
}

void BoxOfferCtrl::Refuse() { engine::Play(engine::ShakeTurn(GetObject(), 0.3f, 3)).Unscaled(); }
