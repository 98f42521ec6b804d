// The material of one body and the looks that it takes on. A look is a material of content/materials/looks.xml: the
// shader, and the values that it changes. There is no fading between looks: the last one stays.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/live.h"

namespace engine {
class Material;
class MeshRenderer;
}  // namespace engine

class BodyShader {
 public:
  // The renderers share one material from here on. `usual`: the look that it returns to; none: the one it has.
  // Without a renderer nothing ever shows.
  void Init(engine::MeshRenderer* body, const std::vector<engine::Ref<engine::MeshRenderer>>& extra, const char* usual);
  void ReturnToDefault();
  void Wear(const char* look);
  void SetLight(float power);  // of the look it wears
  void SetTexture(const std::string& id) { Recolour(material_.get(), id); }
  void SetOrder(int order);
  void SetStrengh();  // for good, under every other look

  // A palette of "Game/ModelsTexture/"; the colours stay when there is none of this name.
  static void Recolour(engine::Material* material, const std::string& id);

 private:
  void Take(const engine::Material& look);
  engine::Ref<engine::MeshRenderer> body_;
  std::shared_ptr<engine::Material> material_;
  std::shared_ptr<const engine::Material> usual_;
};
