// The graphics device: OpenGL ES 3, with or without a window. Draws what ViewLists hold into a picture of its own,
// which is then shown or read. Needs a current context for all its life (window.h).
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/graphics/view_list.h"
#include "engine/picture.h"

namespace engine {

// How bodies are lit, in the view: x right, y up, z away from the camera.
struct Lighting {
  Vec3 from{-0.47f, 0.74f, -0.48f};      // nowhere: dark
  Colour shade{0.84f, 0.75f, 0.84f, 1};  // what the dark side is multiplied with
};

class GraphicsDevice {
 public:
  // Compiles every program at once: `source` answers the text of "flat", "body", ... Throws what is wrong with one.
  explicit GraphicsDevice(const std::function<std::string(const std::string& name)>& source);
  ~GraphicsDevice();

  void Begin(int width, int height, Colour background);
  void Draw(const ViewList& list, const Lighting& lighting);
  Picture Read();                           // what has been drawn since Begin
  void Show(int width, int height);         // the same, stretched over the window
  bool Holds(int width, int height) const;  // a picture of this size
  int DrawCalls() const;                    // since Begin

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
