#include "app/demo.h"

#include <cstdio>

#include "ads/local_ads.h"
#include "app/driver.h"
#include "engine/files.h"
#include "engine/graphics/graphics.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "engine/screen.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

class Demo {
 public:
  Demo(const EngineOptions& options, std::string folder) : play(options, Game::Opening::Shown), folder_(std::move(folder)) {}

  Driver play;

  void Expect(bool good, const std::string& otherwise) {
    if (good) return;
    std::printf("FAILED: %s\n", otherwise.c_str());
    good_ = false;
  }
  void Show(const std::string& name) {
    Picture picture = play.TakePicture();
    std::string file = folder_ + "/" + name + ".png";
    if (picture.pixels.empty()) return Expect(false, "no picture can be drawn here");
    if (std::error_code fault = WriteFile(file, ToPng(picture))) Expect(false, file + ": " + fault.message());
    std::printf("%s (%d draw calls)\n", file.c_str(), Graphics::Get().LastPicture().drawCalls);
  }
  bool End() {
    for (const std::string& fault : play.TakeFaults()) Expect(false, fault);
    return good_;
  }

 private:
  std::string folder_;
  bool good_ = true;
};

// The same on a narrow and on a wide screen.
void ShowOtherShapes(Demo& demo, const std::string& name) {
  struct Shape {
    int width, height;
    const char* name;
  };
  for (Shape shape : {Shape{1080, 2340, "_tall"}, Shape{1536, 2048, "_wide"}}) {
    Screen::Get().Resize(shape.width, shape.height);
    demo.play.Frames(2);
    demo.Show(name + shape.name);
  }
  Screen::Get().Resize(720, 1280);
  demo.play.Frames(2);
}

void ShowOpening(Demo& demo) {
  Driver& play = demo.play;
  play.Frames(120);
  demo.Show("film");
  demo.Expect(play.Tap("Button_Skip"), "nobody can leave the film");
  play.Frames(2);
  WindowUI::ShowWindow(WindowID_Login);  // as every later start begins
  play.Frames(10);
  demo.Show("title");
  demo.Expect(play.Until(90, [] { return !WindowUI::IsWindowOpened(WindowID_Login); }), "the title stays");
  std::printf("the film and the title lead into the main window\n");
}

void ShowLanguages(Demo& demo) {
  Driver& play = demo.play;
  demo.Expect(play.Tap("Button_Language"), "nobody can choose a language");
  play.Frames(30);
  demo.Show("languages");
  demo.Expect(play.Tap("Button_Close"), "nobody can close the languages");
  play.Frames(2);
}

void ShowStart(Demo& demo) {
  Driver& play = demo.play;
  play.Frames(150);  // a back key in the first two seconds ends the game at once
  demo.Show("start");
  ShowOtherShapes(demo, "start");
  Input::Get().KeyDown(Key::Back);
  play.Frames(2);
  demo.Show("start_leave");
  demo.Expect(play.Tap("Play"), "nobody can press the button");
  std::printf("the main window: its button opens the battle yard\n");
}

void ShowBattle(Demo& demo) {
  Driver& play = demo.play;
  play.Frames(60);
  demo.Show("battle");
  play.Slide({360, 300}, {290, 370}, 10, false);
  play.Frames(60);
  demo.Show("battle_walk");
  play.LetGo();
  demo.Expect(play.Tap("Open"), "nobody can open the panel");
  play.Frames(2);
  demo.Show("battle_panel");
  demo.Expect(play.Tap("Shot") && play.Tap("Burn"), "nobody can press the buttons");
  play.Tap("Open");
  play.Frames(8);
  demo.Show("battle_hits");
  play.Tap("Open");
  play.Frames(2);
  play.Tap("Hurt me");
  play.Tap("Open");
  play.Frames(6);
  demo.Show("battle_hurt");
  play.Tap("Open");
  play.Frames(2);
  play.Tap("Shield");
  play.Tap("Freeze");
  play.Tap("Open");
  play.Slide({360, 300}, {440, 350}, 10, false);
  play.Frames(50);
  demo.Show("battle_shield");
  play.LetGo();
  play.Tap("Open");
  play.Frames(40);
  play.Tap("Kill me");
  play.Frames(40);
  play.Tap("Kill me");
  play.Tap("Open");
  play.Frames(120);
  demo.Show("battle_dead");
  demo.Expect(play.Tap("Revive"), "the hero is not asked whether it stands up again");
  play.Frames(30);
  demo.Show("battle_revived");
  demo.Expect(play.Tap("Pause"), "nobody can pause");
  play.Frames(30);
  demo.Show("battle_paused");
  demo.Expect(play.Tap("Leave"), "nobody can leave");
  play.Frames(2);
  demo.Expect(play.Tap("Samples"), "nobody can see the samples");
  std::printf("the battle yard: the hero walks, monsters are hit, the hero dies and stands up again\n");
}

void ShowAdvertisement(Demo& demo) {
  Bridge::Get().Call(LocalAds::kClass, "ShowAd", {0, "{}"});
  demo.play.Frames(3 * 60);
  demo.Show("advertisement");
  demo.Expect(demo.play.Until(6 * 60, [] { return !Scene::Get().FindComponent<AdFilm>(); }), "the film has no end");
  std::printf("an advertisement is seen to its end\n");
}

void ShowYard(Demo& demo) {
  Driver& play = demo.play;
  play.Frames(30);
  demo.Show("yard");
  Object* hero = Scene::Get().Find("Hero");
  Vec3 start = hero ? hero->Position() : Vec3{};
  play.Slide({360, 250}, {430, 320}, 10, false);
  play.Frames(40);
  demo.Show("yard_walk");
  play.LetGo();
  demo.Expect(hero && (hero->Position() - start).Length() > 1, "the hero does not walk");
  demo.Expect(play.Tap("Open"), "nobody can open the panel");
  play.Frames(30);
  demo.Expect(play.Tap("Count"), "nobody can press the button");
  demo.Show("yard_panel");
  demo.Expect(play.Tap("Close"), "nobody can close the panel");
  std::printf("the yard: the hero walks, the panel opens and closes\n");
  ShowOtherShapes(demo, "yard");
}

}  // namespace

bool PlayDemo(EngineOptions options, const std::string& folder) {
  if (std::error_code fault = MakeFolders(folder)) {
    std::printf("%s: %s\n", folder.c_str(), fault.message().c_str());
    return false;
  }
  Demo demo(options, folder);
  ShowOpening(demo);
  ShowLanguages(demo);
  ShowStart(demo);
  ShowBattle(demo);
  ShowYard(demo);
  ShowAdvertisement(demo);
  return demo.End();
}
