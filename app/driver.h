// Plays the real game without a window: frame by frame, with scripted fingers, a fixed clock and seeded chance, so that
// the same script always plays the same game. The demonstration and the tests drive it.
//
//   Driver play(options);
//   play.Tap("Button_Mail");
//   play.Until(600, [&] { return hero->Position().z > 3; });
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/game.h"
#include "engine/math.h"
#include "engine/object.h"
#include "engine/picture.h"

class Driver {
 public:
  explicit Driver(engine::EngineOptions options, Game::Opening opening = Game::Opening::Skipped);
  ~Driver();

  void Frames(int count);
  // Frame by frame until it holds; false when it does not within so many frames.
  bool Until(int frames, const std::function<bool()>& holds);

  // A finger comes down, goes there in so many frames, and leaves unless it is to stay. In design units.
  void Slide(engine::Vec2 from, engine::Vec2 to, int frames, bool letGo = true);
  void Drag(engine::Vec2 to);  // the finger that is down
  void LetGo();
  // Taps the middle of what bears this name; false when nobody could: it is missing, switched off, covered or
  // beside the screen.
  bool Tap(const std::string& name);
  bool Tap(engine::Object& object);
  static bool Reaches(const engine::Object& object);  // whether a touch on its middle would meet it
  // From the menu into a run, as its buttons lead there: PLAY, and Go among the heroes. False when they do not.
  bool BeginRun();
  // Does what a hand in the menu asks for, until there is none.
  void FollowHand();

  engine::Picture TakePicture();               // as large as the screen
  std::function<void()> onFrame;               // after each one
  std::function<void(engine::Object&)> onTap;  // before each, of what can be tapped

  // What the engine layer has reported since the last call: warnings, errors, exceptions.
  std::vector<std::string> TakeFaults();

 private:
  void Touch(int kind, engine::Vec2 at);
  void Frame();
  std::vector<std::string> faults_;
  int listener_;
  engine::Vec2 finger_;
  Game game_;
};
