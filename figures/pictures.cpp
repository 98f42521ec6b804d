// Figures of what is drawn: a full fight, as the game's budget counts it.
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "figures/figures.h"

using namespace engine;

namespace {

// Null when the template cannot be loaded; the scene then simply lacks that object, and who uses
// the result has to check it.
Object* Place(const char* path, Vec3 at, float yaw) {
  auto made = Resources::Get().Load<Template>(path);
  if (!made) return nullptr;
  Object& object = made->Instantiate();
  object.SetPosition(at);
  object.SetEuler({0, yaw, 0});
  return &object;
}

// The hero, 40 monsters, 300 bullets, 20 effects.
void AddFight() {
  Object& eye = Object::Make("Camera");
  eye.SetEuler({55, 0, 0});
  // Thirty back along its own view, so it looks at the origin. The angles must be set before, as
  // Forward depends on them.
  eye.SetPosition(eye.Forward() * -30);
  Camera& camera = eye.Add<Camera>();
  camera.size = 10.5f;
  auto& floor = Object::Make("Floor").Add<SpriteRenderer>();
  floor.sorting = "MapBG";
  floor.facing = Facing::Floor;
  floor.size = {30, 40};
  floor.colour = Colour::Hex(0xcfe3b4);

  auto at = [](int i, int columns, float step) {
    // Columns are centred on x = 0, rows begin four steps before z = 0. With 6 columns and a step
    // of 1.7, entry 0 lands at x = -4.25, z = -6.8.
    return Vec3{(float(i % columns) - float(columns - 1) / 2) * step, 0, (float(i / columns) - 4) * step};
  };
  Place("Body/Hero", {0, 0, -7}, 0);
  const char* monsters[] = {"Body/Bell", "Body/Bat", "Body/Totem"};
  for (int i = 0; i < 40; ++i) {
    Object* body = Place(monsters[i % 3], at(i, 6, 1.7f), float(i) * 37);
    // A smaller z gives a higher order: -6.8 becomes 5, and 3.4 becomes -5.
    if (body) body->Get<MeshRenderer>()->order = int(-body->Position().z - 1.666f);
  }
  for (int i = 0; i < 300; ++i) {
    Place(i % 2 ? "Effect/EnemyShot" : "Effect/HeroShot", at(i, 20, 0.55f) + Vec3{0, 0.4f, 0}, float(i) * 11);
  }
  const char* effects[] = {"Effect/Fire", "Effect/Rise", "Effect/Smoke", "Effect/Hit"};
  for (int i = 0; i < 20; ++i) Place(effects[i % 4], at(i, 5, 2), 0);
}

}  // namespace

// Builds the scene, lets it run ten frames and then draws it again and again without stepping it,
// so that only the picture is timed. The first picture stays outside the timing: it shows whether
// anything can be drawn at all, and its draw calls are the ones printed. An empty one ends the
// figures here.
void PictureFigures() {
  EngineOptions options;
  options.content = Resources::UsualFolder();
  Engine engine(options);
  AddFight();
  for (int i = 0; i < 10; ++i) engine.Frame();
  if (TakePicture(720, 1280).pixels.empty()) return;
  Print("fight_draw_calls", Graphics::Get().LastPicture().drawCalls, "calls");
  Print("fight_picture_ms", BestMs(20, [] { TakePicture(720, 1280); }), "ms");
}
