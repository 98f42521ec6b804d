// Stands in for the publisher's advertising service on machines that do not have it: one film, always in stock.
#pragma once

#include "ads/ad_film.h"
#include "engine/bridge.h"

// The ad service as the game calls it. It knows one event object, to which it sends "onLoadSuccess", "onStartShow",
// "onPlaySuccess" or "onPlayFail", and "onClose", each with what the game said about the unit.
class LocalAds {
 public:
  static constexpr const char* kClass = "com.solvane.gp.sdks.AdAPIV2";
  explicit LocalAds(ShowFilm show = ShowAdFilm);

 private:
  engine::OutsideClass service_;
};
