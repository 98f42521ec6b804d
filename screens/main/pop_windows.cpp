/*
 * Fills the pop-up windows from the arguments they were opened with, and animates the busy wheel.
 * The question windows share Ask, which keeps the callback until the button is pressed; if the
 * arguments are absent, the texts stay as they were. The busy window starts invisible and runs its
 * fade, its turning and its dots on separate timelines.
 */
#include "screens/main/pop_windows.h"

#include "engine/clock.h"
#include "media/language_manager.h"

using namespace engine;

void PopWindowUICtrl::OnInit() {
  Button_Sure->onClick = [this] {
    CloseWindow();
    // The exchange empties callback_ before the call, so a new callback that Ask stores meanwhile
    // is not lost.
    std::exchange(callback_, {})();  // may ask the next thing here
  };
}
void PopWindowUICtrl::OnOpen() {
  if (const auto* given = Arguments<PopWindowProxy>()) Ask(given->title, given->content, given->callback);
}
void PopWindowUICtrl::Ask(const std::string& title, const std::string& content, Callback<void()> callback) {
  callback_ = std::move(callback);
  Text_Title->SetText(title);
  Text_Content->SetText(content);
}

void PopWindowOneUICtrl::OnOpen() {
  const auto* given = Arguments<PopWindowOneProxy>();
  if (!given) return;
  Ask(given->title, given->content, given->callback);
  Button_Close->GetObject().SetActive(given->showclosebutton);
  Text_Sure->SetText(given->sure);
}

// --- the server's rest ---

void ServerAssertUICtrl::OnOpen() {
  constexpr int64_t kMinute = 600'000'000;  // in the clock's ticks
  const auto* given = Arguments<ServerAssertProxy>();
  if (!given) return;
  auto& texts = LanguageManager::Get();
  // Whole divisions drop the remainder: 1500 minutes are 25 hours and so 1 day, and only the
  // largest unit that isn't zero is shown.
  int64_t minutes = (given->assertendtime - Clock::Get().LocalTicks()) / kMinute, hours = minutes / 60,
          days = hours / 24;
  // Below an hour at least 10 minutes are named, even if 3 are left or the end has already passed.
  std::string time = days > 0    ? texts.GetLanguageByTID("time_day", days)
                     : hours > 0 ? texts.GetLanguageByTID("time_hour", hours)
                                 : texts.GetLanguageByTID("time_minute", std::max<int64_t>(minutes, 10));
  Text_Content->SetText(texts.GetLanguageByTID("serverassert_content", time));
}

// --- the busy line ---

void NetDoingUICtrl::OnOpen() {
  constexpr float kAfter = 0.6f, kFade = 1, kDot = 0.5f;
  mCanvasGroup->alpha = 0;
  loadingindex_ = 0;
  ShowDots();
  Timeline().Wait(kAfter).Append(AlphaTo(*mCanvasGroup, 1, kFade));
  auto turn = [this](float degrees) { Image_Rotate->SetLocalEuler({0, 0, degrees}); };
  Timeline().Append(ValueTo(0, -360, 1.6f, turn).Ease(Ease::Linear)).Loop();
  Timeline()
      .Wait(kDot)
      .Call({this,
             [this] {
               // Runs through 0, 1, 2, 3 dots and back to 0, one step each half second.
               loadingindex_ = (loadingindex_ + 1) % 4;
               ShowDots();
             }})
      .Loop();
}
void NetDoingUICtrl::ShowDots() {
  Text_Loading->SetText(LanguageManager::Get().GetLanguageByTID("netdoing_http") +
                        std::string(size_t(loadingindex_), '.'));
}
