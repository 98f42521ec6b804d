/*
 * Plays a fixed script through the game, saves pictures on the way and reports whether everything
 * went as expected. PlayDemo owns one Demo, whose Driver holds the running game, and passes it to
 * the scenes in turn: opening, two runs, start, languages, advertisement. Each later scene starts
 * where the one before left the game, so their order matters. A failed expectation is printed and
 * remembered while the script goes on; Demo::End adds what the engine reported and gives the
 * verdict.
 */
#include "app/demo.h"

#include <cstdio>
#include <set>

#include "ads/local_ads.h"
#include "app/driver.h"
#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/run_doors.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/graphics/graphics.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "engine/screen.h"
#include "maps/room_map.h"
#include "screens/guide/guide_manager.h"
#include "ui/button_ctrl.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

class Demo {
 public:
  Demo(const EngineOptions& options, std::string folder)
      : play(options, Game::Opening::Shown), folder_(std::move(folder)) {}

  Driver play;

  // Prints a failure and goes on, so one run of the script can show several. Once false, good_
  // stays false.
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

// Presses the way out of whatever is open, else whatever can be pressed.
bool Leave(Driver& play) {
  // Collected before any tap: a tap plays frames, which may change the scene while ForEachActive
  // walks it. A Ref whose object has gone in the meantime is empty and gets skipped.
  std::vector<Ref<Object>> buttons;
  Scene::Get().ForEachActive([&](Component& one) {
    if (dynamic_cast<ButtonCtrl*>(&one)) buttons.push_back(&one.GetObject());
  });
  for (const char* close : {"Close", "close", ""}) {
    auto pressed = [&](auto& one) { return one && one->name.find(close) != std::string::npos && play.Tap(*one); };
    if (std::any_of(buttons.begin(), buttons.end(), pressed)) return true;
  }
  return false;
}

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
  std::printf("the film leads into the first run\n");
}

void ShowLanguages(Demo& demo) {
  Driver& play = demo.play;
  demo.Expect(play.Tap("Button_Set"), "nobody can open the settings");
  play.Frames(60);
  demo.Show("settings");
  demo.Expect(play.Tap("Button_Language"), "nobody can choose a language");
  play.Frames(30);
  demo.Show("languages");
  demo.Expect(Leave(play), "nobody can close the languages");
  play.Frames(30);
  demo.Expect(Leave(play), "nobody can close the settings");
  play.Frames(2);
}

void ShowStart(Demo& demo) {
  Driver& play = demo.play;
  play.Frames(150);  // a back key in the first two seconds ends the game at once
  demo.Show("start");
  ShowOtherShapes(demo, "start");
  // One press brings only the hint; a second within two seconds would make GameLauncher quit the
  // game.
  Input::Get().KeyDown(Key::Back);
  play.Frames(2);
  demo.Show("start_leave");
}

bool Shown(const char* name) {
  Object* object = Scene::Get().Find(name);
  return object && object->Active();
}

// Round the stones, as a thumb steers.
bool WalkTo(Driver& play, Vec3 place, int frames, const std::function<bool()>& there) {
  constexpr Vec2 kStick{360, 300};
  constexpr float kPull = 80;
  play.Slide(kStick, kStick + Vec2{0, 20}, 2, false);
  for (; frames > 0 && !there() && GameLogic::Self(); --frames) {
    Vec3 from = GameLogic::Self()->position();
    auto cells = GameLogic::Map().FindingPath(from, place);
    // Heads for the second cell of the path; with fewer than two cells, straight for the place.
    Vec3 next =
        cells.size() > 1 ? GameLogic::Map().GetWorldPosition(cells[cells.size() > 2 ? 1 : cells.size() - 1]) : place;
    // Ground x and z become right and up on the screen: walking along +x puts the finger at (440,
    // 300), 80 units from the stick's middle.
    Vec3 way = (next - from).Normalized();
    play.Drag(kStick + Vec2{way.x, way.z} * kPull);
  }
  play.LetGo();
  return there();
}

bool RunBegun() { return GameLogic::Self() && !WindowUI::IsWindowOpened(WindowID_BattleLoad); }

// A run: its first rooms, the hero fighting by itself, the pause, and home.
class ShownRun {
 public:
  ShownRun(Demo& demo, std::string name) : demo_(demo), play_(demo.play), name_(std::move(name)) {}

  void Show() {
    demo_.Expect(play_.Until(600, RunBegun), "no run begins");
    play_.Frames(150);
    demo_.Show(name_);
    // The first room that is not reached or not won ends the loop; the way home is taken all the
    // same.
    for (int room = 1; room <= 3 && Enter(room) && Fight(room); ++room) {
      play_.Frames(150);
      Answer();
    }
    Answer();
    GoHome();
  }

 private:
  // Also true while no enemy has appeared yet, so Fight lets 90 frames pass before it asks.
  static bool Won() { return GameLogic::Release()->Entity().GetActiveEntityCount() == 0; }

