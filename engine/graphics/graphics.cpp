#include "engine/graphics/graphics.h"

#include <chrono>

#include "engine/class_info.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/device.h"
#include "engine/graphics/light.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/particle_system.h"
#include "engine/graphics/scene_text.h"
#include "engine/graphics/shader.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/graphics/trail_renderer.h"
#include "engine/graphics/view_list.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/shapes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/window.h"

namespace engine {
namespace {

// What one camera sees. It is found first and drawn then: thousands of objects lie all over the memory, and who knows
// the next ones can ask for them in time. Waiting for each in turn took as long as all the rest.
class Sight {
 public:
  std::vector<uint32_t> layers;  // below each root, as the first camera has met them: others need not ask again

  void Find(const Camera& camera, bool first);
  void Draw(DrawList& list, const DrawScope& outermost);

 private:
  struct Seen {
    const Object* object;
    uint32_t depth;  // how many above it are seen as well
  };
  void Look(const Object& object, uint32_t depth, bool flat);

  const Object* eye_ = nullptr;
  uint32_t shown_ = 0;  // layers
  uint32_t met_ = 0;    // layers of all that were asked; every layer once there was a canvas
  std::vector<Seen> seen_;
  std::vector<DrawScope> scopes_;  // by depth
};

void Sight::Find(const Camera& camera, bool first) {
  eye_ = &camera.GetObject();
  shown_ = camera.Layers();
  seen_.clear();
  const auto& roots = Scene::Get().Roots();
  if (first) layers.assign(roots.size(), 0);
  for (size_t i = 0; i < roots.size(); ++i) {
    if (!first && !(layers[i] & shown_)) continue;
    met_ = 0;
    Look(*roots[i], 0, false);
    if (first) layers[i] = met_;
  }
}

// In tree order.
void Sight::Look(const Object& object, uint32_t depth, bool flat) {
  if (!object.Active() || !object.DrawsBelow()) return;
  met_ |= 1u << object.Layer();
  // What has no layer of its own below a canvas is seen by whoever sees the canvas.
  bool shown = (shown_ >> object.Layer() & 1) || (flat && object.Layer() == 0);
  if (Canvas* canvas = !flat && object.GetRect() ? object.Get<Canvas>() : nullptr) {
    met_ = ~0u;
    if (canvas->camera) shown = canvas->camera == eye_;
    if (!shown) return;
    flat = canvas->Active();
  }
  if (shown && object.Draws()) seen_.push_back({&object, depth++});
  for (auto& child : object.Children()) Look(*child, depth, flat);
}

// Has the memory of something on its way before it is needed: the beginning, which is most of it.
static void Fetch(const void* what) {
  constexpr size_t kPart = 64, kParts = 4;
  for (size_t i = 0; i < kParts; ++i) __builtin_prefetch(static_cast<const char*>(what) + i * kPart);
}

// What an object changes in the scope holds for what lies below it.
void Sight::Draw(DrawList& list, const DrawScope& outermost) {
  constexpr size_t kAhead = 6;
  scopes_.assign(1, outermost);
  uint32_t sequence = 0;
  for (size_t i = 0; i < seen_.size(); ++i) {
    if (i + 2 * kAhead < seen_.size()) __builtin_prefetch(seen_[i + 2 * kAhead].object->Components().data());
    if (i + kAhead < seen_.size()) {
      Fetch(seen_[i + kAhead].object);
      for (auto& component : seen_[i + kAhead].object->Components()) Fetch(component.get());
    }
    const auto [object, depth] = seen_[i];
    if (scopes_.size() < depth + 2) scopes_.resize(depth + 2);
    DrawScope& scope = scopes_[depth + 1];
    scope = scopes_[depth];
    auto forEach = [&components = object->Components()](auto&& call) {
      for (auto& component : components) {
        if (component->Active() && component->Class().draws) call(static_cast<Drawable&>(*component));
      }
    };
    forEach([&](Drawable& one) { one.Enter(scope); });
    forEach([&](Drawable& one) {
      if (scope.flat && !scope.body) scope.key.sequence = ++sequence;
      one.Draw(list, scope);
    });
  }
}

}  // namespace

struct Graphics::Parts {
  std::unique_ptr<Window> offscreen;  // when nobody has opened a window
  std::unique_ptr<GraphicsDevice> device;
  bool failed = false;
  ViewList list;
  std::vector<Ref<Camera>> allCameras;
  std::vector<Ref<Light>> lights;
  std::vector<Camera*> cameras;  // of this picture
  Sight sight;
  Figures figures;
  struct PaintedModel {
    std::weak_ptr<Model> from, made;
    std::weak_ptr<Texture> by;
  };
  std::vector<PaintedModel> painted;

