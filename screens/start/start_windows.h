// The windows between the start of the game and the main window.
#pragma once

#include "engine/ui/canvas.h"
#include "engine/video/video_player.h"
#include "ui/button_ctrl.h"
#include "ui/window_ui.h"

// The title: the main window opens beneath it, then it fades.
class LoginUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Image> Image_Splash1;
  engine::Ref<engine::CanvasGroup> mCanvasGroup;

  void OnOpen() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Image_Splash1, mCanvasGroup)); }

 private:
  void OnLogin();
  void OpenMenu();
};

// Shows a film, as large as fits into its own rectangle.
class LoginVideoCtrl : public engine::Component {
 public:
  engine::Ref<engine::RawImage> image;
  engine::Ref<engine::VideoPlayer> mPlayer;
  engine::CallbackList<void()> OnPlayEnd;

  bool CanPlay() const { return mPlayer && mPlayer->clip && mPlayer->clip->width > 0; }

  void FirstRun() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(image, mPlayer)); }
};

// The first thing that a new player sees. It signs in meanwhile, and never waits for an answer.
class VideoUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<LoginVideoCtrl> Film;
  engine::Ref<ButtonCtrl> Button_Skip;

  void OnInit() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Film, Button_Skip)); }

 private:
  void Leave();  // into the first battle, or the main window
  bool left_ = false;
};

// This version is too old to go on with.
class ForceUpdateUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ButtonCtrl> Button_Sure;  // opens the store
  engine::Ref<engine::Object> Text_Content;

  void OnInit() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Button_Sure, Text_Content)); }
};
