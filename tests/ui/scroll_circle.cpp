/*
 * Plays touches on an on-screen joystick and checks what it reports and where its ring and knob
 * lie. The fixture builds the stick's objects and sets three static callbacks, which add a line to
 * the story and keep the last JoyData. A test moves fingers through input, lets a frame run so
 * that the stick notices, and reads the story with Told(), which also empties it. Double taps, the
 * mask of the super skill, JoyData's own turning and DragRound are checked as well.
 */
#include "ui/scroll_circle.h"

#include "core/ask.h"
#include "core/setting_debug.h"
#include "engine/screen.h"
#include "engine/settings.h"
#include "tests/harness/interface.h"
#include "ui/drag_round.h"

using engine::Object;
using engine::Vec3;

namespace {

// A ring 200 wide with a knob of 60, both at rest 400 below the middle.
class JoystickTest : public InterfaceTest {
 protected:
  JoystickTest() { Make(); }
  // The callbacks are static and hold this, so they would outlive the fixture and write into a
  // destroyed one.
  ~JoystickTest() {
    ScrollCircle::On_JoyTouchStart.Clear();
    ScrollCircle::On_JoyTouching.Clear();
    ScrollCircle::On_JoyTouchEnd.Clear();
    ScrollCircle::OnDoubleClick = nullptr;
  }
  engine::RectTransform& Centred(const char* name, Object& parent, float size) {
    auto& rect = Object::Make(name, &parent).Add<engine::RectTransform>();
    rect.SetSize({size, size});
    return rect;
  }
  // The stick is handed none of these parts, so the tree with its names has to stand before
  // ScrollCircle is added.
  void Make() {
    Object& area = Box("stick", Box("holder", root, {0, 0, 720, 1280}), {0, 0, 720, 1280});
    base = &Centred("bg", Centred("panel", area, 100).GetObject(), 200).GetObject();
    base->SetLocalPosition({0, -400, 0});
    Object& ringParent = Centred("bgParent", *base, 200).GetObject();
    Centred("bg", Centred("bg", ringParent, 200).GetObject(), 200);
    arrow = &Centred("direction", ringParent, 200).GetObject();
    knob = &Centred("touch", *base, 60).GetObject();
    knob->Add<engine::Image>();
    stick = &area.Add<ScrollCircle>();
    ScrollCircle::On_JoyTouchStart = [this](const JoyData& data) { Tell("start", data); };
    ScrollCircle::On_JoyTouching = [this](const JoyData& data) { Tell("touching", data); };
    ScrollCircle::On_JoyTouchEnd = [this](const JoyData& data) { Tell("end", data); };
  }
  void Tell(const char* what, const JoyData& data) {
    last = data;
    char line[80];
    std::snprintf(line, sizeof(line), "%s %g %g; ", what, data.angle, data.length);
    story += line;
  }
  std::string Told() { return std::exchange(story, {}); }

