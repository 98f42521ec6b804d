#include "engine/graphics/mesh_renderer.h"

#include <limits>

#include "engine/graphics/graphics.h"
#include "engine/graphics/shader.h"

namespace engine {
namespace {

constexpr float kOutline = 4.5f;  // units in a picture 720 wide
constexpr float kSmall = 0.35f;   // the size below which it gets thinner
constexpr int kBody = 2000;       // draw queue
constexpr float kSteep = 55;      // how far down the battle camera looks, in degrees: `lean` is given for that
constexpr Colour kShadow{0.16f, 0.12f, 0.22f, 0.2f};

float WidestOnFloor(const Mat4& toRoot, const Model& model) {
  float widest = 0;
  for (const Model::Corner& corner : model.corners) {
    Vec3 at = toRoot.Point(corner.position);
    widest = std::max(widest, at.x * at.x + at.z * at.z);
  }
  return std::sqrt(widest);
}

}  // namespace

InstanceLook LookOf(const Material* material) {
  InstanceLook look;
  look.outlineWidth = kOutline;
  if (!material || !material->FindShader()) return look;
  if (material->Has("_MainColor")) {
    // A darkened figure must still be read: half as much is enough.
    Colour main = material->GetColour("_MainColor");
    look.colour = {std::pow(main.r, 0.55f), std::pow(main.g, 0.55f), std::pow(main.b, 0.55f), main.a};
  }
  if (material->Has("_OutLineColor")) look.outline = material->GetColour("_OutLineColor");
  if (material->Has("_Factor")) look.outlineWidth *= material->GetFloat("_Factor");
  if (material->Has("_TextureColor")) look.tint = material->GetColour("_TextureColor");
  if (material->Has("_RimColor")) {
    look.rim = material->GetColour("_RimColor").WithAlpha(material->GetFloat("_RimPower"));
  }
  return look;
}

void MeshRenderer::Draw(DrawList& list, DrawScope& scope) {
  const std::shared_ptr<Material>& own = SharedMaterial();
  bool part = scope.body && !own;
  SortKey key = Key(scope);
  if (part) {
    look_ = scope.body->look_;
    palette_ = scope.body->palette_;
  } else {
    look_ = LookOf(own.get());
    palette_ = own ? own->texture : nullptr;
    key.queue = int16_t(own && own->queue ? own->queue : kBody);
  }
  if (castsShadow) DrawShadow(list, scope);
  if (lean != 0) {
    // From a camera that looks less steeply, as that of the interface does, the figure shows the same side.
    float down = std::asin(std::clamp(-scope.look.y, -1.f, 1.f)) * kRadToDeg;
    Vec3 foot = GetObject().Position();
    scope.lean = Mat4::Place({}, Quat::AngleAxis(lean - kSteep + down, {1, 0, 0}), {1, 1, 1});
    scope.lean.position = foot - scope.lean.Direction(foot);
  }
  if (model) {
    InstanceLook look = look_;
    look.colour = look.colour * colour;
    look.colour.a *= scope.alpha;
    // Who shrinks to nothing does not end as a dot of ink.
    look.outlineWidth *= outline * std::min(1.f, GetObject().World().right.Length() / kSmall);
    list.Instance(key, Painted(palette_), scope.lean * GetObject().World(), look, own, scope.clip);
  }
  scope.key = key;
  scope.body = this;
}

const std::shared_ptr<Model>& MeshRenderer::Painted(const std::shared_ptr<Texture>& palette) {
  if (!palette || !palette->recolours) return model;
  if (paintedFrom_ != model || paintedBy_ != palette) {
    paintedFrom_ = model;
    paintedBy_ = palette;
    painted_ = Graphics::Get().Paint(model, palette);
  }
  return painted_;
}

float MeshRenderer::Radius() const {
  Vec3 scale = GetObject().Scale();
  float most = std::max({scale.x, scale.y, scale.z});
  return most * (model ? std::max(model->min.Length(), model->max.Length()) : 0.5f);
}

void MeshRenderer::DrawShadow(DrawList& list, const DrawScope& scope) {
  Object& object = GetObject();
  if (measured_ < 0) {
    measured_ = shadow;
    Mat4 toRoot = object.World().Inverse();
    for (MeshRenderer* part : object.GetAllBelow<MeshRenderer>()) {
      if (shadow <= 0 && part->model) {
        measured_ = std::max(measured_, WidestOnFloor(toRoot * part->GetObject().World(), *part->model));
      }
    }
  }
  Vec3 at = object.Position(), scale = object.Scale();
  float height = scope.flat ? 0 : std::max(at.y, 0.f);
  float radius = measured_ * std::max(scale.x, scale.z) / (1 + height * 0.15f);
  if (radius <= 0) return;
  SortKey key = Key(scope);
  if (!scope.flat) key.order = shadowOrder;
  constexpr int kCorners = 28;
  Vertex oval[kCorners];
  uint16_t indices[(kCorners - 2) * 3];
  uint32_t ink = PackColour(kShadow.WithAlpha(kShadow.a * scope.alpha));
  for (int i = 0; i < kCorners; ++i) {
    float angle = 2 * kPi * float(i) / kCorners;
    Vec3 out{std::sin(angle) * radius, 0, std::cos(angle) * radius};
    // Flatter than the floor would have it. Below a canvas there is no floor: the oval lies as if there were one.
    oval[i].position = scope.flat ? at + Vec3{out.x, out.z * 0.3f, 0}
                                  : Vec3{at.x + out.x, 0.01f, at.z + (out.z - radius * 0.2f) * 0.7f};
    oval[i].colour = ink;
  }
  for (int i = 0; i < kCorners - 2; ++i) {
    indices[i * 3] = 0;
    indices[i * 3 + 1] = uint16_t(i + 1);
    indices[i * 3 + 2] = uint16_t(i + 2);
  }
  list.Triangles(key, oval, indices, nullptr, nullptr, scope.clip);
}

}  // namespace engine
