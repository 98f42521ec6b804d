// Hears from the phone's side how a video went, as texts: "1" it was seen, "2_ID" it has ended, "0_ID" it failed.
#pragma once

#include <functional>
#include <string>

#include "engine/object.h"

class AdVedioCallBack : public engine::Component {
 public:
  static AdVedioCallBack* Instance() { return instance_.get(); }

  std::function<void()> callbackFunction;  // when one that was seen has ended
  int adID = 0;

  void handleResult(const std::string& result);

  void Created() override { instance_ = this; }
  void Fields(engine::Fields& f) { f.Method("handleResult", &AdVedioCallBack::handleResult); }

 private:
  static inline engine::Ref<AdVedioCallBack> instance_;
  bool adPlayComplete_ = false;
};
