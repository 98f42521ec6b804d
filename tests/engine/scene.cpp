/*
 * Checks when the hooks of components run, and how objects are switched, destroyed, cloned and
 * placed. A Teller writes the name of its object and of the hook into one shared string, which the
 * tests compare with the expected lines. Frame() empties that string before it runs the engine, so
 * its result holds one frame alone. What a call tells between frames must be read from the string
 * before the next Frame() wipes it.
 */
#include "engine/scene.h"

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/log.h"

namespace engine {
namespace {

std::string story;

// Writes a line from every hook.
class Teller : public Component {
 public:
  void Created() override { Tell("created"); }
  void Activated() override { Tell("activated"); }
  void Deactivated() override { Tell("deactivated"); }
  void FirstRun() override { Tell("first run"); }
  void FixedStep() override { Tell("fixed"); }
  void FrameStep() override {
    Tell("frame");
    // The function is taken out of the member before it runs, so it runs once even when it throws,
    // and it can destroy its own component while still at work.
    if (act) std::exchange(act, nullptr)();
  }
  void AfterFrameStep() override { Tell("after"); }
  void Destroyed() override { Tell("destroyed"); }
  std::function<void()> act;
  int value = 0;
  Ref<Object> other;
  std::vector<int> numbers;
  void Fields(engine::Fields& f) { f(FIELDS(value, other, numbers)); }

