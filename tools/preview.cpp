// Pictures of content, to look at while drawing it: preview PACKED OUT.png PATH...
// A path names a template, a model or an atlas; several stand side by side as the battle camera sees them.
#include <cstdio>
#include <cstdlib>

#include "engine/clip_player.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/template.h"

using namespace engine;

namespace {

// Twice as large as in the game, three things side by side.
constexpr int kWidth = 1440, kColumns = 3;
constexpr float kWide = 6.75f, kCell = kWide / kColumns;  // world units

Object* Show(const std::string& path) {
  if (auto made = Resources::Get().Load<Template>(path)) return &made->Instantiate();
  auto model = Resources::Get().Load<Model>(path);
  if (!model) return nullptr;
  Object& object = Object::Make(path);
  object.Add<MeshRenderer>().model = model;
  return &object;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 4) return std::fprintf(stderr, "usage: preview PACKED OUT.png PATH...\n"), 2;
  EngineOptions options;
  options.content = arguments[1];
  Engine engine(options);
  Picture picture;
  if (auto atlas = Resources::Get().Load<SpriteAtlas>(arguments[3]); atlas && !atlas->sprites.empty()) {
    const Texture& texture = *atlas->sprites[0]->texture;
    picture = {texture.width, texture.height, texture.pixels};
  } else {
    int things = count - 3, columns = std::min(things, kColumns), rows = (things + columns - 1) / columns;
    float turn = std::getenv("TURN") ? float(std::atof(std::getenv("TURN"))) : 180;
    for (int i = 0; i < things; ++i) {
      Object* object = Show(arguments[i + 3]);
      if (!object) return std::fprintf(stderr, "nothing is called %s\n", arguments[i + 3]), 1;
      object->SetPosition({(float(i % columns) - float(columns - 1) / 2) * kCell, 0,
                           (float(rows - 1) / 2 - float(i / columns)) * kCell * 1.23f - 0.4f});
      object->SetEuler({0, turn, 0});
    }
    Object& eye = Object::Make("Camera");
    Camera& camera = eye.Add<Camera>();
    camera.background = Colour::Hex(0xcfe3b4);
    camera.size = float(rows) * kCell / 2;
    int height = int(float(rows) * kCell / kWide * kWidth);
    eye.SetEuler({55, 0, 0});
    eye.SetPosition(eye.Forward() * -30);
    // CLIP=Run AT=0.2 shows them that far into a clip.
    if (const char* clip = std::getenv("CLIP")) {
      for (ClipPlayer* player : Scene::Get().FindComponents<ClipPlayer>()) player->first = clip;
    }
    float at = std::getenv("AT") ? float(std::atof(std::getenv("AT"))) : 0;
    for (int i = 0; i <= int(at * 60); ++i) engine.Frame();
    picture = Graphics::Get().TakePicture(kWidth, height);
  }
  if (auto fault = WriteFile(arguments[2], ToPng(picture))) {
    return std::fprintf(stderr, "%s: %s\n", arguments[2], fault.message().c_str()), 1;
  }
  return 0;
}
