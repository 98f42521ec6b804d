/*
 * Turns the phone's texts into a call of callbackFunction, made when the end of video adID is told
 * after a "1".
 */
#include "ads/ad_video_callback.h"

#include <utility>

#include "core/text.h"
#include "engine/log.h"

void AdVedioCallBack::handleResult(const std::string& result) {
  using Vyx::Util::Utils::GetString;
  auto log = [this](const char* what) { engine::Log(engine::LogKind::Error, GetString("广告", adID, what)); };
  if (result == "1") adPlayComplete_ = true;
  if (result == GetString("2_", adID)) {
    if (!adPlayComplete_) return log("跳过播放失败！！！！");
    if (!callbackFunction) return;
    // Cleared before the call, so a video begun inside it starts out unseen.
    adPlayComplete_ = false;
    callbackFunction();
  }
  if (result == GetString("0_", adID)) log("播放失败！！！！");
}
