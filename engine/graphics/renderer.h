// What all things have in common that are seen in the world: their place in the drawing order and their material.
#pragma once

#include <memory>
#include <string>

#include "engine/assets.h"
#include "engine/draw_list.h"

namespace engine {

// Where flat pictures turn.
enum class Facing {
  Own,  // as their object stands
  Camera,
  Floor,  // they lie flat
  Way,    // particles: toward the camera, drawn out along their way
};
constexpr const char* EnumNames(Facing) { return "Own|Camera|Floor|Way"; }

class Renderer : public Drawable {
 public:
  // Sorting layer by name. None: a part of a body shares the body's place in the order, others lie in the first layer.
  // Below a canvas the canvas decides, and `order` only moves a thing before or behind its siblings.
  std::string sorting;
  int order = 0;

  // The renderer's own material: a copy of the shared one, made when it is first asked for.
  Material& OwnMaterial();
  const std::shared_ptr<Material>& SharedMaterial() const { return material_; }
  void SetSharedMaterial(std::shared_ptr<Material> material);

  // Whether it stands where an active camera looks.
  bool Seen() const;

  void Fields(engine::Fields& f) { f(FIELDS(sorting, order))("material", material_); }

 protected:
  SortKey Key(const DrawScope& scope) const;
  virtual float Radius() const { return 0; }  // of what is seen, around the object
  virtual const char* UsualShader() const { return "Custom/Plain"; }

 private:
  std::shared_ptr<Material> material_;
  bool ownsMaterial_ = false;
};

}  // namespace engine
