// An orthographic camera. It looks along its object's z axis; what it shows is as high as twice its size.
#pragma once

#include "engine/draw_list.h"
#include "engine/object.h"

namespace engine {

struct View;

class Camera : public Component {
 public:
  float size = 6;      // half of the height that is seen, in world units
  float nearer = 1;    // all of it so many times larger, for a moment: clips move it
  int order = 0;       // later ones draw over earlier ones
  std::string layers;  // of objects that it shows, with blanks between them; none: all but those in `hides`
  std::string hides;
  Colour background{0.36f, 0.49f, 0.45f, 1};  // behind everything, when it is the first to draw

  // From 0 to 1 over the screen, from the lower left; z is the distance from the camera. All of this works while the
  // camera is off.
  Vec3 WorldToViewport(Vec3 world) const;
  Vec3 WorldToScreen(Vec3 world) const;  // the same in pixels

  void Created() override;  // from then on pictures show what it sees

  uint32_t Layers() const;  // that it shows
  bool Shows(const Object& object) const { return Layers() >> object.Layer() & 1; }
  bool Sees(const Object& object, float radius) const;
  View GetView(float aspect) const;  // width over height of the picture

  void Fields(engine::Fields& f) { f(FIELDS(size, nearer, order, layers, hides, background)); }
};

}  // namespace engine
