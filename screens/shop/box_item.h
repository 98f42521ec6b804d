// A box in the shop: its picture, what it holds, when it is free again, and a button for one and for many at once. The
// template says which of the four it is (save/timed_boxes.h):
//
//   <object name="Box1" use="Shop/Box"><ShopItemBoxCtrl mBoxType="1026"/></object>
#pragma once

#include "screens/boxes/box_offer.h"
#include "screens/boxes/box_opening.h"
#include "screens/shop/shop_one.h"
#include "ui/label.h"

class ShopItemBoxCtrl : public engine::Component {
 public:
  int mBoxType = LocalSave::BoxChoose_DiamondNormal;
  std::string content;  // the text that says from which quality to which
  engine::Ref<Label> Text_BoxContent, Text_Time;
  engine::Ref<BoxOfferCtrl> Button_Get, Button_TenGet;
  engine::Ref<engine::Object> mCountDown, Image_BoxBg, Image_Rim;

  void Init();  // whenever its page opens

  void Created() override;
  void Activated() override;
  void Deactivated() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    f("mBoxType", mBoxType)("content", content)("Text_BoxContent", Text_BoxContent)("Text_Time", Text_Time)(
        "Button_Get", Button_Get)("Button_TenGet", Button_TenGet)("mCountDown", mCountDown)("Image_BoxBg", Image_BoxBg)(
        "Image_Rim", Image_Rim);
  }

 private:
  void Press(const BoxOpeningRef& opening, BoxOfferCtrl& button);
  void ShowTexts();
  void Show();

  BoxOpeningRef one_, many_;
  LocalSave::BoxOffer shownOne_, shownMany_;
  int64_t left_ = -1;  // seconds on its clock
  bool shows_ = false;
};

// The section of the chests, or of the card boxes.
class ShopOneBoxes : public ShopOneBase {
 public:
  engine::Ref<ShopItemBoxCtrl> Small, Large;

  void OnInit() override { Small->Init(), Large->Init(); }
  void Fields(engine::Fields& f) { f("Small", Small)("Large", Large); }
};
