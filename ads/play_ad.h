// Shows a video for a prize: the one way for every window that offers one.
//
//   playAd(-16, "playerADGetSkill9003_leftbutton", [skill] { Take(skill); });
#pragma once

#include <functional>
#include <string_view>

// `page` is the button, as it is counted; "" is not. Exactly one of the two is called, once, when the video has ended;
// `otherwise` also when none could be shown. The window may be gone by then. A fight waits meanwhile.
void playAd(int placement, std::string_view page, std::function<void()> seen, std::function<void()> otherwise = {});
