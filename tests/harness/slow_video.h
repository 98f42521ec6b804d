// A video that plays until the test ends it.
//
//   SlowVideo video;
//   play.Tap("Button_Ad");
//   ASSERT_TRUE(video.Plays());
//   video.End(true);                seen to its end
#pragma once

#include <utility>

#include "ads/local_ads.h"
#include "engine/bridge.h"

class SlowVideo {
 public:
  SlowVideo() { engine::Bridge::Get().Call(LocalAds::kClass, "setEventObjName", {"__dynamic_event__"}); }
  bool Plays() const { return bool(ended_); }
  void End(bool seen) { std::exchange(ended_, {})(seen); }

 private:
  AdEnded ended_;
  LocalAds ads_{[this](AdEnded ended) { ended_ = std::move(ended); }};
};
