/*
 * Tests the physics on two levels. The Convex tests throw random pairs of solids at Sweep,
 * Overlap, Between and WayOut and check the answers of each against the others. The PhysicsTest
 * ones build small scenes in a running Engine, then either cast into them directly or move objects
 * and call Frame. During a frame Feeler components write the contacts they are told of into the
 * shared story, which Frame clears first and returns.
 */
#include "engine/physics.h"

#include "engine/engine.h"
#include "engine/random.h"

namespace engine {
namespace {

constexpr Vec3 kUp{0, 1, 0}, kAhead{0, 0, 1}, kAside{1, 0, 0};

// Gives a sphere, a capsule, a long box or a turned box, with its centre within 3 units of the
// origin on each axis, so that pairs often lie near each other.
Convex AnySolid(Generator& random) {
  auto number = [&](float reach) { return random.Float(-reach, reach); };
  Vec3 centre{number(3), number(3), number(3)};
  Quat turn = Quat::Euler({number(180), number(180), number(180)});
  switch (random.Int(0, 4)) {
    case 0:
      return Convex::Sphere(centre, random.Float(0.1f, 1));
    case 1:
      return Convex::Capsule(centre, centre + turn * Vec3{0, random.Float(0, 2), 0}, random.Float(0.1f, 1));
    case 2:
      return Convex::Box(centre, {random.Float(0.1f, 1), random.Float(0.1f, 1), 9}, {});
    default:
      return Convex::Box(centre, {random.Float(0.1f, 1), random.Float(0.1f, 1), random.Float(0.1f, 1)}, turn);
  }
}

// Whatever the two solids are: on the way nothing overlaps, at its end they touch, and further on they overlap.
TEST(Convex, SweepsStopWhereSolidsBeginToTouch) {
  // The fixed seed makes a run repeatable, so the trial number in a failure leads back to the same
  // pair.
  Generator random(7);
  int met[3] = {};
  for (int i = 0; i < 20000; ++i) {
    Convex a = AnySolid(random), b = AnySolid(random);
    Vec3 direction = Vec3{random.Float(-1, 1), random.Float(-1, 1), random.Float(-1, 1)}.Normalized();
    Gap gap;
    Meeting meeting = Sweep(a, direction, 5, b, gap);
    ++met[int(meeting)];
    // Moves a copy by its centre alone, which relies on the rest of a Convex being held relative
    // to that centre.
    auto overlapAt = [&](float way) {
      Convex moved = a;
      moved.centre += direction * way;
      return Overlap(moved, b);
    };
    SCOPED_TRACE(i);
    if (meeting == Meeting::AtStart) {
      ASSERT_TRUE(overlapAt(0));
      ASSERT_EQ(gap.distance, 0);
      continue;
    }
    float end = meeting == Meeting::None ? 5 : gap.distance;
    // Probes stop 1e-4 short of their place to allow for rounding: with an end of 2, the part 0.3
    // is tried at 0.5999. At part 0 nothing is taken off, or the probe would lie behind the start.
    for (float part : {0.f, 0.3f, 0.7f, 0.999f}) ASSERT_FALSE(overlapAt(end * part - 1e-4f * (part > 0)));
    if (meeting == Meeting::None) continue;
    Convex there = a;
    there.centre += direction * end;
    ASSERT_NEAR(Between(there, b).distance, 0, 1e-3f);
    ASSERT_NEAR(gap.normal.Length(), 1, 1e-3f);
    // The normal points against the movement or at most square to it, as when one solid grazes the
    // other.
    ASSERT_LT(Dot(gap.normal, direction), 1e-3f);
    // The point lies on both.
    ASSERT_NEAR(Between(Convex::Sphere(gap.point, 0), b).distance, 0, 1e-3f);
    // A sphere of radius 0 is a bare point, so Between gives the distance from that point to the
    // solid.
    ASSERT_NEAR(Between(Convex::Sphere(gap.point, 0), there).distance, 0, 2e-3f);
  }
  // Each of the three outcomes must turn up often, or the checks above could pass without having
  // tested one of them.
  for (int count : met) EXPECT_GT(count, 1000);
}

TEST(Convex, TheWayOutIsFreeAndShort) {
  Generator random(8);
  for (int i = 0, found = 0; found < 3000; ++i) {
    Convex a = AnySolid(random), b = AnySolid(random);
    if (!Overlap(a, b)) continue;
    ++found;
    SCOPED_TRACE(i);
    Vec3 out = WayOut(a, b);
    // The way out is level: nobody is lifted over or pressed under what they overlap.
    ASSERT_EQ(out.y, 0);
    Convex moved = a;
    moved.centre += out;
    ASSERT_FALSE(Overlap(moved, b));
    // Goes 2 percent and another 2e-4 less far than told: for a way of 1 that is 0.9798. There the
    // solids must still overlap, which bounds how much too long a way may be.
    moved.centre = a.centre + out * 0.98f - out.Normalized() * 2e-4f;
    ASSERT_TRUE(Overlap(moved, b)) << "further than needed";
  }
}

std::string story;

// Writes down what touches the colliders of its object.
class Feeler : public Component {
 public:
  void TriggerBegin(const Contact& contact) override { Tell("trigger", contact); }
  void TriggerEnd(const Contact& contact) override { Tell("no trigger", contact); }
  void CollisionBegin(const Contact& contact) override { Tell("hit", contact); }
  void CollisionEnd(const Contact& contact) override { Tell("no hit", contact); }
  std::function<void(const Contact&)> act;

