// The second publisher's services, as the game calls them. Main thread only.
#pragma once

#include <functional>
#include <string_view>

#include "sdk/sdk_types.h"

namespace ZYQSDK {

// Shows a video for a prize at a negative position, and an advertisement between two screens at others. `resultCB` is
// called once on the main thread: at once for a refusal, else when the show has ended.
using ShowResult = std::function<void(bool success, PushType type, AdPlayResultCode code, int value)>;
void ShowAdAndVideo(int position, ShowResult resultCB);

void SendStreamEvent(std::string_view eventName, std::string_view param, bool newUserEvent);

void ExitGame();  // the publisher's way out; the caller decides whether the game ends too

}  // namespace ZYQSDK
