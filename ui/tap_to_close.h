// "Tap to go on": words that blink, and the button around them.
#pragma once

#include "engine/sequence.h"
#include "ui/button_ctrl.h"

class TapToCloseCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child;
  engine::Ref<ButtonCtrl> Button_Close;  // there may be none
  engine::Ref<engine::Text> Text_Content;
  engine::Callback<void()> OnClose;

  void Show(bool value);
  void Play();

  void Created() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(child))("Button_Close", Button_Close, engine::Need::Optional)(FIELDS(Text_Content));
  }

 private:
  engine::Ref<engine::Sequence> blink_;
};