  bool MakeDevice();
  void WarmUp();
  Lighting LookAround();
  void Collect(const Camera& camera, int width, int height);
  bool Draw(int width, int height);
};

Graphics::Graphics() : parts_(std::make_unique<Parts>()) {}
Graphics::~Graphics() = default;

bool Graphics::Parts::MakeDevice() {
  if (device || failed) return device != nullptr;
  try {
    if (!Window::Exists()) offscreen = std::make_unique<Window>();
    device = std::make_unique<GraphicsDevice>([](const std::string& name) {
      auto text = Resources::Get().Load<TextAsset>("Shaders/" + name);
      if (!text) throw std::runtime_error("the content has no shader \"" + name + "\"");
      return text->text;
    });
    WarmUp();
  } catch (const std::exception& error) {
    failed = true;
    Report(LogKind::Error, std::string("nothing can be drawn: ") + error.what());
  }
  return device != nullptr;
}

// Drivers finish a program when it first draws in a new way. That must not happen in the middle of a fight, so each
// draws a speck in all the ways that there are.
void Graphics::Parts::WarmUp() {
  auto speck = BuildModel([](Shapes& shapes) { shapes.Box({1, 1, 1}, 0); });
  auto white = std::make_shared<Texture>();
  white->width = white->height = 1;
  white->pixels = {0xffffffff};
  const Vertex corners[] = {{{0, 0, 0}, {}}, {{1, 0, 0}, {}}, {{1, 1, 0}, {}}, {{0, 1, 0}, {}}};
  device->Begin(8, 8, {});
  for (bool amongBodies : {false, true}) {
    list.Begin({{}, {8, 8}, 8});
    for (const char* name : {"", "UI/Spotlight", "UI/Blur"}) {
      auto material = std::make_shared<Material>();
      material->shader = name;
      list.Quads({}, corners, white, *name ? material : nullptr);
    }
    if (amongBodies) {
      for (float alpha : {1.f, 0.5f}) {
        InstanceLook look;
        look.colour.a = alpha;
        list.Instance({0, 0, 2000}, speck, {}, look, nullptr, {});
      }
    }
    list.Finish();
    device->Draw(list, {});
  }
  device->Read();
}

// The cameras that are on, and how bodies are lit.
Lighting Graphics::Parts::LookAround() {
  cameras.clear();
  for (auto& camera : allCameras) {
    if (camera && camera->Active()) cameras.push_back(camera.get());
  }
  std::ranges::stable_sort(cameras, {}, &Camera::order);
  Lighting lighting;
  const Light* light = nullptr;  // the first that is on, else any
  for (auto& one : lights) {
    if (one && (!light || !light->Active())) light = one.get();
  }
  if (light) lighting = {light->Active() ? light->from : Vec3{}, light->shade};
  return lighting;
}

void Graphics::Parts::Collect(const Camera& camera, int width, int height) {
  View view = camera.GetView(float(width) / float(height));
  view.pixels = width;
  sight.Find(camera, &camera == cameras.front());
  DrawScope scope;
  scope.look = camera.GetObject().Forward();
  // New letters may have moved the old ones to other places of their texture: then everything is asked once more.
  for (int tries = 0; tries < 2; ++tries) {
    uint32_t letters = Fonts::Exists() ? Fonts::Get().Generation() : 0;
    list.Begin(view);
    sight.Draw(list, scope);
    if (!Fonts::Exists() || letters == Fonts::Get().Generation()) break;
  }
  list.Finish();
}

// False while no camera is on.
bool Graphics::Parts::Draw(int width, int height) {
  using Time = std::chrono::steady_clock;
  auto start = Time::now();
  if (Layouts::Exists()) Layouts::Get().SettleAll();  // nothing moves any more from here on
  Lighting lighting = LookAround();
  if (cameras.empty()) return false;
  device->Begin(width, height, cameras.front()->background);
  figures = {};
  for (Camera* camera : cameras) {
    Collect(*camera, width, height);
    figures.prepareMs += std::chrono::duration<double, std::milli>(Time::now() - start).count();
    device->Draw(list, lighting);
    start = Time::now();
    figures.instances += int(list.Instances().size());
    figures.corners += int(list.Corners().size());
    for (const ViewList::Batch& batch : list.Batches()) {
      if (batch.model) figures.triangles += int(batch.model->indices.size() / 3 * batch.count);
    }
  }
  figures.drawCalls = device->DrawCalls();
  return true;
}

Picture Graphics::TakePicture(int width, int height) {
  if (width < 1 || height < 1 || !parts_->MakeDevice()) return {};
  if (!parts_->Draw(width, height) && !parts_->device->Holds(width, height)) parts_->device->Begin(width, height, {});
  return parts_->device->Read();
}

bool Graphics::Show(int width, int height) {
  if (!parts_->MakeDevice()) return false;
  int drawnWidth = std::min(width, mostWidth);
  if (!parts_->Draw(drawnWidth, int(int64_t(height) * drawnWidth / width))) return false;
  parts_->device->Show(width, height);
  return true;
}

std::shared_ptr<Model> Graphics::Paint(const std::shared_ptr<Model>& model, const std::shared_ptr<Texture>& palette) {
  auto& painted = parts_->painted;
  std::erase_if(painted, [](const Parts::PaintedModel& one) { return one.made.expired(); });
  for (const Parts::PaintedModel& one : painted) {
    if (one.from.lock() == model && one.by.lock() == palette) return one.made.lock();
  }
  std::shared_ptr<Model> made, last;
  for (const Model* from = model.get(); from; from = from->simpler.get()) {
    auto copy = std::make_shared<Model>(*from);
    copy->handle = 0;
    copy->simpler = nullptr;
    for (Model::Corner& corner : copy->corners) corner.colour = Recoloured(*palette, corner.colour);
    (last ? last->simpler : made) = copy;
    last = copy;
  }
  painted.push_back({model, made, palette});
  return made;
}

const Graphics::Figures& Graphics::LastPicture() const { return parts_->figures; }

template <class T>
static void AddTo(std::vector<Ref<T>>& list, T& one) {
  std::erase_if(list, [](const Ref<T>& old) { return !old; });
  list.push_back(&one);
}
void Graphics::Add(Camera& camera) { AddTo(parts_->allCameras, camera); }
void Graphics::Add(Light& light) { AddTo(parts_->lights, light); }

Picture TakePicture(int width, int height) { return Graphics::Get().TakePicture(width, height); }

void AddGraphicsClasses(Classes& classes) {
  classes.Add<Camera>();
  classes.Add<MeshRenderer>();
  classes.Add<SpriteRenderer>();
  classes.Add<LineRenderer>();
  classes.Add<TrailRenderer>();
  classes.Add<ParticleSystem>();
  classes.Add<SceneText>();
  classes.Add<Light>();
}

void AddGraphicsKinds(Resources& resources) { resources.AddRecordKind<Shader>("shader"); }

}  // namespace engine