 private:
  void Tell(const char* what) { story += GetObject().name + " " + what + "\n"; }
};

class SceneTest : public ::testing::Test {
 protected:
  void SetUp() override { story.clear(); }
  std::string Frame() {
    story.clear();
    engine.Frame();
    return story;
  }
  Engine engine{{}};
};

TEST_F(SceneTest, HooksRunInTheOrderOfTheFrame) {
  Object& a = Object::Make("a");
  a.Add<Teller>();
  EXPECT_EQ(story, "a created\na activated\n");
  EXPECT_EQ(Frame(), "a first run\na fixed\na frame\na after\n");

  Clock::Get().SetTimeScale(0);
  EXPECT_EQ(Frame(), "a frame\na after\n") << "no fixed step at time scale 0";
  Clock::Get().SetTimeScale(1);

  // Made in a frame step: created at once, the rest from the next frame on.
  a.Get<Teller>()->act = [&] { Object::Make("b", &a).Add<Teller>(); };
  // Add() told b's first two lines on the spot, in the middle of a's frame step. b gets no after
  // step in this frame, and its first run comes before the fixed steps of the next.
  EXPECT_EQ(Frame(), "a fixed\na frame\nb created\nb activated\na after\n");
  EXPECT_EQ(Frame(), "b first run\na fixed\nb fixed\na frame\nb frame\na after\nb after\n");

  // An object that ends itself works on until the destroy step.
  a.Get<Teller>()->act = [&] {
    // Destroy() dooms the child at once too, yet both still get their after step. Then the whole
    // family is deactivated before the first of it is destroyed.
    Destroy(&a);
    EXPECT_TRUE(a.Child(0)->Doomed());
  };
  EXPECT_EQ(Frame(),
            "a fixed\nb fixed\na frame\nb frame\na after\nb after\n"
            "a deactivated\nb deactivated\na destroyed\nb destroyed\n");
  EXPECT_EQ(Frame(), "");
}

TEST_F(SceneTest, InactiveObjectsWaitAndComponentsSwitch) {
  Object& parent = Object::Make("parent");
  parent.SetActive(false);
  Teller& teller = Object::Make("child", &parent).Add<Teller>();
  EXPECT_EQ(Frame(), "");
  parent.SetActive(true);
  EXPECT_EQ(story, "child created\nchild activated\n");
  Frame();
  teller.SetEnabled(false);
  teller.SetEnabled(false);
  EXPECT_EQ(Frame(), "") << "deactivated was told before the frame";
  parent.SetActive(false);
  teller.SetEnabled(true);
  // One line and nothing else: switching the parent off told nothing of a disabled component, and
  // enabling it below an inactive parent had to wait.
  parent.SetActive(true);
  EXPECT_EQ(story, "child activated\n");
}

TEST_F(SceneTest, DestroyedInItsOwnCallbackItsFieldsCanStillBeRead) {
  Object& object = Object::Make("monster");
  object.SetPosition({1, 2, 3});
  Teller& teller = object.Add<Teller>();
  teller.value = 5;
  Ref<Teller> ref = &teller;
  // Keep holds on to the component past its destruction, whereas the Ref beside it turns empty at
  // once.
  Keep<Teller> keep(&teller);
  uint64_t id = object.Id();
  teller.act = [&] {
    DestroyNow(&object);
    EXPECT_FALSE(ref);
    EXPECT_EQ(keep->value, 5);
  };
  engine.Frame();
  EXPECT_EQ(keep->GetObject().Position(), (Vec3{1, 2, 3}));
  EXPECT_FALSE(Scene::Get().Find("monster"));
  EXPECT_GT(Object::Make("next").Id(), id);
}

TEST_F(SceneTest, AnErrorEndsOnlyItsOwnCall) {
  Teller& bad = Object::Make("bad").Add<Teller>();
  Object::Make("good").Add<Teller>();
  engine.Frame();
  std::string heard;
  int id = AddLogListener([&](std::string_view text, std::string_view stack, LogKind kind, bool) {
    if (kind == LogKind::Exception) heard = std::string(text) + " @ " + std::string(stack);
  });
  bad.act = [] { throw std::runtime_error("broken"); };
  EXPECT_EQ(Frame(), "bad fixed\ngood fixed\nbad frame\ngood frame\nbad after\ngood after\n");
  EXPECT_EQ(heard, "Teller::FrameStep: broken @ Teller::FrameStep");
  RemoveLogListener(id);
}

TEST_F(SceneTest, ClonesAreDeepAndPointIntoThemselves) {
  Object& original = Object::Make("original");
  Object& part = Object::Make("part", &original);
  Object& outside = Object::Make("outside");
  Teller& teller = original.Add<Teller>();
  // This reference leaves the cloned family and must go on pointing to the same object, while the
  // one from original to part must lead to the copy's own child.
  part.Add<Teller>().other = &outside;
  teller.other = &part;
  teller.numbers = {1, 2, 3};

  Object& copy = Clone(original);
  EXPECT_EQ(copy.name, "original");
  EXPECT_EQ(copy.Get<Teller>()->other.get(), copy.Child(0));
  EXPECT_EQ(copy.Child(0)->Get<Teller>()->other.get(), &outside);
  copy.Get<Teller>()->numbers.push_back(4);
  EXPECT_EQ(teller.numbers.size(), 3u);
}

TEST_F(SceneTest, PlacesFollowAStretchedParent) {
  Object& room = Object::Make("room");
  room.SetLocalScale({1, 1, 1.23f});
  room.SetPosition({10, 0, 0});
  Object& stone = Object::Make("stone", &room);
  stone.SetLocalPosition({0, 0, 2});
  // The parent's stretch counts: 2 × 1.23 = 2.46, and the other way 4.92 / 1.23 = 4.
  EXPECT_FLOAT_EQ(stone.Position().z, 2.46f);
  stone.SetPosition({10, 0, 4.92f});
  EXPECT_FLOAT_EQ(stone.LocalPosition().z, 4);
  stone.SetEuler({0, 90, 0});
  EXPECT_NEAR(stone.Forward().x, 1, 1e-5);
  // Without a placement the stone stays where it is in the world. KeepLocal keeps the local number
  // instead, so below the room 4.92 becomes 4.92 × 1.23, about 6.05, in the world.
  stone.SetParent(nullptr);
  EXPECT_FLOAT_EQ(stone.LocalPosition().z, 4.92f);
  stone.SetParent(&room, Object::Placement::KeepLocal);
  EXPECT_FLOAT_EQ(stone.LocalPosition().z, 4.92f);
  EXPECT_EQ(Scene::Get().Find("room/stone"), &stone);
}

}  // namespace
}  // namespace engine
