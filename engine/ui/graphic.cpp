/*
 * Builds the meshes of flat elements and passes them to the draw list. The work is kept in two
 * stages: Rebuild makes the local mesh once it is marked as changed, and Draw turns it into world
 * corners when the place or the alpha differs from the last time. Setters only mark the mesh, so
 * several changes before a picture cost one build. Hooks such as Shadow run inside Rebuild, after
 * BuildMesh.
 */
#include "engine/ui/graphic.h"

#include "engine/graphics/shader.h"

namespace engine {
namespace {

// Divisible by 4 and by 3, so a batch holds 16383 quads or 21844 triangles and never ends inside
// one.
constexpr size_t kCornersAtOnce = 65532;  // whole quads and triangles that 16 bits can count

// Both lists are built on the first call and shared by all graphics; smaller meshes use only the
// front part.
const std::vector<uint16_t>& Indices(bool triangles) {
  static const std::vector<uint16_t> kLists[2] = {[] {
                                                    std::vector<uint16_t> quads;
                                                    for (size_t i = 0; i < kCornersAtOnce; i += 4) {
                                                      // The quad that starts at corner 4 gives 4, 5, 6, 6,
                                                      // 7, 4.
                                                      for (size_t corner : {0, 1, 2, 2, 3, 0})
                                                        quads.push_back(uint16_t(i + corner));
                                                    }
                                                    return quads;
                                                  }(),
                                                  [] {
                                                    std::vector<uint16_t> order(kCornersAtOnce);
                                                    for (size_t i = 0; i < order.size(); ++i) order[i] = uint16_t(i);
                                                    return order;
                                                  }()};
  return kLists[triangles];
}

}  // namespace

// GetRect dereferences the object's rectangle without a test, so one has to exist from the start.
void Graphic::Created() { GetObject().GetOrAdd<RectTransform>(); }

void Graphic::SetColour(Colour colour) {
  if (colour == colour_) return;
  colour_ = colour;
  MeshChanged();
}

void Graphic::AddQuad(std::vector<Vertex>& quads, Rect box, Rect uv, uint32_t colour) {
  quads.push_back({{box.x, box.Top(), 0}, {uv.x, uv.Top()}, colour});
  quads.push_back({{box.Right(), box.Top(), 0}, {uv.Right(), uv.Top()}, colour});
  quads.push_back({{box.Right(), box.y, 0}, {uv.Right(), uv.y}, colour});
  quads.push_back({{box.x, box.y, 0}, {uv.x, uv.y}, colour});
}

void Graphic::BuildMesh(std::vector<Vertex>& quads) {
  Rect rect = GetRect().LocalRect();
  AddQuad(quads, rect, rect, PackColour(colour_));  // no picture: shaders read their place in the rectangle
}

void Graphic::Rebuild() {
  meshDirty_ = false;
  // Draw never gets as far as comparing a negative alpha, so -1 forces the corners to be placed
  // again even if the object has not moved.
  placedAlpha_ = -1;
  mesh_.clear();
  BuildMesh(mesh_);
  triangles_ = false;
  for (size_t i = 0; i < GetObject().Components().size(); ++i) {
    MeshHook* hook = engine::Cast<MeshHook>(GetObject().Components()[i].get());
    if (!hook || !hook->Active()) continue;
    // Only the first active hook causes the change from quads to triangles: 8 corners become 12.
    // Without hooks the mesh stays in the shorter form.
    if (!triangles_) {
      triangles_ = true;
      std::vector<Vertex> quads = std::move(mesh_);
      mesh_.clear();
      mesh_.reserve(quads.size() / 4 * 6);
      for (size_t k = 0; k + 3 < quads.size(); k += 4) {
        for (size_t corner : {0, 1, 2, 2, 3, 0}) mesh_.push_back(quads[k + corner]);
      }
    }
    hook->ModifyMesh(mesh_);
  }
  const Shader* shader = material_ ? material_->FindShader() : nullptr;
  if (shader && shader->draws == Draws::Spotlight) {  // it asks for places, not for a picture
    for (Vertex& corner : mesh_) corner.uv = {corner.position.x, corner.position.y};
  }
}

void Graphic::Draw(DrawList& list, DrawScope& scope) {
  float alpha = scope.alpha * drawnAlpha_;
  // An element that cannot be seen returns before Rebuild; its mesh stays marked and is built when
  // it shows again.
  if (alpha <= 0 || colour_.a <= 0 || !GetObject().GetRect()) return;
  const Mat4& world = GetObject().World();
  if (meshDirty_) Rebuild();
  if (mesh_.empty()) return;
  if (placedVersion_ != GetObject().PlaceVersion() || placedAlpha_ != alpha) {
    placedVersion_ = GetObject().PlaceVersion();
    placedAlpha_ = alpha;
    placed_ = mesh_;
    Vec2 min{INFINITY, INFINITY}, max{-INFINITY, -INFINITY};
    // Runs to 256 rather than 255, so that the shift by 8 keeps full alpha: 255 * 256 >> 8 is 255.
    // Half alpha gives 255 * 128 >> 8 = 127.
    uint32_t part = uint32_t(Clamp01(alpha) * 256);
    Vec2 nudge = Nudge(world);
    for (Vertex& corner : placed_) {
      corner.position = world.Point(corner.position) + Vec3{nudge.x, nudge.y, 0};
      // Alpha is the top byte; the lower 24 bits stay as they are.
      corner.colour = (corner.colour & 0xffffff) | ((corner.colour >> 24) * part >> 8) << 24;
      min = {std::min(min.x, corner.position.x), std::min(min.y, corner.position.y)};
      max = {std::max(max.x, corner.position.x), std::max(max.y, corner.position.y)};
    }
    bounds_ = {min.x, min.y, max.x - min.x, max.y - min.y};
  }
  const Rect& clip = scope.clip;
  // Skips what lies wholly outside the clip. What lies partly inside goes to the list along with
  // the clip.
  if (clip.width > 0 &&
      (bounds_.x >= clip.Right() || bounds_.Right() <= clip.x || bounds_.y >= clip.Top() || bounds_.Top() <= clip.y)) {
    return;
  }
  SortKey key = scope.key;
  if (material_) key.queue = int16_t(material_->queue);
  std::shared_ptr<Texture> texture = GetTexture();
  const std::vector<uint16_t>& indices = Indices(triangles_);
  // Indices count from the start of each batch, so one list fits all: 100000 corners go out as
  // 65532 and 34468.
  for (size_t first = 0; first < placed_.size(); first += kCornersAtOnce) {
    size_t count = std::min(placed_.size() - first, kCornersAtOnce);
    list.Triangles(key, {&placed_[first], count}, {indices.data(), triangles_ ? count : count / 4 * 6}, texture,
                   material_, clip);
  }
}

void MeshHook::GraphicChanged() {
  for (auto& component : GetObject().Components()) {
    if (Graphic* graphic = Cast<Graphic>(component.get())) graphic->MeshChanged();
  }
}

void Shadow::AddShadow(std::vector<Vertex>& triangles, size_t first, size_t last, Vec2 by) const {
  // Needed for more than speed: `corner` refers into this vector, and a push_back that had to grow
  // it would leave the reference dangling.
  triangles.reserve(triangles.size() + last - first);
  for (size_t i = first; i < last; ++i) {
    Vertex& corner = triangles[i];
    triangles.push_back(corner);
    Colour own = colour;
    // Reads the corner's alpha before its colour is replaced: a shadow of 0.5 on a corner at 128
    // of 255 gets about 0.25.
    if (useGraphicAlpha) own.a *= float(corner.colour >> 24) / 255;
    corner.colour = PackColour(own);
    corner.position.x += by.x;
    corner.position.y += by.y;
  }
}

}  // namespace engine
