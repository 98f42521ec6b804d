// Pictures of content, to look at while drawing it: preview PACKED OUT.png PATH...
// A path names a template, a model or an atlas; several stand side by side as the battle camera sees them. A figure may
// wear a clan's colours and its size: Game/Models/3007@moss*1.2
#include <cstdio>
#include <cstdlib>

#include "engine/clip_player.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "tools/sheet.h"

using namespace engine;

namespace {

constexpr float kUnit = 61;  // pixels of a world unit in the game
constexpr Colour kMeadow = Colour::Hex(0xcfe3b4);

// A figure is to be known by its outline alone.
void Blacken(Picture& picture) {
  uint32_t ground = PackColour(kMeadow);
  for (uint32_t& pixel : picture.pixels) pixel = pixel == ground ? ground : PackColour({0, 0, 0, 1});
}

// Takes what follows the mark off a path.
std::string TakeAfter(std::string& path, char mark) {
  size_t at = path.find(mark);
  if (at == path.npos) return {};
  std::string rest = path.substr(at + 1);
  path.resize(at);
  return rest;
}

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
    Texture& texture = *atlas->sprites[0]->texture;
    texture.NeedPixels();
    picture = {texture.width, texture.height, texture.pixels};
    for (uint32_t& pixel : picture.pixels)
      pixel += (255 - (pixel >> 24)) / 2 * 0x010101, pixel |= 0xff000000;  // on grey
  } else {
    // SIZE=1: as large as in the game. CELL: world units for each thing.
    float size = Setting("SIZE", 2) * kUnit, cell = Setting("CELL", 2.25f);
    int things = count - 3, columns = std::min(things, int(Setting("COLUMNS", 3)));
    int rows = (things + columns - 1) / columns;
    for (int i = 0; i < things; ++i) {
      std::string path = arguments[i + 3];
      std::string scale = TakeAfter(path, '*'), clan = TakeAfter(path, '@');
      Object* object = Show(path);
      if (!object) return std::fprintf(stderr, "nothing is called %s\n", arguments[i + 3]), 1;
      object->SetPosition({(float(i % columns) - float(columns - 1) / 2) * cell, 0,
                           (float(rows - 1) / 2 - float(i / columns)) * cell * 1.23f - 0.6f});
      object->SetEuler({0, Setting("TURN", 180), 0});
      if (!scale.empty()) object->SetLocalScale(object->LocalScale() * float(std::atof(scale.c_str())));
      auto bodies = object->GetAllBelow<MeshRenderer>();
      if (bodies.empty()) continue;
      Material& look = bodies[0]->OwnMaterial();
      look.SetFloat("_Factor", 720 / (cell * kUnit * float(columns)));  // outlines as thick as in the game
      if (!clan.empty()) look.texture = Resources::Get().Load<Texture>("Game/ModelsTexture/" + clan);
    }
    Object& eye = Object::Make("Camera");
    Camera& camera = eye.Add<Camera>();
    camera.background = kMeadow;
    camera.size = float(rows) * cell / 2;
    int width = int(float(columns) * cell * size), height = int(float(rows) * cell * size);
    eye.SetEuler({55, 0, 0});
    eye.SetPosition(eye.Forward() * -30);
    // CLIP=Run AT=0.2 shows them that far into a clip.
    if (const char* clip = std::getenv("CLIP")) {
      for (ClipPlayer* player : Scene::Get().FindComponents<ClipPlayer>()) {
        if (!player->clips) continue;
        for (auto& one : player->clips->clips) {
          if (one->Name() == clip) player->first = clip;
        }
      }
    }
    // GROUND=Ground/Snow: on that floor.
    if (const char* ground = std::getenv("GROUND")) {
      Object& floor = Object::Make("Ground");
      floor.SetEuler({90, 0, 0});
      auto& sprite = floor.Add<SpriteRenderer>();
      sprite.size = {float(columns) * cell, float(columns) * cell * 2};
      sprite.SetSharedMaterial(Resources::Get().Load<Material>(ground));
      sprite.sorting = "MapBG";
    }
    bool black = Setting("BLACK", 0) != 0;
    if (black) {
      for (MeshRenderer* renderer : Scene::Get().FindComponents<MeshRenderer>()) renderer->castsShadow = false;
    }
    for (int i = 0; i <= int(Setting("AT", 0) * 60); ++i) engine.Frame();
    picture = Graphics::Get().TakePicture(width, height);
    const auto& figures = Graphics::Get().LastPicture();
    std::printf("%d draw calls, %d triangles\n", figures.drawCalls, figures.triangles);
    if (black) Blacken(picture);
  }
  return Save(arguments[2], picture);
}
