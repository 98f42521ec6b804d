/*
 * Checks when the calls of sequences come and what tweens do to the values they move. Note() makes
 * callbacks that add a label and the current time to one string, and Run() steps the engine frame
 * by frame and returns that string. SetUp() runs a frame and takes the time as zero, so it has to
 * come before the sequences of a test are made. Later tests look at positions, scales and fields
 * halfway and at the end.
 */
#include "engine/sequence.h"

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/numbers.h"
#include "engine/ui/rect_transform.h"

namespace engine {
namespace {

class SequenceTest : public ::testing::Test {
 public:
  // Each call notes the hundredths of a second since the sequence came to life.
  Callback<void()> Note(const char* what) {
    // At the first frame now is 1/60 s, 1.67 hundredths, so a call there reads "a2"; the second
    // frame gives 3, the third 5. The pointer is kept, not the text, so it must outlive the
    // sequence, as literals do.
    return [this, what] { told += (told.empty() ? "" : " ") + std::string(what) + ToText(std::lround(now * 100)); };
  }
  // Frames of 1/60 s; sequences made before this begin with the first.
  std::string Run(float seconds) {
    told.clear();
    for (int i = 0; i < std::lround(seconds * 60); ++i) {
      // The clock moves on inside Frame(), so the length of one frame is added here for callbacks
      // to see the time their frame reaches. Unscaled time goes on at time scale 0, and a second
      // Run() counts on from the same start.
      now = double(Clock::Get().UnscaledTime()) + 1.0 / 60 - start;
      engine.Frame();
    }
    return told;
  }
  void SetUp() override {
    engine.Frame();
    start = double(Clock::Get().UnscaledTime());
  }
  Engine engine{{}};
  double start = 0, now = 0;
  std::string told;
};

TEST_F(SequenceTest, CallsComeInTheOrderOfTheirTimes) {
  struct {
    const char* name;
    // Run() clears what was told while building, "built" included, so a call that came too early
    // would be missing from the result.
    std::function<void(SequenceTest&)> build;
    const char* calls;
  } cases[] = {
      {"nothing runs inside the code that builds it",
       [](SequenceTest& t) { Sequence::Make().Call(t.Note("a")).OnDone(t.Note("end")), t.Note("built")(); }, "a2 end2"},
      {"waits in rounds",
       [](SequenceTest& t) { Sequence::Make().Wait(0.5f).Call(t.Note("a")).Loop(3).OnRound(t.Note("r")); },
       "a50 r50 a100 r100 a150 r150"},
      {"left-over time goes into the next item",
       [](SequenceTest& t) {
         auto& s = Sequence::Make();
         // Each wait is shorter than a frame. Ten of them end after 0.1 s, at the sixth frame; if
         // each took a frame of its own, the call would come at 17.
         for (int i = 0; i < 10; ++i) s.Wait(0.01f);
         s.Call(t.Note("a"));
       },
       "a10"},
      {"side by side",
       [](SequenceTest& t) {
         auto idle = [](float) {};
         // Join starts the short tween together with the long one, and Insert puts its call at 0.3
         // s from the start. The last call waits for the longest of them, 0.5 s.
         Sequence::Make()
             .Append(ValueTo(0, 1, 0.5f, idle).OnDone(t.Note("long")))
             .Join(ValueTo(0, 1, 0.2f, idle).OnDone(t.Note("short")))
             .Insert(0.3f, t.Note("between"))
             .Call(t.Note("after"));
       },
       "short20 between30 long50 after50"},
      {"nested",
       [](SequenceTest& t) {
         auto& inner = Sequence::Make().Wait(0.1f).Call(t.Note("in")).Loop(2).OnDone(t.Note("done"));
         // The inner sequence takes two rounds of 0.1 s and starts at 0.2 s, hence 30 and 40. One
         // outer round lasts 0.4 s, and the second plays the inner one afresh at 70 and 80.
         Sequence::Make().Wait(0.2f).Append(inner).Call(t.Note("out")).Loop(2);
       },
       "in30 in40 done40 out40 in70 in80 done80 out80"},
      {"back and forth",
       [](SequenceTest& t) {
         // The second round runs backwards, so it begins with b at 0.2 s, where the first has just
         // ended, and reaches a at 0.4 s. There the third turns round again, which doubles a as
         // well.
         Sequence::Make().Call(t.Note("a")).Wait(0.2f).Call(t.Note("b")).Loop(3, Rounds::BackAndForth);
       },
       "a2 b20 b20 a40 a40 b60"},
      {"killed inside its own call",
       [](SequenceTest& t) {
         Ref<Sequence> s = &Sequence::Make();
         // The Ref is captured by value, since s is gone by the time the call runs. Kill()
         // silences the rest: the next call, the round and the end.
         s->Wait(0.1f).Call([s] { s->Kill(); }).Call(t.Note("never")).OnRound(t.Note("r")).OnDone(t.Note("d"));
       },
       ""},
      {"killed from outside by a step of its own",
       [](SequenceTest& t) {
         auto& inner = Sequence::Make();
         Ref<Sequence> outer = &Sequence::Make();
         // The tween kills the sequence two levels above it from inside its own step, and then its
         // own OnDone must stay silent too.
         inner.Append(ValueTo(0, 1, 1, [outer](float v) {
                        if (v > 0.5f) outer->Kill();
                      }).OnDone(t.Note("d")));
         outer->Append(inner).OnDone(t.Note("never"));
       },
       ""},
      {"paused by its child, which goes on where it stood",
       [](SequenceTest& t) {
         Ref<Sequence> outer = &Sequence::Make();
         // The pause falls between two calls due at the same moment, at 0.1 s. The third sequence
         // resumes at 0.5 s, "in" follows one frame later at 52, and the remaining wait ends at
         // 60.
         auto& inner = Sequence::Make().Wait(0.1f).Call([outer] { outer->Pause(); }).Call(t.Note("in")).Wait(0.1f);
         outer->Append(inner).Call(t.Note("out"));
         Sequence::Make().Wait(0.5f).Call([outer] { outer->Resume(); });
       },
       "in52 out60"},
      {"completed by its own call",
       [](SequenceTest& t) {
         Ref<Sequence> s = &Sequence::Make();
         // Complete() skips the wait of 9 s and plays what is left in the same frame, the second
         // round included. Meeting itself again in that round does no harm to the order.
         s->Call(t.Note("a")).Call([s] { s->Complete(); }).Wait(9).Call(t.Note("b")).Loop(2).OnDone(t.Note("end"));
       },
       "a2 b2 a2 b2 end2"},
      {"an error ends one call only",
       [](SequenceTest& t) { Sequence::Make().Call([] { throw std::runtime_error("expected"); }).Call(t.Note("a")); },
       "a2"},
      {"an endless one without length goes round once a frame",
       [](SequenceTest& t) {
         Ref<Sequence> s = &Sequence::Make();
         s->Call(t.Note("a")).Loop();
         Sequence::Make().Wait(0.05f).Call([s] { s->Kill(); });
       },
       "a2 a3 a5"},
  };
  for (auto& [name, build, calls] : cases) {
    SCOPED_TRACE(name);
    // One engine serves all cases, so each needs a new zero for its times.
    SetUp();
    build(*this);
    EXPECT_EQ(Run(2), calls);
  }
}

TEST_F(SequenceTest, EndsWithItsOwnerAndWithWhatItMoves) {
  Object& object = Object::Make("o");
  Object& other = Object::Make("other");
  Ref<Sequence> owned = &Sequence::Make(&object).Wait(0.2f).Call(Note("owned"));
  Ref<Sequence> moving = &Play(MoveTo(object, {1, 0, 0}, 0.2f).OnDone(Note("moved"))).OnDone(Note("done"));
  // All three lose their object at 0.1 s. This one has more to do than move it, so its call still
  // comes at 0.2 s, as if the move had run its full length.
  Sequence::Make().Append(MoveTo(object, {1, 0, 0}, 0.2f)).Call(Note("goes on"));
  Ref<Sequence> third = &Play(ScaleTo(other, 2, 0.2f)).OnDone(Note("killed"));
  Run(0.1f);
  Sequence::KillTweens(other);
  EXPECT_FALSE(third) << "a killed one no longer exists";
  DestroyNow(&object);
  EXPECT_EQ(Run(0.2f), "goes on20");
  EXPECT_FALSE(owned || moving);
  EXPECT_GT(other.LocalScale().x, 1.5f) << "stops where it was";
  EXPECT_LT(other.LocalScale().x, 1.9f);
}

TEST_F(SequenceTest, CompletesWithAllCallsInOrder) {
  Object& object = Object::Make("o");
  Ref<Sequence> s = &Sequence::Make()
                         .Append(MoveTo(object, {1, 2, 3}, 1).OnDone(Note("moved")))
                         .Insert(0.5f, Note("half"))
                         .Call(Note("end"));
  // No frame runs in this test: Complete() works on a paused sequence and tells the calls by their
  // times, not in the order they were added, all at time 0.
  s->Pause();
  s->Complete();
  EXPECT_EQ(told, "half0 moved0 end0");
  EXPECT_EQ(object.Position(), (Vec3{1, 2, 3}));
  EXPECT_FALSE(s);
}

TEST_F(SequenceTest, PausedGamesStopScaledOnesOnly) {
  Sequence::Make().Wait(0.1f).Call(Note("scaled"));
  Sequence::Make().Wait(0.1f).Call(Note("real")).Unscaled();
  Clock::Get().SetTimeScale(0);
  EXPECT_EQ(Run(0.5f), "real10");
  Clock::Get().SetTimeScale(1);
  // The scaled wait stood still for the first 0.5 s and then took its 0.1 s, which is 60 on the
  // unscaled clock.
  EXPECT_EQ(Run(0.5f), "scaled60");
}

class Lamp : public Component {
 public:
  Colour colour{1, 1, 1, 1};
  float power = 0;
  int changes = 0;
  void FieldsChanged() override { ++changes; }
  void Fields(engine::Fields& f) { f(FIELDS(colour, power)); }
};

TEST_F(SequenceTest, TweensMoveWhatTheyName) {
  Object& parent = Object::Make("parent");
  parent.SetPosition({0, 5, 0});
  Object& object = Object::Make("o", &parent);
  Object& flat = Object::Make("flat");
  flat.Add<RectTransform>();
  Lamp& lamp = object.Add<Lamp>();
  int count = 0;
  // The goal for y is in world space: from 5 to 1, which below a parent at 5 ends at local -4.
  // Halfway, the easing used when none is named has done 1 - 0.5 × 0.5 = 0.75 of the way, hence 75
  // in the count and 0.25 in alpha.
  Sequence::Make()
      .Append(MoveTo(object, Axis::Y, 1, 0.5f))
      .Join(LocalMoveTo(object, Axis::X, 2, 0.5f).Ease(Ease::Linear))
      .Join(TurnTo(object, {0, 270, 0}, 0.5f).Ease(Ease::Linear))
      .Join(ScaleTo(object, 3, 0.5f).Ease(Ease::OutBack))
      .Join(AnchoredMoveTo(flat, {10, 20}, 0.5f))
      .Join(AlphaTo(lamp, 0, 0.5f))
      .Join(FieldTo(lamp, "power", 7, 0.5f))
      .Join(CountTo(0, 100, 0.5f, [&](int now) { count = now; }));
  Run(0.25f);
  EXPECT_NEAR(object.LocalPosition().x, 1, 1e-3f);
  EXPECT_NEAR(object.Position().y, 5 - 4 * 0.75f, 1e-3f) << "quadratic out by itself";
  // From 0 to 270 the short way is -90, and half of it is -45, the same as 315.
  EXPECT_NEAR(object.LocalEuler().y, 315, 0.1f) << "the short way";
  EXPECT_GT(object.LocalScale().z, 3) << "shoots past the end";
  EXPECT_EQ(count, 75);
  EXPECT_NEAR(lamp.colour.a, 0.25f, 1e-3f);
  Run(0.25f);
  EXPECT_EQ(object.LocalPosition(), (Vec3{2, -4, 0}));
  EXPECT_EQ(object.LocalScale(), (Vec3{3, 3, 3}));
  EXPECT_EQ(flat.GetRect()->AnchoredPosition(), (Vec2{10, 20}));
  EXPECT_EQ(lamp.colour, (Colour{1, 1, 1, 0}));
  EXPECT_EQ(lamp.power, 7);
  // Two tweens move fields of the lamp during 30 frames, and their steps are told to it through
  // FieldsChanged().
  EXPECT_GT(lamp.changes, 30);
  EXPECT_EQ(count, 100);

  Play(ShakeTurn(object, 0.1f));
  Quat rest = object.LocalRotation();
  Run(0.05f);
  EXPECT_NE(object.LocalRotation(), rest);
  Run(0.1f);
  EXPECT_EQ(object.LocalRotation(), rest);
}

TEST_F(SequenceTest, GoesBackTheWayItCame) {
  Object& object = Object::Make("o");
  Play(LocalMoveTo(object, Axis::Y, 7, 0.5f).Ease(Ease::InOutSine)).Loop(Sequence::kForever, Rounds::BackAndForth);
  std::vector<float> there;
  for (int i = 0; i < 30; ++i) Run(1 / 60.f), there.push_back(object.LocalPosition().y);
  EXPECT_NEAR(there.back(), 7, 1e-3f);
  // The entry at 29 is the far end, so the first frame back must match the one at 28.
  for (int i = 28; i >= 0; --i) {
    Run(1 / 60.f);
    EXPECT_NEAR(object.LocalPosition().y, there[size_t(i)], 1e-3f);
  }
}

TEST(Ease, BeginsAtZeroAndEndsAtOne) {
  // OutBack has to stay the last of the easings, or the loop misses those after it.
  for (int i = 0; i <= int(Ease::OutBack); ++i) {
    EXPECT_NEAR(Eased(Ease(i), 0), 0, 1e-6f) << i;
    EXPECT_NEAR(Eased(Ease(i), 1), 1, 1e-6f) << i;
  }
  EXPECT_NEAR(Eased(Ease::InBack, 0.5f), -0.0876975f, 1e-6f);
  // The mirror image of InBack: 1 - (-0.0876975).
  EXPECT_NEAR(Eased(Ease::OutBack, 0.5f), 1.0876975f, 1e-6f);
}

}  // namespace
}  // namespace engine
