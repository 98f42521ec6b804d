// Windows that outside services ask for: which of two accounts to go on with, and a film of the game's own.
#pragma once

#include "engine/ui/controls.h"
#include "screens/start/start_windows.h"
#include "ui/window_proxies.h"

// Somebody else has signed in on this phone: that player's game, or the one that is here?
class ChangeAccountUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Text> Text_Content;
  engine::Ref<ButtonCtrl> Button_Sure, Button_Refuse;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Text_Content, Button_Sure, Button_Refuse)); }

 private:
  ChangeAccountProxy::Transfer mTransfer;
};

// A ring that empties, and the seconds that are left.
class AdInsideTimeCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Circle;
  engine::Ref<engine::Text> Text_Time;

  void Show(float current, float all);
  void Fields(engine::Fields& f) { f(FIELDS(Image_Circle, Text_Time)); }
};

// Shows its film to the end, whatever is touched, and then calls back.
class AdInsideUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<LoginVideoCtrl> Film;
  engine::Ref<AdInsideTimeCtrl> mTimeCtrl;

  void OnInit() override;
  void OnOpen() override;
  void FrameStep() override;
  void OnClose() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Film, mTimeCtrl)); }

 private:
  AdInsideProxy::Transfer mTransfer;
};
