// A box in the shop: its picture, what it holds, when it is free again, and a button for one and for many at once. The
// template says which of the four it is (save/timed_boxes.h):
//
//   <object name="Box1" use="Shop/Box"><ShopItemBoxCtrl mBoxType="1026"/></object>
#pragma once

#include "ads/ads_request_helper.h"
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
    f(FIELDS(mBoxType, content, Text_BoxContent, Text_Time, Button_Get, Button_TenGet, mCountDown, Image_BoxBg,
             Image_Rim));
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

// The section of the chests, or of the card boxes. While it is shown it writes down what the advertising network tells;
// the prize comes with the answer to the video that was asked for.
class ShopOneBoxes : public ShopOneBase, private AdsRequestHelper::AdsCallback {
 public:
  engine::Ref<ShopItemBoxCtrl> Small, Large;

  void OnInit() override;
  void OnDeinit() override;
  void Fields(engine::Fields& f) { f(FIELDS(Small, Large)); }

 private:
  using Adapter = AdsRequestHelper::AdsAdapter;
  void onRequest(Adapter&, const std::string&) override { Tell("onRequest"); }
  void onLoad(Adapter&, const std::string&) override { Tell("onLoad"); }
  void onFail(Adapter&, const std::string&) override { Tell("onFail"); }
  void onOpen(Adapter&, const std::string&) override { Tell("onOpen"); }
  void onClose(Adapter&, const std::string&) override { Tell("onClose"); }
  void onClick(Adapter&, const std::string&) override { Tell("onClick"); }
  void onReward(Adapter&, const std::string&) override { Tell("onReward"); }
  static void Tell(const char* news);
};
