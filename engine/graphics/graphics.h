// Draws the scene: asks everything that the active cameras see, one camera after the other. The graphics device is made
// when the first picture is asked for.
#pragma once

#include <memory>

#include "engine/picture.h"
#include "engine/random.h"
#include "engine/service.h"

namespace engine {

class Camera;
class Classes;
class Light;
class Model;
class Resources;
class Texture;

class Graphics : public Service<Graphics> {
 public:
  Graphics();
  ~Graphics();

  // What the active cameras see; while all are off, the last picture of this size. Empty when this machine cannot draw;
  // that is reported once.
  Picture TakePicture(int width, int height);
  // The same in the window. False, and nothing changes there, while all cameras are off.
  bool Show(int width, int height);
  int mostWidth = 1080;  // pixels that are drawn; a larger window shows them stretched

  struct Figures {
    int drawCalls = 0, instances = 0, corners = 0;
    int triangles = 0;     // of bodies, without their outlines
    double prepareMs = 0;  // until the driver got what it was to draw
  };
  const Figures& LastPicture() const;

  // The model in the colours of a palette; whoever asks for the same gets the same.
  std::shared_ptr<Model> Paint(const std::shared_ptr<Model>& model, const std::shared_ptr<Texture>& palette);

  // They report themselves: to look for them in each picture took as long as to ask the whole scene what it draws.
  void Add(Camera& camera);
  void Add(Light& light);

  // Chance for what is only seen.
  Generator& Chance() { return chance_; }

 private:
  Generator chance_{1};
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

// The components and assets of this folder.
void AddGraphicsClasses(Classes& classes);
void AddGraphicsKinds(Resources& resources);

}  // namespace engine