  // Whoever asks or offers something pauses the fight: a skill is chosen, everything else is left.
  void Answer() {
    // At most 60 rounds, so an offer that cannot be closed does not hold up the script forever.
    // The loading window is no offer; RunBegun waits for its end.
    for (int tries = 0; tries < 60 && GameLogic::Paused() && !WindowUI::IsWindowOpened(WindowID_BattleLoad); ++tries) {
      bool skills = WindowUI::IsWindowOpened(WindowID_ChooseSkill);
      play_.Frames(skills ? 150 : 30);
      std::string what = skills                    ? "skills"
                         : Shown("tipStartText")   ? "boss"
                         : Shown("StartTalkPanel") ? "talk"
                                                   : "offer";
      // insert tells whether the kind is new, so each kind is pictured once in a run.
      if (seen_.insert(what).second) demo_.Show(name_ + "_" + what);
      if (skills && play_.Tap("Column1")) continue;
      if (Shown("changeGuide1") && play_.Tap("Button_SuperSkill")) continue;
      Leave(play_);
    }
  }

  bool Enter(int room) {
    constexpr Vec3 kDoor{0, 0, 40};
    bool entered = false;
    for (int tries = 0; tries < 6 && !entered; ++tries) {  // somebody on the way may offer something
      entered = WalkTo(play_, kDoor, 300, [room] { return BattleModuleData::Get().GetCurrentRoomID() >= room; });
      Answer();
    }
    demo_.Expect(entered, "the door to room " + std::to_string(room) + " is not reached");
    return entered;
  }

  bool Fight(int room) {
    constexpr int kHeated = 200;  // frames after which there is something to see
    play_.Until(300, RunBegun);
    play_.Frames(90);
    demo_.Show(name_ + std::to_string(room));
    int frames = 0;
    while (!Won() && frames < 60 * 60) {  // it shoots while it stands; now and then it goes nearer
      for (int i = 0; i < 150 && !Won(); ++i, ++frames) {
        play_.Frames(1), Answer();
        // Standing turns of 150 frames and walks of 40 add up: the first turn covers 0 to 149, the
        // second 190 to 339, so 200 falls into a standing turn. A fight won earlier gets no such
        // picture.
        if (frames == kHeated) demo_.Show(name_ + std::to_string(room) + "_fight");
      }
      EntityBase* enemy = GameLogic::Release()->Entity().GetNearTarget(*GameLogic::Self());
      if (!enemy || Won()) continue;
      constexpr int kNearer = 40;
      WalkTo(play_, enemy->position(), kNearer, [] { return false; });
      frames += kNearer;
    }
    // Frames spent in Answer are not counted; 750 counted frames print as 12.5 s.
    std::printf("room %d: %.1f s, level %d, %lld health\n", room, float(frames) / 60,
                GameLogic::Self()->m_EntityData->Level, (long long)GameLogic::Self()->m_EntityData->CurrentHP);
    return Won();
  }

  // Nobody leaves the tutorial: from here on somebody else plays, who knows how to.
  void GoHome() {
    GuideManager::Get().bBattleNeedGuide = false;
    if (!play_.Tap("Button_Pause")) {  // the first run has none: who puts the game away finds it paused
      Device::Get().SetPaused(true);
      Device::Get().SetPaused(false);
    }
    play_.Frames(60);
    demo_.Show(name_ + "_pause");
    demo_.Expect(play_.Tap("Button_Home"), "nobody can leave");
    play_.Frames(40);
    demo_.Show(name_ + "_leave");
    demo_.Expect(play_.Tap("Button_Sure"), "nobody can agree");
    demo_.Expect(play_.Until(300, [] { return WindowUI::IsWindowOpened(WindowID_Main) && !GameLogic::InGame(); }),
                 "the run does not end");
    play_.Frames(60);
    demo_.Show("home");
  }

  Demo& demo_;
  Driver& play_;
  std::string name_;
  std::set<std::string> seen_;  // who asked
};

void ShowAdvertisement(Demo& demo) {
  // Goes straight to LocalAds through the bridge, so no screen has to offer a film first.
  Bridge::Get().Call(LocalAds::kClass, "ShowAd", {0, "{}"});
  demo.play.Frames(3 * 60);
  demo.Show("advertisement");
  demo.Expect(demo.play.Until(6 * 60, [] { return !AdFilm::Shown(); }), "the film has no end");
  std::printf("an advertisement is seen to its end\n");
}

}  // namespace

bool PlayDemo(EngineOptions options, const std::string& folder) {
  // Checked first, so that no game is started when the pictures have nowhere to go.
  if (std::error_code fault = MakeFolders(folder)) {
    std::printf("%s: %s\n", folder.c_str(), fault.message().c_str());
    return false;
  }
  Demo demo(options, folder);
  ShowOpening(demo);
  ShownRun(demo, "first").Show();
  demo.Expect(demo.play.BeginRun(), "no chapter can be played");
  ShownRun(demo, "run").Show();
  ShowStart(demo);
  ShowLanguages(demo);
  ShowAdvertisement(demo);
  // Asked while the game still lives; what is reported during its destruction comes too late to
  // count.
  return demo.End();
}
