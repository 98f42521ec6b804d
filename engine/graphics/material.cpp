// Materials: the values of a shader, each its own or the shader's default.
#include "engine/assets.h"
#include "engine/graphics/shader.h"
#include "engine/resources.h"

namespace engine {

const Shader* Material::FindShader() const {
  // Loads again only when the name has changed. A null answer is kept too, so a shader that was
  // not found is not asked for at each call.
  if (found_ != shader) {
    found_ = shader;
    shader_ = Resources::Exists() ? Resources::Get().Load<Shader>(shader) : nullptr;
  }
  return shader_.get();
}

// The pointer leads into the shader's own values: use it before the shader's name changes.
const Vec4* Material::Preset(std::string_view property) const {
  const Shader* known = FindShader();
  if (!known) return nullptr;
  for (const ShaderValue& value : known->values) {
    if (value.name == property) return &value.is;
  }
  return nullptr;
}

// Asks the shader alone: a value set here that the shader does not list does not count.
bool Material::Has(const std::string& property) const { return Preset(property) != nullptr; }

Vec4 Material::GetVector(const std::string& property) const {
  // The material's own value goes first, then the shader's default, then zeros.
  if (auto own = values.find(property); own != values.end()) return own->second;
  const Vec4* preset = Preset(property);
  return preset ? *preset : Vec4{};
}

Colour Material::GetColour(const std::string& property) const {
  Vec4 value = GetVector(property);
  return {value.x, value.y, value.z, value.w};
}
float Material::GetFloat(const std::string& property) const { return GetVector(property).x; }

void Material::SetVector(const std::string& property, Vec4 value) { values[property] = value; }
void Material::SetColour(const std::string& property, Colour value) {
  values[property] = {value.r, value.g, value.b, value.a};
}
// GetFloat reads x back: 2 is kept as {2, 0, 0, 0}.
void Material::SetFloat(const std::string& property, float value) { values[property] = {value, 0, 0, 0}; }

std::shared_ptr<Material> Material::Copy() const { return std::make_shared<Material>(*this); }

}  // namespace engine
