#include "ui/tap_to_close.h"

using namespace engine;

void TapToCloseCtrl::Created() {
  if (Button_Close) Button_Close->onClick.Add([this] { OnClose(); });
  Play();
}
void TapToCloseCtrl::Show(bool value) {
  child->SetActive(value);
  if (value) Play();
}
void TapToCloseCtrl::Play() {
  if (blink_) blink_->Kill();
  Text_Content->SetAlpha(0);
  blink_ = &Sequence::Make(this)
                .Append(AlphaTo(*Text_Content, 1, 1).Ease(Ease::InOutQuad))
                .Loop(Sequence::kForever, Rounds::BackAndForth)
                .Unscaled();
}
