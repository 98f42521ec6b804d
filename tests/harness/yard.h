// The yard: a small room that shows the engine layer at work: yard.xml and, in code, what is here.
#pragma once

#include "engine/clip_player.h"
#include "engine/graphics/camera.h"
#include "engine/physics.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "ui/joy_data.h"
#include "ui/scroll_rect_base.h"

void OpenYard();
void PopUp(engine::Object& panel);  // it springs open

// Walks where the stick points, turns that way, and runs in place when a wall holds it.
class YardWalker : public engine::Component {
 public:
  float speed = 3.6f;  // cells a second
  engine::Ref<engine::ClipPlayer> Body;

  void Created() override;
  void FixedStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(speed, Body)); }

 private:
  void Steer(const JoyData& joy);
  void Stand(const JoyData&);
  engine::Vec3 way_;
  float heading_ = 180, wanted_ = 180;
};

// Fits the battle's camera to the screen, and keeps the hero in the picture where the room is higher than it.
class YardEye : public engine::Component {
 public:
  engine::Ref<engine::Object> Hero;
  float far = 6.4f, near = -7;  // what may be seen of the room, in world units before and behind its middle

  void Created() override;
  void AfterFrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(Hero, far, near)); }

 private:
  engine::Ref<engine::Camera> battle_;
  engine::Vec3 home_;
};

// Goes round a point of its parent for ever and looks ahead.
class YardFlyer : public engine::Component {
 public:
  engine::Vec3 round;
  float radius = 1, height = 0, secondsARound = 4;

  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(round, radius, height, secondsARound)); }

 private:
  float time_ = 0;
};

// A pop-up and what opens and closes it; one button counts how often it was pressed.
class YardPanel : public engine::Component {
 public:
  engine::Ref<engine::Object> Window;
  engine::Ref<engine::Button> Open, Close, Count, TuneStick;
  engine::Ref<engine::Text> Counted;
  engine::Ref<ScrollRectBase> Pages;

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(Window, Open, Close, Count, TuneStick, Counted, Pages)); }

 private:
  void Show(bool shown);
  int presses_ = 0;
};

// Plays what there is: the next tune, the next row of the table of sounds.
class YardJukebox : public engine::Component {
 public:
  engine::Ref<engine::Button> NextTune, NextSound;

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(NextTune, NextSound)); }

 private:
  void PlayTune();
  void PlaySound();
  int tune_ = 1;  // what the yard begins with
  size_t sound_ = 0;
};
