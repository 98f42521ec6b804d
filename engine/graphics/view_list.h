// The DrawList of one camera. It sorts what was added and answers it as few batches, ready for the graphics device.
//
// Solid bodies have to obey the sorting order and yet be drawn model by model, a whole crowd at once. So every place in
// the order that holds solid bodies gets a slice of the depth buffer of its own, the later the nearer: whatever the
// device draws first, the picture comes out the same. Flat and translucent things follow in their order and test their
// depth against these slices.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/draw_list.h"

namespace engine {

// What a camera sees: a box without front and back.
struct View {
  Mat4 toView;       // from the world: x right, y up, z away from the camera
  Vec2 half{1, 1};   // of the width and height that are seen, in world units
  int pixels = 720;  // of the picture's width
};

class ViewList final : public DrawList {
 public:
  enum class Program : uint8_t { Flat, Blur, Spotlight, Body };

  struct FlatCorner {
    float x, y, z;  // as the device wants them, -1 to 1
    Vec2 uv;
    uint32_t colour;
    uint8_t glow, texture, grey, unused;  // which of its batch's textures, from 1; 0: plain
  };
  struct BodyInstance {
    float x[4], y[4], z[4];  // rows of the matrix from the model to the view
    uint32_t colour, tint, rim, outline;
    float rimPower, outlineWidth;
    float slice;  // far end of its slice of the depth buffer
    float unused;
  };
  // Atlases and letters alternate all over an interface: with a few textures at hand they are one draw call.
  static constexpr size_t kTextures = 4;
  struct Batch {
    Program program = Program::Flat;
    bool solid = false;                                        // keeps its depth
    bool mirrored = false;                                     // corners run the other way round
    std::array<std::shared_ptr<Texture>, kTextures> textures;  // the first ones
    std::shared_ptr<Material> material;                        // for programs that read values from it
    std::shared_ptr<Model> model;
    Rect clip;                      // instances only: flat corners are cut already
    uint32_t first = 0, count = 0;  // indices, or instances
  };

  void Begin(const View& view);
  void Triangles(const SortKey& key, std::span<const Vertex> vertices, std::span<const uint16_t> indices,
                 const std::shared_ptr<Texture>& texture, const std::shared_ptr<Material>& material,
                 Rect clip) override;
  void Instance(const SortKey& key, const std::shared_ptr<Model>& model, const Mat4& place, const InstanceLook& look,
                const std::shared_ptr<Material>& material, Rect clip) override;
  void Finish();

  const View& GetView() const { return view_; }
  const std::vector<FlatCorner>& Corners() const { return corners_; }
  const std::vector<uint32_t>& Indices() const { return sortedIndices_; }
  const std::vector<BodyInstance>& Instances() const { return sortedInstances_; }
  const std::vector<Batch>& Batches() const { return batches_; }
  float Slice() const { return slice_; }                     // thickness of one in the depth buffer
  Vec2 DepthRange() const { return {nearest_, farthest_}; }  // of solid bodies, in the view

 private:
  struct Command {
    SortKey key;
    Program program = Program::Flat;
    bool solid = false, mirrored = false;
    uint32_t first = 0, count = 0;  // as in its batch
    uint32_t firstCorner = 0, endCorner = 0;
    Rect clip;
    std::shared_ptr<Texture> texture;
    std::shared_ptr<Material> material;
    std::shared_ptr<Model> model;
  };
  // The key of a command as numbers that can be compared at once, and where the command stands.
  struct Turn {
    uint64_t place = 0, within = 0;
    uint32_t command = 0;
    auto operator<=>(const Turn&) const = default;
  };
  static Turn TurnOf(const SortKey& key, uint32_t command);
  static bool SamePlace(const Turn& a, const Turn& b);
  struct FlatLook;
  void AddCorners(std::span<const Vertex> vertices, const FlatLook& look);
  bool InSight(uint32_t firstCorner) const;  // any corner from there on
  void ClipTriangle(const Vertex* const triangle[3], Rect clip);
  void SortByPlace();
  void PutIntoSlices();
  void SortSolids();
  void AddToBatches(const Command& command);  // joins the last one if it can

  View view_;
  std::vector<Command> commands_;
  std::vector<FlatCorner> corners_;
  std::vector<uint32_t> indices_, sortedIndices_;
  std::vector<BodyInstance> instances_, sortedInstances_;
  std::vector<Turn> order_;
  std::vector<uint32_t> solids_;
  std::vector<Batch> batches_;
  std::vector<Vertex> cut_;
  float nearest_ = 0, farthest_ = 1, slice_ = 2;
};

}  // namespace engine