 private:
  void Tell(const char* what, const Contact& contact) {
    story += GetObject().name + ": " + what + " " + contact.object.name + "\n";
    // Contacts that involve a trigger carry no points, and solid ones have some, at their end as
    // well as at their beginning.
    EXPECT_EQ(contact.points.empty(), contact.own.Trigger() || contact.other.Trigger());
    // Comes last because act may destroy the other object or throw; by then the line is in the
    // story.
    if (act) act(contact);
  }
};

class PhysicsTest : public ::testing::Test {
 protected:
  void SetUp() override {
    story.clear();
    // A layer's number is its place in this list, so Wall is 3. Pairs that are not named do not
    // touch: a Player capsule passes through walls, and Feet meet nothing but walls.
    Layers::Get().Set({{"Default", "Player", "Goods", "Wall", "Feet"},
                       {{"Feet", "Wall", LayerTouch::PushOut}, {"Player", "Player"}, {"Player", "Goods"}}});
  }
  template <class T>
  T& Make(const char* name, const char* layer, Vec3 position, Object* parent = nullptr) {
    Object& object = Object::Make(name, parent);
    object.SetLayer(Layers::Get().Number(layer));
    object.SetLocalPosition(position);
    return object.Add<T>();
  }
  Object& MakeWall(const char* name, Vec3 position, Vec3 size) {
    auto& box = Make<BoxCollider>(name, "Wall", position);
    box.SetSize(size);
    return box.GetObject();
  }
  // A body as entities have them: what feels on itself, what walls stop on a child.
  Object& MakeWalker(const char* name, Vec3 position) {
    auto& capsule = Make<CapsuleCollider>(name, "Player", position);
    Object& object = capsule.GetObject();
    object.Add<Body>();
    object.Add<Feeler>();
    // Walls act on this child, but the parent with the Body is what gets moved. The sphere has a
    // radius of 0.5, on which the expected positions below rest.
    Make<SphereCollider>("feet", "Feet", {}, &object).GetObject().Add<Feeler>();
    return object;
  }
  std::string Frame() {
    story.clear();
    engine.Frame();
    return story;
  }
  static std::string Names(const Hits& hits) {
    std::string names;
    for (const Hit& hit : hits) names += hit.object->name + " ";
    return names;
  }
  // Members are built in the order they are declared, so the engine stands before Physics is asked
  // for.
  Engine engine{{}};
  Physics& physics = Physics::Get();
};

TEST_F(PhysicsTest, CastsSeeTheSceneAsItStandsNow) {
  Object& room = Object::Make("room");
  room.SetLocalScale({1, 1, 1.23f});
  auto& box = Make<BoxCollider>("box", "Wall", {0, 0, 4}, &room);
  auto& ball = Make<SphereCollider>("ball", "Player", {0, 0, 2});
  ball.SetTrigger(true);

  // The direction has length 3, yet distances come in plain units. The ball begins at 2 - 0.5 =
  // 1.5, and the box at 3.5 times the room's scale of 1.23, about 4.3, which is why a ray of
  // length 4 misses it below. No frame runs in this test, so every change must count at once.
  Hits hits = physics.Ray({}, {0, 0, 3}, 10);
  ASSERT_EQ(Names(hits), "ball box ");
  EXPECT_FLOAT_EQ(hits[0].distance, 1.5f);
  EXPECT_FLOAT_EQ(hits[1].distance, 3.5f * 1.23f);
  EXPECT_EQ(hits[1].normal, -kAhead);
  EXPECT_FLOAT_EQ(hits[1].point.z, 3.5f * 1.23f);
  EXPECT_EQ(hits[1].collider, &box);
  EXPECT_EQ(Names(physics.Ray({}, kAhead, 4)), "ball ");
  EXPECT_EQ(Names(physics.Ray({}, kAhead, 10, Layers::Get().Mask({"Wall"}))), "box ");
  EXPECT_EQ(Names(physics.Ray({}, kAhead, 10, 0)), "");
  EXPECT_EQ(Names(physics.Ray({0, 0, 2}, kAhead, 10)), "box ") << "not what holds its start";

  ball.SetEnabled(false);
  EXPECT_EQ(Names(physics.Ray({}, kAhead, 10)), "box ");
  ball.SetEnabled(true);
  ball.GetObject().SetActive(false);
  EXPECT_EQ(Names(physics.Ray({}, kAhead, 10)), "box ");
  ball.GetObject().SetActive(true);
  room.SetPosition({5, 0, 0});
  EXPECT_EQ(Names(physics.Ray({}, kAhead, 10)), "ball ");
  // With its centre at x = 5 and a width of 10, the box now reaches exactly to x = 0, where the
  // ray runs.
  box.SetSize({10, 1, 1});
  EXPECT_EQ(Names(physics.Ray({}, kAhead, 10)), "ball box ");
  ball.GetObject().SetLayer(3);
  EXPECT_EQ(Names(physics.Ray({}, kAhead, 10, Layers::Get().Mask({"Wall"}))), "ball box ");
  DestroyNow(&ball.GetObject());
  EXPECT_EQ(Names(physics.Ray({}, kAhead, 10)), "box ");
}

TEST_F(PhysicsTest, SweepsReportWhatTheyOverlapAtTheStart) {
  Make<CapsuleCollider>("hero", "Player", {0, 0, 3});
  Make<BoxCollider>("wall", "Wall", {0, 0, 5});
  Hits hits = physics.SweepBox({0.2f, 0, 3}, {0.5f, 0.5f, 0.5f}, {}, {0, 0, 9}, 0);
  ASSERT_EQ(Names(hits), "hero ") << "length 0 is enough";
  EXPECT_EQ(hits[0].distance, 0);
  // Solids that overlap at the start have no touching point to report, so the normal is the
  // reversed direction and the point is the start itself.
  EXPECT_EQ(hits[0].normal, -kAhead);
  EXPECT_EQ(hits[0].point, (Vec3{0.2f, 0, 3}));

  hits = physics.SweepSphere({}, 0.5f, kAhead, 10);
  ASSERT_EQ(Names(hits), "hero wall ");
  EXPECT_NEAR(hits[0].distance, 2, 1e-4f);
  EXPECT_NEAR(hits[1].distance, 4, 1e-4f);
  // The two radii add up to 1, so a capsule 0.9 to the side still meets the hero and one at 1.1
  // passes. The wall is half a unit wide on each side and gives the same limit.
  hits = physics.SweepCapsule({0.9f, -1, 0}, {0.9f, 1, 0}, 0.5f, kAhead, 10);
  EXPECT_EQ(Names(hits), "hero wall ");
  EXPECT_EQ(Names(physics.SweepCapsule({1.1f, -1, 0}, {1.1f, 1, 0}, 0.5f, kAhead, 10)), "");
}

// The fastest thing of the game moves 20 units a second.
TEST_F(PhysicsTest, NobodyRunsThroughAWall) {
  struct {
    const char* name;
    float wallThickness, speed;
  } cases[] = {{"walking", 1, 0.1f}, {"dashing", 1, 0.35f}, {"through a thin wall", 0.01f, 0.9f}};
  for (auto& [name, thickness, speed] : cases) {
    SCOPED_TRACE(name);
    // Half the thickness is added to keep the near face at z = 3 in each case, so feet of radius
    // 0.5 stop at 2.5. The other wall stops them at x = 3.5 in the same way.
    Object& wall = MakeWall("wall", {0, 0, 3 + thickness / 2}, {20, 2, thickness});
    Object& other = MakeWall("other", {4 + thickness / 2, 0, 0}, {thickness, 2, 20});
    Object& hero = MakeWalker("hero", {});
    std::string told;
    // The vector has length 1, so speed is the way per frame. At 0.9 a step adds 0.72 to z and can
    // carry the centre from 2.5 past the thin wall, so a look at the end position alone would not
    // do.
    Vec3 step = Vec3{0.6f, 0, 0.8f} * speed;
    for (int i = 0; i < 100; ++i) {
      hero.SetPosition(hero.Position() + step);
      told += Frame();
      ASSERT_LE(hero.Position().z, 2.5f);
      ASSERT_LE(hero.Position().x, 3.5f);
    }
    EXPECT_NEAR(hero.Position().z, 2.5f, 1e-3f);
    EXPECT_NEAR(hero.Position().x, 3.5f, 1e-3f) << "slides along the first wall to the second";
    // The hero is pushed back frame after frame, yet each wall is told of once, as the contact
    // lasts.
    EXPECT_EQ(told, "feet: hit wall\nfeet: hit other\n");
    for (Object* object : {&wall, &other, &hero}) DestroyNow(object);
  }
}

TEST_F(PhysicsTest, WallsLeaveAloneWhoIsFrozenOrWasPutElsewhere) {
  MakeWall("wall", {0, 0, 2}, {20, 2, 1});
  Object& hero = MakeWalker("hero", {});
  Frame();
  // A jump of 4 units in one frame counts as being placed, not as running, so the wall in between
  // does not hold the hero back.
  hero.SetPosition({0, 0, 4});
  Frame();
  EXPECT_EQ(hero.Position(), (Vec3{0, 0, 4})) << "set down on the other side";
  hero.SetPosition({0, 1000, 2});
  Frame();
  EXPECT_EQ(hero.Position(), (Vec3{0, 1000, 2})) << "far above";

  hero.Get<Body>()->frozen = true;
  hero.SetPosition({0, 0, 2});
  Frame();
  EXPECT_EQ(hero.Position(), (Vec3{0, 0, 2}));
  hero.Get<Body>()->frozen = false;
  hero.Find("feet")->Get<Collider>()->SetTrigger(true);
  Frame();
  EXPECT_EQ(hero.Position(), (Vec3{0, 0, 2})) << "only solid ones are pushed";
}

// A row of stones is one straight wall for who walks along it.
TEST_F(PhysicsTest, NobodyCatchesOnTheSeamsOfARow) {
  // The stones' faces lie at z = 0.5, where the feet touch them from the start. Each step pushes
  // into the row and 0.1 along it; the push back must take away the first part and none of the
  // second.
  for (int i = 0; i < 10; ++i) MakeWall("stone", {float(i), 0, 1}, {1, 1, 1});
  Object& hero = MakeWalker("hero", {});
  for (int i = 0; i < 80; ++i) {
    hero.SetPosition(hero.Position() + Vec3{0.1f, 0, 0.1f});
    Frame();
    ASSERT_NEAR(hero.Position().x, 0.1f * float(i + 1), 1e-3f);
  }
}

TEST_F(PhysicsTest, ContactsBeginAndEnd) {
  auto& pad = Make<SphereCollider>("pad", "Goods", {3, 0, 0});
  pad.SetTrigger(true);
  pad.GetObject().Add<Feeler>();
  Object& hero = MakeWalker("hero", {3, 0, 0});
  const std::string begin = "pad: trigger hero\nhero: trigger pad\n",
                    end = "pad: no trigger hero\nhero: no trigger pad\n";
  // The pad was made first and is told first. The feet stay silent, since their layer does not
  // meet Goods.
  EXPECT_EQ(Frame(), begin) << "made around a standing hero";
  EXPECT_EQ(Frame(), "") << "once";
  hero.SetPosition({});
  EXPECT_EQ(Frame(), end);
  // The pad's object stays at x = 3, but its sphere now lies at 0, around the hero.
  pad.SetCentre({-3, 0, 0});
  EXPECT_EQ(Frame(), begin);

  // Switched off there is no end, and the next begin comes when it is on again.
  pad.SetEnabled(false);
  EXPECT_EQ(Frame(), "");
  pad.SetEnabled(true);
  // The order has turned round: switching the pad off and on makes it the later of the two.
  EXPECT_EQ(Frame(), "hero: trigger pad\npad: trigger hero\n");
  pad.GetObject().SetActive(false);
  pad.GetObject().SetActive(true);
  EXPECT_EQ(Frame(), "hero: trigger pad\npad: trigger hero\n") << "within one frame";

  // Solid ones collide. Each collider counts.
  pad.SetTrigger(false);
  Object& twin = MakeWalker("twin", {});
  twin.Add<SphereCollider>();
  // The twin has a capsule and a sphere, so it makes two pairs with the hero and two with the pad,
  // each told to both sides. The pad and the hero add no line, as their contact has lasted since
  // before the pad became solid.
  EXPECT_EQ(Frame(),
            "hero: hit twin\ntwin: hit hero\nhero: hit twin\ntwin: hit hero\n"
            "pad: hit twin\ntwin: hit pad\npad: hit twin\ntwin: hit pad\n");
  EXPECT_EQ(twin.Position(), Vec3{}) << "walkers walk through each other";
  DestroyNow(&twin);
  EXPECT_EQ(Frame(), "");
}

TEST_F(PhysicsTest, AContactMayEndEitherSide) {
  auto& pad = Make<SphereCollider>("pad", "Goods", {});
  // The first one told switches itself off, destroys the other and throws. The hero must then not
  // be told, the error must not leave Frame, and no end follows in the next one.
  pad.GetObject().Add<Feeler>().act = [](const Contact& contact) {
    contact.own.SetEnabled(false);
    DestroyNow(&contact.object);
    throw std::runtime_error("expected");
  };
  MakeWalker("hero", {});
  EXPECT_EQ(Frame(), "pad: hit hero\n");
  EXPECT_EQ(Frame(), "");
}

}  // namespace
}  // namespace engine
