// Fingers and keys. The window and scripts hand them in by the same road; they show from the next frame on.
//
// Positions are pixels from the lower left corner of the screen. The mouse is touch 0.
#pragma once

#include <string>
#include <vector>

#include "engine/math.h"
#include "engine/service.h"

namespace engine {

enum class Key { Back, Return, KeypadEnter, A, G, Backspace, Left, Right, Delete };

struct Touch {
  int id = 0;
  Vec2 position;
  Vec2 moved;                        // since the last frame
  bool began = true, ended = false;  // in this frame; a quick tap does both
};

// One thing that a finger did; a frame may hold several of one finger.
struct TouchEvent {
  enum Kind { Down, Move, Up };
  int id = 0;
  Kind kind = Down;
  Vec2 position;
};

class Input : public Service<Input> {
 public:
  // Every finger on the screen, in order of arrival, and those that left it in this frame.
  const std::vector<Touch>& Touches() const { return touches_; }
  // What happened since the last frame, in order.
  const std::vector<TouchEvent>& Events() const { return events_; }
  bool WentDown(Key key) const;                        // in this frame
  const std::string& Typed() const { return typed_; }  // UTF-8 text written in this frame
  // How far the first finger moved sideways in this frame: 1 for 20 design units.
  float SidewaysMovement() const;

  // --- from the window or a script ---
  void TouchDown(int id, Vec2 position) { nextEvents_.push_back({id, TouchEvent::Down, position}); }
  void TouchMove(int id, Vec2 position) { nextEvents_.push_back({id, TouchEvent::Move, position}); }
  void TouchUp(int id, Vec2 position) { nextEvents_.push_back({id, TouchEvent::Up, position}); }
  void KeyDown(Key key) { nextKeys_.push_back(key); }
  void Type(const std::string& text) { nextTyped_ += text; }

  void NextFrame();  // phase 1 of the frame

 private:
  std::vector<Touch> touches_;
  std::vector<TouchEvent> events_, nextEvents_;
  std::vector<Key> keys_, nextKeys_;
  std::string typed_, nextTyped_;
};

}  // namespace engine
