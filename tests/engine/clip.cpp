/*
 * Checks motion that is read from XML and played on objects. ClipPlayer plays clips by name,
 * StateMachine picks states by their parameters, and both add their curves to the place where the
 * object rests. The tests load XML through Make or MakeSet, move time on with Run, and compare
 * position, scale and fields with what the curves say at that moment. The fixture keeps all log
 * messages, so a test can also demand silence or exact wording.
 */
#include "engine/clip.h"

#include "engine/clip_player.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/sequence.h"
#include "engine/state_machine.h"

namespace engine {
namespace {

// Has the two fields that pictures and groups have.
class Lantern : public Component {
 public:
  float alpha = 1;
  Colour colour{1, 1, 1, 1};
  void Fields(engine::Fields& f) { f(FIELDS(alpha, colour)); }
};

class ClipTest : public ::testing::Test {
 protected:
  void SetUp() override {
    listener_ = AddLogListener(
        [this](std::string_view text, std::string_view, LogKind, bool) { logged += std::string(text) + "\n"; });
  }
  void TearDown() override { RemoveLogListener(listener_); }

  template <class T>
  std::shared_ptr<T> Make(const std::string& element, const std::string& name, const std::string& xml) {
    Resources::Get().AddFile({name, element, xml, "motion.xml", 1});
    return Resources::Get().Load<T>(name);
  }
  std::shared_ptr<ClipSet> MakeSet(const std::string& clips) {
    // The running number gives each set a path of its own, so no test gets a set that was loaded
    // earlier.
    return Make<ClipSet>("clips", "Set" + std::to_string(++sets_), "<clips name=''>" + clips + "</clips>");
  }
  void Run(float seconds) {
    // Time passes in whole frames: Run(0.25f) is 15 of them. Rounding keeps float noise in the
    // product from adding or losing one, so Run(1 / 60.f) is exactly one frame.
    for (int i = 0; i < std::lround(seconds * 60); ++i) engine.Frame();
  }
  Engine engine{{}};
  Object& body = Object::Make("body");
  std::string logged;

