#include "engine/graphics/graphics.h"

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
#include "engine/ui/canvas.h"
#include "engine/window.h"

namespace engine {
namespace {

// Asks everything below, in tree order. What an object changes in the scope holds for what lies below it.
void Gather(const Object& object, const Camera& camera, DrawList& list, DrawScope scope, uint32_t& sequence) {
  if (!object.Active()) return;
  // What has no layer of its own below a canvas is seen by whoever sees the canvas.
  bool shown = camera.Shows(object) || (scope.flat && object.Layer() == 0);
  if (Canvas* canvas = !scope.flat && object.GetRect() ? object.Get<Canvas>() : nullptr) {
    if (canvas->camera) shown = canvas->camera == &camera.GetObject();
    if (!shown) return;
  }
  if (shown) {
    for (auto& component : object.Components()) {
      if (!component->Active()) continue;
      if (auto* drawable = Cast<Drawable>(component.get())) drawable->Enter(scope);
    }
    for (auto& component : object.Components()) {
      if (!component->Active()) continue;
      auto* drawable = Cast<Drawable>(component.get());
      if (!drawable) continue;
      if (scope.flat && !scope.body) scope.key.sequence = ++sequence;
      drawable->Draw(list, scope);
    }
  }
  for (auto& child : object.Children()) Gather(*child, camera, list, scope, sequence);
}

template <class F>
void ForEachComponent(const Object& object, F&& call) {
  if (!object.Active()) return;
  for (auto& component : object.Components()) call(*component);
  for (auto& child : object.Children()) ForEachComponent(*child, call);
}

}  // namespace

struct Graphics::Parts {
  std::unique_ptr<Window> offscreen;  // when nobody has opened a window
  std::unique_ptr<GraphicsDevice> device;
  bool failed = false;
  ViewList list;
  std::vector<Camera*> cameras;
  Figures figures;

  bool MakeDevice();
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
  } catch (const std::exception& error) {
    failed = true;
    Report(LogKind::Error, std::string("nothing can be drawn: ") + error.what());
  }
  return device != nullptr;
}

// False while no camera is on.
bool Graphics::Parts::Draw(int width, int height) {
  cameras.clear();
  Lighting lighting;
  bool dark = false, lit = false;
  for (auto& root : Scene::Get().Roots()) {
    ForEachComponent(*root, [&](Component& component) {
      if (auto* camera = Cast<Camera>(&component); camera && camera->Active()) {
        auto later = [](Camera* a, Camera* b) { return a->order < b->order; };
        cameras.insert(std::upper_bound(cameras.begin(), cameras.end(), camera, later), camera);
      }
      auto* light = Cast<Light>(&component);
      if (!light || lit) return;
      lit = light->Active();
      dark = !lit;
      lighting = {light->from, light->shade};
    });
  }
  if (dark) lighting.from = {};
  if (cameras.empty()) return false;
  device->Begin(width, height, cameras.front()->background);
  figures = {};
  for (Camera* camera : cameras) {
    View view = camera->GetView(float(width) / float(height));
    view.pixels = width;
    list.Begin(view);
    DrawScope scope;
    scope.look = camera->GetObject().Forward();
    uint32_t sequence = 0;
    for (auto& root : Scene::Get().Roots()) Gather(*root, *camera, list, scope, sequence);
    list.Finish();
    device->Draw(list, lighting);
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

const Graphics::Figures& Graphics::LastPicture() const { return parts_->figures; }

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
