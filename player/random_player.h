// Presses at random, as a child does with somebody's phone: taps and double taps, two fingers, strokes, the back key,
// the app put away, videos seen, left and broken. It holds against the game whenever somebody is locked in, pays twice,
// or loses what was won, and whatever is reported.
//
//   RandomPlayer player(play, 7);
//   player.Press(60 * 60 * 10);           ten minutes
//   for (auto& fault : player.faults) …
#pragma once

#include <sys/resource.h>

#include <csignal>
#include <deque>
#include <memory>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "app/driver.h"
#include "core/error_reports.h"
#include "engine/input.h"
#include "player/player.h"

class ButtonCtrl;
struct RunPrize;

class RandomPlayer : public engine::Live {
 public:
  RandomPlayer(Driver& play, unsigned seed);
  ~RandomPlayer();

  bool strong = false;           // its heroes come far
  bool rich = false;             // it can pay for whatever it presses
  bool keysComeBack = true;      // whenever it is in the menu
  bool unlucky = false;          // things happen to it, to its phone and to its heroes
  bool damaged = false;          // its save was, before it began
  std::set<int> windows, modes;  // that it has seen
  std::vector<std::string> faults;
  int frames = 0, runs = 0, deepest = 0, films = 0, boxes = 0;  // what has happened
  engine::Picture locked;                                       // how it looks to be locked in

  // Until so many frames are over, or the back key has ended the app.
  bool Press(int length);

  // All that went wrong, with what the engine has reported.
  std::vector<std::string> TakeFaults();

  // A run that somebody plays well, as far as this one lets it.
  void Disturb(int mode);

  // From wherever it is to the quiet menu, as somebody does who wants to go home.
  bool Leave();

  // Files can be made, but nothing fits into them.
  void FillDisk(bool full);

 private:
  static constexpr int kCheck = 60 * 90;  // frames

  static bool Open(WindowID id);
  int Chance(int below) { return int(chance_() % unsigned(below)); }
  bool Fault(std::string what);
  // What it did last, for whoever looks for the reason.
  void Did(std::string deed);
  bool Tap(const char* name);
  bool TapOn(ButtonCtrl& one);

  // --- fingers ---
  engine::Vec2 Somewhere();
  void Finger(int id, engine::TouchEvent::Kind kind, engine::Vec2 at);
  // Whether a touch there would meet what begins a run.
  static bool GoAt(engine::Vec2 at);
  void LiftAll();
  void Act();
  void TapSomewhere();
  void TapTwo();  // buttons at once, or one by both thumbs in turn
  void Drag();
  // What happens at the worst of moments.
  void Befall();
  // Each of another type, some of which nobody knows.
  void GetLetter();
  // Upwards more often than not: there are the doors.
  void Steer();

  // --- what must hold ---
  void Frames(int count);
  void Opened(WindowID id);
  void Watch();
  static bool StickIsDead();
  bool Settled();

  Driver& play_;
  std::minstd_rand chance_;
  std::vector<std::unique_ptr<TestPlayer>> others_;  // their heroes call them as long as they live
  core::CaughtReports reports_;
  std::deque<std::string> lately_;
  bool diskFull_ = false, online_ = true;
  std::shared_ptr<int64_t> clockOff_ = std::make_shared<int64_t>(0);  // ticks
  bool down_[2] = {};
  engine::Vec2 at_[2];
  std::vector<int64_t> gained_;     // gold, in this frame
  const RunPrize* paid_ = nullptr;  // of the run that has ended
  int keys_ = 0, boxes_ = 0;
  std::vector<int> open_;  // windows, as the menu counts them
  uint64_t blessed_ = 0;   // the hero that is strong already
  bool paidKeys_ = false;  // for a run that has not begun yet
  int deadStick_ = 0;      // frames
};