  Object *base, *knob, *arrow;
  ScrollCircle* stick;
  JoyData last;
  std::string story;
};

TEST_F(JoystickTest, ComesToTheFingerAndGoesBack) {
  input.TouchDown(0, {200, 300});
  engine.Frame();
  EXPECT_EQ(Told(), "start 90 0; ");
  EXPECT_EQ(last.name, "MoveJoy");
  EXPECT_EQ(last.action, "Run");
  // The finger's 200, 300 counted from the middle of 720 by 1280 is -160, -340.
  EXPECT_EQ(base->LocalPosition(), (Vec3{-160, -340, 0}));
  EXPECT_FLOAT_EQ(knob->Get<engine::Image>()->GetColour().a, 0.4f) << "what lies below is seen";
  input.TouchUp(0, {200, 300});
  engine.Frame();
  EXPECT_EQ(Told(), "end 90 0; ");
  EXPECT_EQ(base->LocalPosition(), (Vec3{0, -400, 0}));

  engine::Screen::Get().Resize(1080, 2340);
  input.TouchDown(0, {900, 300});
  engine.Frame();
  // The screen's 1080 is 1.5 times the layout's 720, so 900, 300 on it becomes 600, 200.
  EXPECT_NEAR(base->Position().x, 600, 0.01) << "below the finger on screens of every shape";
  EXPECT_NEAR(base->Position().y, 200, 0.01);
}

TEST_F(JoystickTest, TheHeadingFollowsTheFinger) {
  // Angles run clockwise from straight up. z is stretched by 1.23 before the angle is taken: for
  // 50, 50 the parts are 0.7071 and 0.7071 * 1.23 = 0.8697, which makes 39.11 and not 45.
  struct {
    float x, y;
    Vec3 direction;
    float angle;
  } cases[] = {{0, 50, {0, 0, 1.23f}, 0},
               {50, 0, {1, 0, 0}, 90},
               {0, -50, {0, 0, -1.23f}, 180},
               {-50, 0, {-1, 0, 0}, 270},
               {50, 50, {0.7071f, 0, 0.8697f}, 39.11f}};
  for (auto& one : cases) {
    Slide({300, 500}, {300 + one.x, 500 + one.y}, 3);
    EXPECT_NEAR((last.direction - one.direction).Length(), 0, 1e-4) << one.angle;
    EXPECT_EQ(last.angle, one.angle);
  }
  Slide({300, 500}, {300, 800}, 3, false);
  EXPECT_EQ(last.length, 100) << "no further than the ring";
  EXPECT_EQ(knob->LocalPosition(), (Vec3{0, 70, 0})) << "the knob stays inside";
  EXPECT_EQ(arrow->LocalEuler().z, 0);
  // 50 percent of 80 makes 40. The finger then moves by 1, because one at rest tells nothing.
  engine::Settings::Get().SetText("JoyScaleBG", "50");
  SettingDebug::SetValue("JoyRadius", "80");
  input.TouchMove(0, {300, 801});
  engine.Frame();
  EXPECT_FLOAT_EQ(last.length, 40) << "tuned while it is held";
  SettingDebug::OnValueChange = nullptr;
}

TEST_F(JoystickTest, OneFingerOwnsIt) {
  input.TouchDown(1, {200, 300});
  input.TouchDown(2, {400, 300});
  engine.Frame();
  input.TouchMove(2, {500, 300});
  engine.Frame();
  input.TouchUp(2, {500, 300});
  engine.Frame();
  EXPECT_EQ(Told(), "start 90 0; ");
  // Switched off and on below the finger: it goes on as if nothing had been, even when it is held quite still.
  stick->SetEnabled(false);
  input.TouchMove(1, {230, 300});
  engine.Frame();
  EXPECT_EQ(Told(), "");
  stick->SetEnabled(true);
  engine.Frame();
  // Distances still count from the first touch at 200, 300, not from where the finger was found
  // again: 30 to the right here, 40 up further below.
  EXPECT_EQ(Told(), "touching 90 30; ");
  engine.Frame();
  EXPECT_EQ(Told(), "") << "only movements are told";
  stick->SetEnabled(false);
  engine.Frame();
  stick->SetEnabled(true);
  input.TouchMove(1, {200, 340});
  engine.Frame();
  EXPECT_EQ(Told(), "touching 0 40; ");
  // Left while it was off: it lies where it rests.
  stick->SetEnabled(false);
  input.TouchUp(1, {200, 340});
  engine.Frame();
  stick->SetEnabled(true);
  engine.Frame();
  // No end is told for a finger lifted while the stick was off, so a listener cannot count on one
  // for every start.
  EXPECT_EQ(Told(), "");
  EXPECT_EQ(base->LocalPosition(), (Vec3{0, -400, 0}));
}

TEST_F(JoystickTest, TwoQuickTapsInDoubleTapMode) {
  struct : core::Answers<ui::Battle> {
    bool HasSelf() const override { return true; }
    void PlayTouchEffect(std::string_view, Vec3 at) override { effects.push_back(at.x); }
    std::vector<float> effects;
  } battle;
  int doubles = 0;
  ScrollCircle::OnDoubleClick = [&] { ++doubles; };
  Frames(30);
  Tap({100, 100});
  Frames(20);
  Tap({100, 100});
  EXPECT_EQ(doubles, 0) << "too slow";
  // A press pairs with the one before it if that was recent and not yet used: the second tap with
  // the third, the fourth with the slide.
  Tap({120, 100});
  EXPECT_EQ(doubles, 1);
  Tap({100, 100});
  EXPECT_EQ(doubles, 1) << "a third tap begins anew";
  Slide({100, 100}, {200, 100}, 2);
  EXPECT_EQ(doubles, 2);
  EXPECT_EQ(battle.effects, (std::vector<float>{100, 100, 120, 100, 100}));
  EXPECT_EQ(last.angle, 90) << "dragging still steers";
}

class Skill : public ui::ShownSuperSkill {
 public:
  int SkillID() const override { return 1004; }
  float RemainTime() const override { return 2; }
  float CD() const override { return 8; }
};
TEST_F(JoystickTest, ShowsWhatTheSuperSkillStillHasToWait) {
  stick->Image_Super = Box("icon", root, {}).Get<engine::Image>();
  stick->Image_Mask = Box("mask", root, {}).Get<engine::Image>();
  auto skill = engine::MakeOwn<Skill>();
  ScrollCircle::SuperSkillBase = skill.get();
  engine.Frame();
  // With 2 of 8 remaining the mask is filled to 1 - 2 / 8.
  EXPECT_EQ(stick->Image_Mask->FillAmount(), 0.75f);
}

TEST(JoyData, Turns) {
  JoyData data;
  data.UpdateDirectionByAngle(90);
  EXPECT_NEAR(data.direction.x, 1, 1e-6);
  EXPECT_EQ(data.MoveDirection(), data.direction);
  // 350 + 180 comes round to 170. The angle is set by hand while direction still points to 90, so
  // the -1 shows that Revert turns direction itself instead of working it out from the angle.
  data.angle = 350;
  data.Revert();
  EXPECT_EQ(data.angle, 170);
  EXPECT_NEAR(data.direction.x, -1, 1e-6);
  data._moveDirection = {0, 0, 2};
  EXPECT_EQ(data.MoveDirection().z, 2);
}

TEST_F(InterfaceTest, ABodyTurnsUnderTheFinger) {
  Object& area = Box("area", root, {0, 0, 300, 300});
  Object& body = Object::Make("body");
  area.Add<DragRound>().obj = &body;
  Slide({100, 100}, {140, 100}, 2, false);
  // Without the tag a drag leaves the body alone. The finger is still down here and has to be
  // lifted before the next slide.
  EXPECT_EQ(body.Euler().y, 0);
  input.TouchUp(0, {140, 100});
  engine.Frame();
  area.tag = "DragRound";
  Slide({100, 100}, {140, 100}, 2);
  // 40 to the right turn the body by -20, read back as 340.
  EXPECT_NEAR(body.Euler().y, 340, 0.01);
}

}  // namespace
