// Hears from the phone's side how a video went, as texts: "1" it was seen, "2_ID" it has ended, "0_ID" it failed.
#pragma once

#include <functional>
#include <string>

#include "core/single.h"

class AdVedioCallBack : public core::Single<AdVedioCallBack> {
 public:
  std::function<void()> callbackFunction;  // when one that was seen has ended
  int adID = 0;

  void handleResult(const std::string& result);

  void Fields(engine::Fields& f) { f.Method("handleResult", &AdVedioCallBack::handleResult); }

 private:
  bool adPlayComplete_ = false;
};
