// The engine layer as a whole: makes its services, runs the frame, ends them.
//
//   engine::Engine engine({.content = "build/content"});
//   while (engine.Running()) engine.Frame();
//
// One frame, in this order:
//    1  system events; work of other threads, messages, finished loads and answers, in order of arrival
//    2  the clocks move once
//    3  first runs that are due
//    4  fixed steps of 1/60 s of scaled time: fixed-step hooks, contacts found, push-out, contact events
//    5  pointer, key and interface events
//    6  first runs again; frame steps
//    7  routines
//    8  clip players and state machines, then tweens and sequences
//    9  after-frame steps
//   10  routines that wait for the end of the frame
//   11  the destroy step, until nothing is marked
//   12  layout, drawing, the pause that keeps 60 frames a second
#pragma once

#include <memory>
#include <string>
#include <vector>

namespace engine {

struct EngineOptions {
  std::string content;             // folder of the packed content; none: no assets
  std::string files;               // the app's files folder; none: a fresh one that ends with the engine
  bool window = false;             // else nothing is drawn until a picture is asked for
  int width = 720, height = 1280;  // of the device screen, in pixels
};

class Engine {
 public:
  explicit Engine(EngineOptions options);
  ~Engine();

  // One frame. Without a window its delta is always 1/60 s.
  void Frame();
  // False once the app is to end.
  bool Running() const;

 private:
  struct Parts;  // the services, in the order in which they are made
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
