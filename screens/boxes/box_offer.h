// A button that opens boxes, and says what it takes: nothing but a video, tickets, or diamonds. It is blue only when it
// costs diamonds.
#pragma once

#include "save/shop_boxes.h"
#include "ui/button_ctrl.h"
#include "ui/red_node.h"

class BoxOfferCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Ground, Image_Extra;
  engine::Ref<engine::Object> freeparent, extraparent, notfreeparent;  // its three faces
  engine::Ref<engine::Text> Text_Extra;
  engine::Ref<GoldTextCtrl> mGoldNow, mGoldOld;  // there may be no first price beside a higher one
  engine::Ref<RedNodeCtrl> mRedNodeCtrl;
  std::shared_ptr<engine::Sprite> Sprite_Free, Sprite_Price;

  ButtonCtrl& Button() { return *GetObject().Get<ButtonCtrl>(); }
  void Show(LocalSave::TimeBoxType type, bool many, const LocalSave::BoxOffer& offer, int startPrice);
  void SetBadge(int count);
  void Refuse();  // pressed in vain

  void Fields(engine::Fields& f) {
    constexpr auto kMaybe = engine::Need::Optional;
    f(FIELDS(Image_Ground, Image_Extra))("freeparent", freeparent,
                                         kMaybe)(FIELDS(extraparent, notfreeparent, Text_Extra, mGoldNow))(
        "mGoldOld", mGoldOld, kMaybe)("mRedNodeCtrl", mRedNodeCtrl, kMaybe)(FIELDS(Sprite_Free, Sprite_Price));
  }
};
