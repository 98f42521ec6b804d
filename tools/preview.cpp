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
#include "engine/graphics/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/template.h"

using namespace engine;

namespace {

constexpr float kCell = 2.25f;        // world units for each thing
constexpr float kUnit = 720 / 6.75f;  // pixels of a world unit in the game
constexpr Colour kMeadow = Colour::Hex(0xcfe3b4);

float Setting(const char* name, float usual) {
  const char* text = std::getenv(name);
  return text ? float(std::atof(text)) : usual;
}

// A figure is to be known by its outline alone.
void Blacken(Picture& picture) {
  uint32_t ground = PackColour(kMeadow);
  for (uint32_t& pixel : picture.pixels) pixel = pixel == ground ? ground : PackColour({0, 0, 0, 1});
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
    const Texture& texture = *atlas->sprites[0]->texture;
    picture = {texture.width, texture.height, texture.pixels};
  } else {
    // SIZE=1: as large as in the game.
    float size = Setting("SIZE", 2) * kUnit;
    int things = count - 3, columns = std::min(things, int(Setting("COLUMNS", 3)));
    int rows = (things + columns - 1) / columns;
    for (int i = 0; i < things; ++i) {
      Object* object = Show(arguments[i + 3]);
      if (!object) return std::fprintf(stderr, "nothing is called %s\n", arguments[i + 3]), 1;
      object->SetPosition({(float(i % columns) - float(columns - 1) / 2) * kCell, 0,
                           (float(rows - 1) / 2 - float(i / columns)) * kCell * 1.23f - 0.6f});
      object->SetEuler({0, Setting("TURN", 180), 0});
      auto bodies = object->GetAllBelow<MeshRenderer>();
      if (bodies.empty()) continue;
      Material& look = bodies[0]->OwnMaterial();
      look.SetFloat("_Factor", 3 / float(columns));  // outlines as thick as in the game
      // PAINT=moss: in the colours of that clan.
      const char* clan = std::getenv("PAINT");
      if (clan) look.texture = Resources::Get().Load<Texture>(std::string("Game/ModelsTexture/") + clan);
    }
    Object& eye = Object::Make("Camera");
    Camera& camera = eye.Add<Camera>();
    camera.background = kMeadow;
    camera.size = float(rows) * kCell / 2;
    int width = int(float(columns) * kCell * size), height = int(float(rows) * kCell * size);
    eye.SetEuler({55, 0, 0});
    eye.SetPosition(eye.Forward() * -30);
    // CLIP=Run AT=0.2 shows them that far into a clip.
    if (const char* clip = std::getenv("CLIP")) {
      for (ClipPlayer* player : Scene::Get().FindComponents<ClipPlayer>()) player->first = clip;
    }
    // GROUND=Ground/Snow: on that floor.
    if (const char* ground = std::getenv("GROUND")) {
      Object& floor = Object::Make("Ground");
      floor.SetEuler({90, 0, 0});
      auto& sprite = floor.Add<SpriteRenderer>();
      sprite.size = {float(columns) * kCell, float(columns) * kCell * 2};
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
  if (auto fault = WriteFile(arguments[2], ToPng(picture))) {
    return std::fprintf(stderr, "%s: %s\n", arguments[2], fault.message().c_str()), 1;
  }
  return 0;
}
