/*
 * Gives renderers their material, shared until OwnMaterial copies it, their sorting key and a test
 * against the active cameras.
 */
#include "engine/graphics/renderer.h"

#include "engine/graphics/camera.h"
#include "engine/project.h"
#include "engine/scene.h"

namespace engine {

Material& Renderer::OwnMaterial() {
  if (!ownsMaterial_) {
    material_ = material_ ? material_->Copy() : std::make_shared<Material>();
    if (material_->shader.empty()) material_->shader = UsualShader();
    ownsMaterial_ = true;
  }
  return *material_;
}

void Renderer::SetSharedMaterial(std::shared_ptr<Material> material) {
  // Setting the same material again keeps an own copy; any other makes the next OwnMaterial copy
  // anew.
  if (material == material_) return;
  material_ = std::move(material);
  ownsMaterial_ = false;
}

bool Renderer::Seen() const {
  if (!Active()) return false;
  for (Camera* camera : Scene::Get().FindComponents<Camera>()) {
    if (camera->Active() && camera->Sees(GetObject(), Radius())) return true;
  }
  return false;
}

SortKey Renderer::Key(const DrawScope& scope) const {
  SortKey key = scope.key;
  // Inherited order 10 and own order 2 give 12; with a named layer on a body, just 2.
  if (scope.flat || (scope.body && sorting.empty())) {
    key.order += order;
  } else {
    key.layer = int16_t(Project::Exists() ? Project::Get().SortingLayer(sorting) : 0);
    key.order = order;
  }
  return key;
}

}  // namespace engine
