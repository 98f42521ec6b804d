// The window, or an invisible one that only lends its graphics device. What people do in it goes to Input and Device.
#pragma once

#include <memory>
#include <string>

#include "engine/service.h"

namespace engine {

class Window : public Service<Window> {
 public:
  Window();  // invisible; needs no display
  // As large as the device screen, or smaller to fit on the display. Throws when there is none.
  Window(const std::string& title, int width, int height);
  ~Window();

  void ReadEvents();
  int Width() const;  // in pixels of the display
  int Height() const;
  // Shows what has been drawn, or leaves the last picture; waits so that there are 60 frames a second and no more.
  void Flip(bool drawn);

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

// What a frame counts as that really took so long: 1/60 s when it is nearly that, so that steps stay even, and never
// more than 0.1 s.
double FrameDelta(double measured);

}  // namespace engine
