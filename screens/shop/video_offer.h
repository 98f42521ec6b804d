// A prize for a video, wherever one is offered: where it plays, how its button is counted, what it brings, and how long
// it rests afterwards.
//
//   const VideoOffer kKeys{-5, "playerNoTiLi_button", {LocalSave::Keys(15)}, &VideoOffer::kKeyRest};
//   mVideo->Offer(kKeys, [me = Self<KeyBuyUICtrl>()](auto& got) { … });      a button that shows all that
//   kChest.Watch([](auto&) { OpenChest(); });                                the video alone
#pragma once

#include <functional>
#include <string_view>

#include "save/add_log.h"
#include "save/purse.h"
#include "ui/button_ctrl.h"
#include "ui/red_node.h"

struct VideoOffer {
  using Seen = std::function<void(const LocalSave::Got&)>;
  // The free offers of keys, diamonds and gold rest together, wherever they are taken.
  struct Rest {
    int AddLog::*seconds;
    bool AddLog::*ready;
  };
  static constexpr Rest kKeyRest{&AddLog::AdKeytime, &AddLog::keyAdBtnColled},
      kDiamondRest{&AddLog::Addaimontime, &AddLog::DiaonmAdBtnColled},
      kGoldRest{&AddLog::Adcointime, &AddLog::CoinAdBtnColled};

  int placement = 0;
  std::string_view page;       // "" is not counted
  LocalSave::Drops prize;      // none: `seen` does what was promised
  const Rest* rest = nullptr;  // none: it can be had again at once

  int Seconds() const;  // until it can be had
  // What was promised is the player's when the video has ended, whatever has become of the window; `seen` shows it.
  // One of the two is called, once, unless it still rests.
  void Watch(Seen seen, std::function<void()> otherwise = {}) const;
};

// The button of such an offer. It has a badge while the video can be seen, and what it brings shakes now and then; else
// it is grey, and a clock runs.
class VideoOfferCtrl : public engine::Component {
 public:
  engine::Ref<ButtonCtrl> Button_Ad;
  engine::Ref<engine::Object> Image_Ad, Image_Clock, Image_Rim, Image_Prize;
  engine::Ref<engine::Text> Text_Ad, Text_AdLast;
  engine::Ref<RedNodeCtrl> rednode;

  void Offer(VideoOffer offer, VideoOffer::Seen seen);

  void Created() override;
  void FrameStep() override { Show(); }
  void Fields(engine::Fields& f) {
    constexpr auto kMaybe = engine::Need::Optional;
    f(FIELDS(Button_Ad, Image_Ad, Image_Clock))("Image_Rim", Image_Rim, kMaybe)(
        "Image_Prize", Image_Prize, kMaybe)(FIELDS(Text_Ad, Text_AdLast, rednode));
  }

 private:
  void Show();
  VideoOffer offer_;
  VideoOffer::Seen seen_;
  int shown_ = -1;  // seconds
};
