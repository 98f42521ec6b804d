/*
 * Checks when the steps of a Routine run within a frame, how it repeats, and what ends it. A
 * routine is started on an owner component and built as a chain of steps, which then run as the
 * engine's frames go by. The steps write words into the shared story, and Frames gathers them with
 * a bar after each frame, so a single text shows both order and timing.
 */
#include "engine/routine.h"

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/sequence.h"

namespace engine {
namespace {

std::string story;

class Narrator : public Component {
 public:
  void FrameStep() override { story += "frame "; }
  void AfterFrameStep() override { story += "after "; }
};

class RoutineTest : public ::testing::Test {
 protected:
  static Callback<void()> Tell(const char* what) {
    // Captures the pointer, not the text, so it has to be given something that lasts, such as a
    // literal.
    return [what] { story += std::string(what) + " "; };
  }
  std::string Frames(int count) {
    std::string told;
    for (int i = 0; i < count; ++i) {
      story.clear();
      engine.Frame();
      told += story + "| ";
    }
    return told;
  }
  void SetUp() override { engine.Frame(); }
  Engine engine{{}};
  Object& object = Object::Make("o");
  Component& owner = object.Add<Component>();
};

TEST_F(RoutineTest, EachWaitEndsAtItsPlaceInTheFrame) {
  object.Add<Narrator>();
  bool open = false;
  Routine::Start(owner).Call(Tell("begins")).EndOfFrame().Call(Tell("end")).NextFrame().Call(Tell("next"));
  // The wait counts scaled time. With frames of 1/60 second, two at half speed give about 0.017,
  // the stopped ones nothing, and the first at full speed reaches 0.033, past the 0.03. Until goes
  // on even while time stands still.
  Routine::Start(owner).Wait(0.03f).Call(Tell("waited"));
  Routine::Start(owner).Until([&] { return open; }).Call(Tell("open"));
  Sequence::Make().Call(Tell("tweens"));
  Clock::Get().SetTimeScale(0.5f);
  EXPECT_EQ(Frames(2), "frame begins tweens after end | frame next after | ");
  open = true;
  Clock::Get().SetTimeScale(0);
  EXPECT_EQ(Frames(2), "frame open after | frame after | ");
  Clock::Get().SetTimeScale(1);
  EXPECT_EQ(Frames(2), "frame waited after | frame after | ");
  Routine::Start(owner).EndOfFrame().Call(Tell("each")).Loop();
  EXPECT_EQ(Frames(2), "frame after each | frame after each | ");
}

TEST_F(RoutineTest, RepeatsAndLoops) {
  int left = 3;
  Routine::Start(owner)
      .Repeat([&] {
        // left goes 2, 1, 0, so the third tick returns End, and "done" follows in that same frame.
        Tell("tick")();
        return --left ? Pause::Seconds(1 / 60.f) : Pause::End();
      })
      .Call(Tell("done"));
  // A loop without a wait starts over in the next frame, not at once, or the frame would not end.
  Routine::Start(owner, "loop").Call(Tell("round")).Loop();
  EXPECT_EQ(Frames(4), "tick round | tick round | tick done round | round | ");
  Routine::Stop(owner, "loop");
  EXPECT_EQ(Frames(1), "| ");
}

TEST_F(RoutineTest, EndsWithItsOwnerOrWhenItsObjectIsSwitchedOff) {
  Object& other = Object::Make("other");
  Component& second = other.Add<Component>();
  Ref<Routine> routine = &Routine::Start(owner).Call(Tell("a")).Loop();
  Routine::Start(second).Call(Tell("b")).Loop();
  EXPECT_EQ(Frames(1), "a b | ");
  object.SetActive(false);
  object.SetActive(true);
  DestroyNow(&other);
  EXPECT_EQ(Frames(1), "| ") << "switched off for a moment is enough";
  EXPECT_FALSE(routine);

  // Stopped by itself, and by an error.
  Routine::Start(owner, "two").Call([this] { Routine::Stop(owner, "two"); }).Call(Tell("never"));
  Routine::Start(owner, "two").Call(Tell("stopped too")).Loop();
  EXPECT_EQ(Frames(2), "| | ");
  // The error ends its own routine and does not get out of the frame.
  Routine::Start(owner).Call([] { throw std::runtime_error("expected"); }).Call(Tell("never"));
  EXPECT_EQ(Frames(2), "| | ");

  object.SetActive(false);
  std::string logged;
  int listener = AddLogListener([&](std::string_view text, std::string_view, LogKind, bool) { logged += text; });
  Routine::Start(owner, "x").Call(Tell("never"));
  // The listener writes to a local variable, so it is removed before the test ends.
  RemoveLogListener(listener);
  EXPECT_EQ(logged, "routine \"x\" of Component cannot run: \"o\" is switched off");
  object.SetActive(true);
  EXPECT_EQ(Frames(2), "| | ");
}

TEST_F(RoutineTest, WaitsForWhatIsLoaded) {
  Resources::Get().AddFile({"notes/a", "txt", "hello", "a.txt", 1});
  Routine::Start(owner)
      .Load<TextAsset>("Notes/A", [](std::shared_ptr<TextAsset> text) { story += text ? text->text + " " : "none "; })
      .Load<TextAsset>("Notes/B", [](std::shared_ptr<TextAsset> text) { story += text ? text->text + " " : "none "; });
  // How many frames a load takes is left open, so bars and spaces are removed and just the order
  // is compared. The second file does not exist, and its step still gets an answer, a null one.
  std::string told = Frames(200);
  std::erase(told, '|');
  std::erase(told, ' ');
  EXPECT_EQ(told, "hellonone");
}

}  // namespace
}  // namespace engine
