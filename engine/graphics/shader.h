// What a material's shader name stands for: which program draws it, and the values it reads with their defaults. They
// lie in content/art/shaders/shaders.xml and need no graphics device, so "does this material have ..." can be answered
// everywhere.
#pragma once

#include <string>
#include <vector>

#include "engine/fields.h"

namespace engine {

enum class Draws { Flat, Glow, Grey, Shadow, Blur, Spotlight, Body };
constexpr const char* EnumNames(Draws) { return "Flat|Glow|Grey|Shadow|Blur|Spotlight|Body"; }

struct ShaderValue {
  std::string name;
  Vec4 is;  // a texture's is of no use
  void Fields(engine::Fields& f) { f(FIELDS(name, is)); }
};

class Shader : public Asset {
 public:
  Draws draws = Draws::Flat;
  std::vector<ShaderValue> values;
  void Fields(engine::Fields& f) { f(FIELDS(draws, values)); }
};

}  // namespace engine
