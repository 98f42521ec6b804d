// What one picture consists of. Renderers and interface elements add their parts; the list sorts them and hands the
// graphics device as few draw calls as their order allows.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/math.h"
#include "engine/object.h"

namespace engine {

class Material;
class MeshRenderer;
class Model;
class Texture;

// Back to front: sorting layer, order in the layer, sequence, draw queue, then distance (far first when transparent).
// Interface elements are drawn in tree order: that is their `sequence`. In the world it is 0.
struct SortKey {
  int16_t layer = 0;
  int32_t order = 0;
  int16_t queue = 3000;  // 2000 solid, 3000 transparent
  uint32_t sequence = 0;
  float distance = 0;
};

struct Vertex {
  Vec3 position;  // world
  Vec2 uv;
  uint32_t colour = 0xffffffff;  // r | g << 8 | b << 16 | a << 24
  float glow = 0;                // 0 covers what lies behind, 1 only adds light to it
};

// How one instance of a model differs from the next: all of it instance data, so that a crowd is one draw call.
struct InstanceLook {
  Colour colour{1, 1, 1, 1};  // multiplied
  Colour tint{0, 0, 0, 0};    // mixed over by its alpha: element tints, gold, the white flash
  Colour rim{0, 0, 0, 0};     // light on the edges; alpha is its power
  Colour outline{0.227f, 0.169f, 0.247f, 1};
  float outlineWidth = 0;  // in units of a picture 720 wide, however large the body is; 0: none
};

class DrawList {
 public:
  virtual ~DrawList() = default;

  // Triangles with one texture (none: plain white) and one material (none: the default for flat things). What lies
  // outside `clip` (world units) is cut off; an empty rectangle cuts nothing.
  virtual void Triangles(const SortKey& key, std::span<const Vertex> vertices, std::span<const uint16_t> indices,
                         const std::shared_ptr<Texture>& texture, const std::shared_ptr<Material>& material = nullptr,
                         Rect clip = {}) = 0;
  virtual void Instance(const SortKey& key, const std::shared_ptr<Model>& model, const Mat4& place,
                        const InstanceLook& look, const std::shared_ptr<Material>& material = nullptr,
                        Rect clip = {}) = 0;

  // Two triangles a quad, for indices: 0 1 2, 2 3 0.
  void Quads(const SortKey& key, std::span<const Vertex> corners, const std::shared_ptr<Texture>& texture,
             const std::shared_ptr<Material>& material = nullptr, Rect clip = {});
};

// What an object hands on to everything below it while a picture is gathered.
struct DrawScope {
  SortKey key;                         // as it should be passed on to the list
  bool flat = false;                   // below a canvas: `key.sequence` counts up, object by object, in tree order
  float alpha = 1;                     // of all groups above
  bool touches = true;                 // fingers reach what is below
  Rect clip;                           // of all viewports above, in world units; empty: none
  Vec3 look{0, 0, 1};                  // where the camera looks
  Mat4 lean;                           // applied after World(): bodies lean back so that their faces can be seen
  const MeshRenderer* body = nullptr;  // whose material and place in the order the parts below share
};

// A component that can be seen. For each picture the active ones are asked in tree order: all of an object enter, then
// they draw, then those below it. What is changed in `scope` holds for the object itself and everything below.
class Drawable : public Component {
 public:
  virtual void Enter(DrawScope& /*scope*/) {}
  virtual void Draw(DrawList& /*list*/, DrawScope& /*scope*/) {}
};

}  // namespace engine
