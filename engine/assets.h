// The assets of pictures and sound that components hold.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/fields.h"
#include "engine/math.h"
#include "engine/picture.h"

namespace engine {

class Shader;

class Texture : public Asset {
 public:
  int width = 0, height = 0;
  bool repeats = false;
  bool recolours = false;  // a palette for bodies: see Recoloured
  // What a palette does to the cool colours that it does not list.
  struct Dye {
    float hue = 0, pull = 0;  // degrees on the colour circle, and how much of the way there
    float strength = 1;       // of the colour: 0 is grey
    float light = 0;          // added
  } dye;
  std::vector<uint32_t> pixels;   // row by row from the top, r in the lowest byte
  std::vector<uint8_t> coverage;  // in place of pixels: white, with only its alpha given
  // In place of pixels, for what was loaded: gives them, multiplied with their alpha. Most pictures are not drawn for a
  // long time, or ever, and of the others only the graphics device keeps them.
  std::function<void(const TakeRows& take)> read;
  void NeedPixels();     // for others who want to look at them
  uint32_t version = 1;  // raised by whoever changes pixels
  struct Part {
    int x = 0, y = 0, width = 0, height = 0;
  };
  std::vector<Part> changed;  // since the device read it; none: all of it
  uint32_t handle = 0;        // the graphics device's own
};

// A colour of a body as the palette has it: those of its upper row turn into the ones below them. Of the others white,
// ink and warm colours stay: eyes, outlines, gold.
uint32_t Recoloured(const Texture& palette, uint32_t colour);

// A part of a texture, drawn at a size in design units.
class Sprite : public Asset {
 public:
  std::string name;
  std::shared_ptr<Texture> texture;
  Rect uv{0, 0, 1, 1};  // lower left and size, v upwards
  Vec2 size;            // design units
  Vec4 border;          // left, bottom, right, top: what a stretched picture keeps as it is
};

class SpriteAtlas : public Asset {
 public:
  std::vector<std::shared_ptr<Sprite>> sprites;  // in authored order
};

// Shader by name, with the values it reads. A change to a shared material shows on all its users.
class Material : public Asset {
 public:
  std::string shader;
  int queue = 0;                     // 2000 solid, 3000 transparent, 0 as its user is
  std::shared_ptr<Texture> texture;  // "_MainTex"
  Vec2 textureScale{1, 1}, textureOffset;

  bool Has(const std::string& property) const;  // does the shader read it
  Colour GetColour(const std::string& property) const;
  float GetFloat(const std::string& property) const;
  Vec4 GetVector(const std::string& property) const;
  void SetColour(const std::string& property, Colour value);
  void SetFloat(const std::string& property, float value);
  void SetVector(const std::string& property, Vec4 value);
  std::shared_ptr<Material> Copy() const;

  std::unordered_map<std::string, Vec4> values;  // its own ones; the shader has defaults for the others

  const Shader* FindShader() const;  // none when there is none of this name

 private:
  const Vec4* Preset(std::string_view property) const;
  mutable std::string found_;  // the name that shader_ was found by
  mutable std::shared_ptr<const Shader> shader_;
};

// Rigid triangles, built from the primitives that content/models/ lists; model.cpp shows how.
class Model : public Asset {
 public:
  struct Corner {
    Vec3 position, normal;
    uint32_t colour = 0xffffffff;
  };
  std::vector<Corner> corners;
  std::vector<uint16_t> indices;
  Vec3 min, max;
  uint32_t handle = 0;  // the graphics device's own

  // The same with fewer corners, for where it looks small; it has a simpler version in turn. None: draw this one.
  std::shared_ptr<Model> simpler;
  static constexpr float kDetails[] = {1, 0.7f, 0.5f, 0.35f};
};

class Resources;
void AddModelKind(Resources& resources);
std::shared_ptr<Model> BrokenModel();        // a pink ball: what shows where something could not be read
std::shared_ptr<Texture> BrokenTexture();    // pink squares, for the same
void AddPictureKinds(Resources& resources);  // textures, atlases, sprites, materials

}  // namespace engine
