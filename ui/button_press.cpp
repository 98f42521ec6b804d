/*
 * Shrinks its object to 92 percent under a finger and springs it back on release, in unscaled
 * time.
 */
#include "ui/button_press.h"

#include "engine/sequence.h"
#include "engine/ui/controls.h"
#include "media/sound_manager.h"

using namespace engine;

namespace {
constexpr int kClick = 1000001;  // row of the table of sounds
}

void ButtonPress::OnPointerDown(const PointerEvent&) {
  auto* button = GetObject().Get<Button>();
  if (button && !button->interactable) return;
  SoundManager::Get().PlayUI(kClick);
  Play(ScaleTo(GetObject(), {0.92f, 0.92f, 1}, 0.06f)).Unscaled();
}

// Needs no test for a disabled button: that one never shrank.
void ButtonPress::OnPointerUp(const PointerEvent&) {
  Play(ScaleTo(GetObject(), {1, 1, 1}, 0.18f).Ease(Ease::OutBack)).Unscaled();
}
