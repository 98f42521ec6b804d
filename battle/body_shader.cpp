/*
 * Gives a body one material of its own, shares it with the extra parts, and changes it in place,
 * so that one call alters the look of all of them. Init comes first: as long as it has not been
 * given a renderer, the other instance methods do nothing.
 */
#include "battle/body_shader.h"

#include "engine/graphics/mesh_renderer.h"
#include "engine/resources.h"

using engine::Material;

void BodyShader::Init(engine::MeshRenderer* body, const std::vector<engine::Ref<engine::MeshRenderer>>& extra,
                      const char* usual) {
  body_ = body;
  material_ = nullptr;
  if (!body) return;
  // A figure below may be made to stand alone: here it shares the body's place in the order, and has one shadow.
  bool shadow = false;
  for (engine::MeshRenderer* part : body->GetObject().GetAllBelow<engine::MeshRenderer>()) {
    shadow |= part != body && part->castsShadow;
    part->sorting.clear();
  }
  // Set after the loop, because the body can be among the parts whose sorting was just cleared.
  body->sorting = "Player";
  body->castsShadow = !shadow;
  body->OwnMaterial();
  material_ = body->SharedMaterial();
  for (auto& part : extra) {
    if (part) part->SetSharedMaterial(material_);
  }
  usual_ = usual ? engine::Resources::Get().Load<Material>(usual) : nullptr;
  if (usual_) return;
  // Without a named look, the present shader and these three values are remembered; returning to
  // them leaves other values, such as _MainColor, as they are.
  auto own = std::make_shared<Material>();
  own->shader = material_->shader;
  for (const char* value : {"_OutLineColor", "_Factor", "_RimPower"}) {
    if (material_->Has(value)) own->SetVector(value, material_->GetVector(value));
  }
  usual_ = own;
}

void BodyShader::Take(const Material& look) {
  material_->shader = look.shader;
  for (auto& [name, value] : look.values) material_->SetVector(name, value);
}
void BodyShader::ReturnToDefault() {
  if (material_) Take(*usual_);
}
// An unknown look changes nothing: the body keeps the one it wears.
void BodyShader::Wear(const char* look) {
  auto found = material_ ? engine::Resources::Get().Load<Material>(look) : nullptr;
  if (found) Take(*found);
}
void BodyShader::SetLight(float power) {
  if (material_) material_->SetFloat("_RimPower", power);
}
void BodyShader::SetStrengh() {
  auto look = material_ ? engine::Resources::Get().Load<Material>("Look/Strong") : nullptr;
  if (look) material_->SetColour("_MainColor", look->GetColour("_MainColor"));
}

void BodyShader::Recolour(Material* material, const std::string& id) {
  if (!material || id.empty()) return;
  auto palette = engine::Resources::Get().Load<engine::Texture>("Game/ModelsTexture/" + id);
  if (palette) material->texture = palette;
}
void BodyShader::SetOrder(int order) {
  if (body_) body_->order = order;
}