 private:
  int listener_ = 0, sets_ = 0;
};

TEST_F(ClipTest, PlaysBothWaysAtItsSpeed) {
  ClipPlayer& player = body.Add<ClipPlayer>();
  // A key is time, value, slope in and slope out. Slopes of 1 make Walk an even move from 0 to 1
  // in one second, so x can be read off the time.
  player.clips = MakeSet("<clip name='Walk' x='0 0 1 1 | 1 1 1 1'/><clip name='Jump' y='0 0 | 0.2 1'/>");
  EXPECT_TRUE(player.Has("Walk"));
  EXPECT_FALSE(player.Has("Fly"));
  // An unknown clip is ignored without a message; the log is still empty at the end.
  player.Play("Fly");
  body.SetPosition({5, 0, 2});  // where it rests

  ClipState& walk = *player.GetState("Walk");
  // At speed 2, 0.25 seconds cover half the clip: 5 + 0.5. The next 0.2 lead to 0.9, so it still
  // runs, and 0.05 more reach the end at x = 6. Had the second Play started over, the clip would
  // not be finished by then.
  walk.speed = 2;
  player.Play("Walk");
  Run(0.25f);
  EXPECT_NEAR(body.Position().x, 5.5f, 1e-3f);
  player.Play("Walk");
  Run(0.2f);
  EXPECT_TRUE(player.Playing()) << "one that runs goes on";
  Run(0.05f);
  EXPECT_FALSE(player.Playing());
  EXPECT_NEAR(body.Position().x, 6, 1e-3f) << "and stays where it ended";

  walk.speed = -1;
  // Played backwards it has to begin at its end. Half a second later it is at 0.5, and after a
  // whole second back at the resting place.
  walk.time = walk.Length();
  player.Play("Walk");
  Run(0.5f);
  EXPECT_NEAR(body.Position().x, 5.5f, 1e-3f);
  Run(0.5f);
  EXPECT_FALSE(player.Playing());
  EXPECT_NEAR(body.Position().x, 5, 1e-3f);

  walk.speed = 1;
  player.Play("Walk");
  player.Play("Jump");
  Run(0.2f);
  EXPECT_NEAR(body.Position().x, 5, 1e-3f) << "of two in one frame the later wins";
  EXPECT_NEAR(body.Position().y, 1, 1e-3f);
  EXPECT_EQ(body.Position().z, 2);

  Clock::Get().SetTimeScale(0);
  player.Play("Walk");
  Run(0.2f);
  // With time standing still x may not move on; 0.02 leaves room for one frame's step of 1/60.
  EXPECT_NEAR(body.Position().x, 5, 0.02f);
  EXPECT_EQ(logged, "");
}

TEST_F(ClipTest, FadesFromOneIntoTheNext) {
  ClipPlayer& player = body.Add<ClipPlayer>();
  player.first = "Low";
  // Both curves are level, at -1 and 1, so the height shows the blend directly: halfway through
  // the fade it is 0. The second fade starts from that mixture and is complete after 0.1 seconds.
  player.clips = MakeSet("<clip name='Low' loop='true' y='0 -1 | 1 -1'/><clip name='High' loop='true' y='0 1 | 1 1'/>");
  Run(0.1f);
  EXPECT_NEAR(body.Position().y, -1, 1e-3f);
  player.CrossFade("High", 0.2f);
  Run(0.1f);
  EXPECT_NEAR(body.Position().y, 0, 1e-3f);
  player.CrossFade("Low", 0.1f);
  Run(0.1f);
  EXPECT_NEAR(body.Position().y, -1, 1e-3f);

  // Hidden it stops; shown again it begins anew.
  player.Play("High");
  body.SetActive(false);
  Run(0.1f);
  body.SetActive(true);
  Run(0.1f);
  // It begins with the clip named in first, not with High, which was playing when it was hidden.
  EXPECT_NEAR(body.Position().y, -1, 1e-3f);
}

TEST_F(ClipTest, MovesPartsAndFieldsAndSwitchesObjects) {
  Object& head = Object::Make("Head", &body);
  Object& hat = Object::Make("Hat", &head);
  // The resting values must be set before the clip plays, since its steps are relative to them.
  head.SetLocalPosition({0, 1, 0});
  head.SetLocalScale({2, 2, 2});
  Lantern& lantern = hat.Add<Lantern>();
  // The nods run side by side and add up to 30 degrees at their middle. The slope inf holds Hat
  // shown until 0.5 instead of fading. The body has no Tail, which is passed over without a
  // message.
  auto clip = Make<Clip>("clip", "Game/Nod", R"(<clip name="Game/Nod" scale="0 1 | 0.1 1.5">
      <nod part="Head" by="20" for="1"/>
      <nod part="Head" by="10" for="1"/>
      <squash part="Head" by="0.5" for="1"/>
      <part name="Hat" shown="0 1 0 inf | 0.5 0" alpha="0 1 | 0.5 0.25" Lantern.colour.g="0 1 | 0.5 0"/>
      <part name="Tail" x="0 0 | 1 1"/>
    </clip>)");
  ASSERT_TRUE(clip);
  EXPECT_EQ(clip->length, 1);
  ClipPlayer& player = body.Add<ClipPlayer>();
  player.AddClip(clip);
  // The clip is called Game/Nod; the last part of its path is enough to play it.
  player.Play("Nod");
  Run(0.3f);
  // The curve ends at 0.1 seconds and keeps its last value for the rest of the clip.
  EXPECT_EQ(body.LocalScale(), (Vec3{1.5f, 1.5f, 1.5f}));
  EXPECT_NEAR(head.LocalScale().y, 1, 1e-3f) << "half as high as at rest";
  // Squashing widens what it flattens: at half height, 2 * 0.5 = 1, the width grows by a quarter,
  // 2 * 1.25 = 2.5.
  EXPECT_NEAR(head.LocalScale().x, 2.5f, 1e-3f);
  EXPECT_TRUE(hat.Active());
  Run(0.2f);
  EXPECT_NEAR(head.LocalEuler().x, 30, 1e-2f) << "steps add up";
  EXPECT_EQ(head.LocalPosition(), (Vec3{0, 1, 0}));
  EXPECT_FALSE(hat.Active());
  // The fields follow their curves although the same clip has just hidden the object. The plain
  // name alpha finds the Lantern's field; colour.g is reached through the component's name and
  // leaves red and blue alone.
  EXPECT_EQ(lantern.alpha, 0.25f);
  EXPECT_EQ(lantern.colour, (Colour{1, 0, 1, 1}));
  Run(0.5f);
  EXPECT_NEAR(head.LocalScale().y, 2, 1e-3f);
  EXPECT_EQ(logged, "");
}

TEST_F(ClipTest, SeveralPlayersMoveOnePartTogether) {
  ClipPlayer& walk = body.Add<ClipPlayer>();
  walk.AddClip(Make<Clip>("clip", "Float", "<clip name='' loop='true' y='0 1 | 1 1'/>"));
  walk.Play("Float");
  StateMachine& jelly = body.Add<StateMachine>();
  jelly.SetController(Make<Controller>("controller", "Jelly", R"(<controller name="">
      <state name="Normal"/><state name="Hit" y="0 0 | 0.1 2 | 0.2 0.5"/></controller>)"));
  Run(0.1f);
  EXPECT_NEAR(body.Position().y, 1, 1e-3f);
  jelly.Play("Hit");
  Run(0.1f);
  // Float holds 1 and Hit has reached 2 after 0.1 seconds, which makes 3. Later Hit stays at its
  // last 0.5, which makes 1.5; once the machine is destroyed its share disappears and 1 is left.
  EXPECT_NEAR(body.Position().y, 3, 1e-3f);
  Run(0.3f);
  EXPECT_NEAR(body.Position().y, 1.5f, 1e-3f) << "what the last picture of a state says stays";
  Destroy(&jelly);
  Run(0.1f);
  EXPECT_NEAR(body.Position().y, 1, 1e-3f);
}

TEST_F(ClipTest, StatesFollowTheirParameters) {
  StateMachine& machine = body.Add<StateMachine>();
  // Conditions side by side must all hold, "done" waits for the end of the state's own motion, and
  // "any" applies whatever the current state is. The second layer runs beside the first and has
  // its own state.
  machine.SetController(Make<Controller>("controller", "Door", R"(<controller name="">
      <state name="Shut"><to state="Opening" when="Open Key>2"/></state>
      <state name="Opening" x="0 0 | 0.5 1"><to state="Open" when="done"/></state>
      <state name="Open" x="0 1"><to state="Shut" when="!Open" fade="0.2"/></state>
      <any state="Shut" when="Slam"/>
      <layer name="Lamp"><state name="Off"/><state name="On" y="0 0 | 1 1"/></layer>
    </controller>)"));
  EXPECT_EQ(machine.CurrentState(), "Shut");
  machine.SetBool("Open", true);
  // Open alone is not enough; Key is not yet above 2.
  Run(0.1f);
  EXPECT_EQ(machine.CurrentState(), "Shut");
  machine.SetInt("Key", 3);
  Run(0.1f);
  EXPECT_EQ(machine.CurrentState(), "Opening");
  EXPECT_EQ(machine.CurrentLength(), 0.5f);
  Run(0.6f);
  EXPECT_EQ(machine.CurrentState(), "Open");
  EXPECT_NEAR(body.Position().x, 1, 1e-3f);
  machine.SetBool("Open", false);
  Run(0.1f);
  EXPECT_EQ(machine.CurrentState(), "Shut");
  // The state changes at once, but its motion blends over 0.2 seconds. After 0.1 about half of the
  // old x = 1 is still there.
  EXPECT_GT(body.Position().x, 0.3f) << "fades";
  Run(0.2f);
  EXPECT_NEAR(body.Position().x, 0, 1e-3f);

  machine.SetBool("Open", true);
  Run(1);
  machine.SetTrigger("Slam");
  // Open is still true, so with Key left at 3 the door would leave Shut again straight away. Once
  // Key is back at 3 it must get through to Open; a trigger that remained set would throw it back
  // to Shut.
  machine.SetInt("Key", 0);
  Run(0.1f);
  EXPECT_EQ(machine.CurrentState(), "Shut");
  machine.SetInt("Key", 3);
  Run(1);
  EXPECT_EQ(machine.CurrentState(), "Open") << "a trigger counts once";

  // After one frame from the start y would be about 0.017. It is 1, so the number puts the state
  // at its end; the layer is found by the state's name.
  machine.Play("On", 1);
  Run(1 / 60.f);
  EXPECT_EQ(machine.CurrentState(1), "On");
  EXPECT_NEAR(body.Position().y, 1, 1e-3f);
  EXPECT_NEAR(body.Position().x, 1, 1e-3f) << "the layers move together";
  EXPECT_EQ(logged, "");
  // Unlike an unknown clip in a ClipPlayer, an unknown state is logged, with the object and the
  // controller.
  machine.Play("Nowhere");
  EXPECT_EQ(logged, "no state \"Nowhere\" for \"body\" in controller Door\n");
}

TEST_F(ClipTest, ButtonsMoveWhilePaused) {
  auto base = Make<Controller>("controller", "Game/UI/ButtonPlay",
                               "<controller name=''><state name='Up'/><state name='Down'/></controller>");
  auto clip = Make<Clip>("clip", "Game/UI/Small_Down", "<clip name='' scale='0 1 | 0.1 0.8'/>");
  // The states in the XML have no motion of their own; Down gets its clip here, before the machine
  // takes the controller.
  base->layers[0].states[1].clip = clip;
  StateMachine& machine = body.Add<StateMachine>();
  machine.SetController(base);
  // The game's time scale is 0, so without this flag the button would not move.
  machine.unscaled = true;
  Clock::Get().SetTimeScale(0);
  machine.Play("Down");
  Run(0.2f);
  EXPECT_NEAR(body.LocalScale().x, 0.8f, 1e-3f);

  // Who sits still may be moved by others; the next clip begins from there.
  machine.Play("Up");
  Run(0.1f);
  body.SetLocalScale({2, 2, 2});
  Run(0.1f);
  // Up moves nothing and therefore must not write the old scale back over the 2. Down then shrinks
  // from there: 2 * 0.8 = 1.6.
  EXPECT_EQ(body.LocalScale().x, 2);
  machine.Play("Down", 1);
  Run(0.1f);
  EXPECT_NEAR(body.LocalScale().x, 1.6f, 1e-3f);
}

// A window that a sequence opened stood there whole for one picture, and only then began to grow.
TEST_F(ClipTest, WhatASequenceShowsIsMovedBeforeItIsSeen) {
  auto& player = body.Add<ClipPlayer>();
  player.clips = MakeSet("<clip name='Grow' scale='0 0 | 1 1'/>");
  player.first = "Grow";
  body.SetActive(false);
  Sequence::Make().Wait(0.1f).Call([&] { body.SetActive(true); });
  // Stops after the very frame in which the sequence shows the body, so the scale is the one first
  // seen. It must already be near the clip's 0, not the resting 1. The sequence needs about 6
  // frames; 30 keep the loop finite.
  for (int i = 0; i < 30 && !body.Active(); ++i) engine.Frame();
  EXPECT_TRUE(body.Active());
  EXPECT_LT(body.LocalScale().x, 0.1f);
}

TEST_F(ClipTest, FaultsNameTheirPlace) {
  // The faults are spread over the lines so that each report has to find its own. One fault does
  // not end the reading: all four of the clip are reported.
  Make<Clip>("clip", "a", "<clip name=''\n x='0 0 | zero'\n wobble='1'>\n<hop hight='1'/><squash by='much'/></clip>");
  Make<Controller>(
      "controller", "b",
      "<controller name=''>\n<state name='A'>\n<to state='B' when='x'/><to state='A' when='x>'/></state></controller>");
  EXPECT_EQ(logged,
            "motion.xml:2: \"0 0 | zero\" is no curve for \"x\"\n"
            "motion.xml:3: a clip has no \"wobble\"\n"
            "motion.xml:4: a step has no \"hight\"\n"
            "motion.xml:4: \"much\" is no number\n"
            "motion.xml:3: no state \"B\" in this layer\n"
            "motion.xml:3: \"x>\" is no condition\n");
}

TEST_F(ClipTest, SetsBuildOnOthers) {
  Make<ClipSet>("clips", "Slime",
                "<clips name=''><clip name='Idle' y='0 0 | 1 1'/><clip name='Run' y='0 0 | 2 1'/></clips>");
  // Run replaces the inherited clip in its place, with length 3 instead of 2, and Idle is taken
  // over, so the set still has two clips in the base's order.
  auto set = Make<ClipSet>("clips", "Imp", "<clips name='' base='Slime'><clip name='Run' y='0 0 | 3 1'/></clips>");
  ASSERT_EQ(set->clips.size(), 2u);
  EXPECT_EQ(set->clips[1]->length, 3);
  EXPECT_EQ(set->clips[0]->Name(), "Idle");
}

}  // namespace
}  // namespace engine
