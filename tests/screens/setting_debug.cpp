// The joystick is tuned while the game runs.
#include "core/setting_debug.h"
#include "engine/scene.h"
#include "engine/ui/text.h"
#include "tests/harness/game.h"
#include "tests/harness/yard.h"
#include "ui/scroll_circle.h"

using namespace engine;

namespace {

// Drags the sliders of the tuning window and looks at what the joystick then does. The constructor
// opens the yard and from there the window. Drag() moves a handle, Shown() reads the number
// written on it, and Stick() measures the joystick on the screen, so the tests can compare the
// text, the stored value and the effect.
struct TuningTest : GameTest {
  TuningTest() {
    play.Frames(2);
    OpenYard();
    play.Frames(2);
    OpenWindow();
  }
  void OpenWindow() {
    EXPECT_TRUE(play.Tap("Open"));
    play.Frames(30);
    EXPECT_TRUE(play.Tap("TuneStick"));
    play.Frames(30);
  }
  static Object& Of(const std::string& path) {
    Object* found = Scene::Get().Find("SettingDebugUIPanel/offset/Scroll View/Viewport/Content/" + path);
    return found ? *found : Object::Make("missing");
  }
  static std::string Shown(const std::string& key) {
    return Of(key + "/Slider/Handle Slide Area/Handle/Text").Get<Text>()->GetText();
  }
  // A finger takes the handle to this part of its way.
  void Drag(const std::string& key, float part) {
    Rect way = Of(key + "/Slider/Handle Slide Area").GetRect()->WorldRect();
    Vec2 handle = Of(key + "/Slider/Handle Slide Area/Handle").GetRect()->WorldRect().Centre();
    play.Slide(handle, {way.x + way.width * part, handle.y}, 5);
  }
  // How far the knob goes, and how large it and its ring are.
  Vec3 Stick() {
    Object* base = Scene::Get().Find("Area/panel/bg");
    float from = base->Find("touch")->LocalPosition().x;
    // The last argument keeps the finger down, because the knob has to be measured while it is
    // held. LetGo() ends the touch afterwards.
    play.Slide({360, 300}, {700, 300}, 4, false);
    Vec3 seen{base->Find("touch")->LocalPosition().x - from, base->Find("touch")->LocalScale().x,
              base->Find("bgParent/bg/bg")->LocalScale().x};
    play.LetGo();
    play.Frames(2);
    return seen;
  }
};

TEST_F(TuningTest, SlidersChangeTheStickOfTheRunningGame) {
  EXPECT_EQ(Shown("DoubleClick"), "0.3");
  EXPECT_EQ(Shown("AbsorbDelay"), "300");
  // The slider shows 300 while the stored value is still 0, so opening the window must not write
  // anything.
  EXPECT_EQ(SettingDebug::AbsorbDelay(), 0) << "looking at it stores nothing";
  Vec3 before = Stick();
  Drag("JoyScaleBG", 1);
  Drag("JoyRadius", 1);
  EXPECT_EQ(Shown("JoyRadius"), "150");
  EXPECT_EQ(SettingDebug::JoyRadius(), 150);
  Vec3 after = Stick();
  // A radius of 150 makes the way 1.5 times as long and the larger ring another 1.3 times, 1.95
  // together.
  EXPECT_NEAR(after.x, before.x * 1.5f * 1.3f, 0.5f);
  EXPECT_FLOAT_EQ(after.z, 1.3f);

  Drag("AbsorbDelay", 0.5f);
  EXPECT_EQ(SettingDebug::AbsorbDelay(), 500);
  Drag("DoubleClick", 0.37f);
  EXPECT_EQ(Shown("DoubleClick"), "0.21");
  // Kept as the very text that stands on the handle.
  EXPECT_EQ(SettingDebug::GetValue("DoubleClick", ""), "0.21");

  EXPECT_TRUE(play.Tap("Button_Close"));
  play.Frames(2);
  EXPECT_FALSE(play.Tap("Button_Close"));
  // Opened anew, the sliders have to start from the stored values and leave them as they are.
  OpenWindow();
  EXPECT_EQ(Shown("JoyRadius"), "150");
  EXPECT_EQ(SettingDebug::JoyRadius(), 150);
}

}  // namespace
