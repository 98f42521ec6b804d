// Questions, notices and the wheel of a busy line. What they say comes with them: see WindowUI.
#pragma once

#include "engine/ui/canvas.h"
#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/window_proxies.h"

// Yes or no; only yes calls back.
class PopWindowUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Text> Text_Title, Text_Content;
  engine::Ref<ButtonCtrl> Button_Sure;

  void OnInit() override;
  void OnOpen() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Text_Title, Text_Content, Button_Sure)); }

 protected:
  void Ask(const std::string& title, const std::string& content, engine::Callback<void()> callback);

 private:
  engine::Callback<void()> callback_;
};

// One button, whose words the opener gives, and perhaps a cross.
class PopWindowOneUICtrl : public PopWindowUICtrl {
 public:
  engine::Ref<engine::Text> Text_Sure;
  engine::Ref<ButtonCtrl> Button_Close;

  void OnOpen() override;
  void Fields(engine::Fields& f) { PopWindowUICtrl::Fields(f), f(FIELDS(Text_Sure, Button_Close)); }
};

// The server rests for a while.
class ServerAssertUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Text> Text_Content;

  void OnOpen() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Text_Content)); }
};

// Something is on its way over the net. Seen only when it takes longer than a moment.
class NetDoingUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Text> Text_Loading;
  engine::Ref<engine::Object> Image_Rotate;
  engine::Ref<engine::CanvasGroup> mCanvasGroup;

  void OnOpen() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Text_Loading, Image_Rotate, mCanvasGroup)); }

 private:
  void ShowDots();
  int loadingindex_ = 0;
};
