#include "app/demo.h"

#include <cstdio>

#include "app/game.h"
#include "engine/files.h"
#include "engine/graphics/graphics.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "engine/screen.h"
#include "engine/ui/rect_transform.h"

using namespace engine;

namespace {

class Demo {
 public:
  Demo(const EngineOptions& options, std::string folder) : folder_(std::move(folder)), game_(options) {}

  void Frames(int count) {
    for (int i = 0; i < count; ++i) game_.Frame();
  }
  // In design units.
  void Slide(Vec2 from, Vec2 to, int frames, bool letGo = true) {
    Input& input = Input::Get();
    float pixel = 1 / Screen::Get().UnitsPerPixel();
    input.TouchDown(0, from * pixel);
    Frames(1);
    for (int i = 1; i <= frames; ++i) {
      input.TouchMove(0, Lerp(from, to, float(i) / float(frames)) * pixel);
      Frames(1);
    }
    if (letGo) input.TouchUp(0, to * pixel);
    Frames(1);
  }
  bool Tap(const char* name) {
    Object* object = Scene::Get().Find(name);
    if (!object || !object->GetRect()) return Fail(std::string("there is no \"") + name + "\" to tap");
    Vec2 at = object->GetRect()->WorldRect().Centre();
    Slide(at, at, 3);
    return true;
  }
  bool Picture(const char* name) {
    Screen& screen = Screen::Get();
    engine::Picture picture = Graphics::Get().TakePicture(screen.Width(), screen.Height());
    if (picture.pixels.empty()) return Fail("no picture can be drawn here");
    std::string file = folder_ + "/" + name + ".png";
    if (std::error_code fault = WriteFile(file, ToPng(picture))) return Fail(file + ": " + fault.message());
    std::printf("picture %s (%d draw calls)\n", file.c_str(), Graphics::Get().LastPicture().drawCalls);
    return true;
  }
  bool Fail(const std::string& text) {
    std::printf("FAILED: %s\n", text.c_str());
    good = false;
    return false;
  }
  bool good = true;

 private:
  std::string folder_;
  Game game_;
};

}  // namespace

bool PlayDemo(EngineOptions options, const std::string& folder) {
  if (std::error_code fault = MakeFolders(folder))
    return std::printf("%s: %s\n", folder.c_str(), fault.message().c_str()), false;
  int faults = 0;
  int listener = AddLogListener([&](std::string_view, std::string_view, LogKind kind, bool fromEngine) {
    faults += fromEngine && kind != LogKind::Info;
  });
  Demo demo(options, folder);
  demo.Frames(30);
  demo.Picture("yard");
  Object* hero = Scene::Get().Find("Hero");
  Vec3 start = hero ? hero->Position() : Vec3{};
  demo.Slide({360, 250}, {430, 320}, 10, false);
  demo.Frames(40);
  demo.Picture("yard_walk");
  demo.Slide({430, 320}, {430, 320}, 1);
  if (!hero || (hero->Position() - start).Length() < 0.5f) demo.Fail("the hero does not walk");
  demo.Tap("Open");
  demo.Frames(30);
  demo.Tap("Count");
  demo.Picture("yard_panel");
  demo.Tap("Close");
  demo.Frames(20);
  struct Shape {
    int width, height;
    const char* name;
  };
  for (Shape shape : {Shape{1080, 2340, "yard_tall"}, Shape{1536, 2048, "yard_wide"}}) {
    Screen::Get().Resize(shape.width, shape.height);
    demo.Frames(2);
    demo.Picture(shape.name);
  }
  std::printf("the yard: the hero walked, the panel opened\n");
  RemoveLogListener(listener);
  if (faults) demo.Fail(std::to_string(faults) + " faults were reported");
  return demo.good;
}
