/*
 * Checks how a heading turns when it meets a box, asked through the wall object, its collider or a
 * line object, and how a delayed component switches a collider on again at each showing. The
 * rebound checks share one box that is resized and shifted midway, so the later ones depend on the
 * size and centre set just before them. The delay check needs real engine frames to pass.
 */
#include "core/collider_enable.h"
#include "core/rebound.h"
#include "engine/engine.h"
#include "engine/physics.h"

namespace {

using engine::Object;
using namespace Vyx::Util::Utils;

TEST(Rebound, TurnsAtTheFaceThatIsMet) {
  engine::Engine engine({});
  Object& wall = Object::Make("wall");
  auto& box = wall.Add<engine::BoxCollider>();
  box.SetSize({4, 2, 2});
  // From the front, then from the side; a straight and a slanting flight each.
  EXPECT_EQ(ExcuteReboundWall(0, {0, 0, -1}, wall), 180);
  // A front face turns a heading into 180 minus itself, so 30 gives 150; a side face negates it,
  // so 60 gives -60.
  EXPECT_EQ(ExcuteReboundWall(30, {0, 0, -1}, wall), 150);
  EXPECT_EQ(ExcuteReboundWall(90, {-2, 0, 0}, wall), -90);
  EXPECT_EQ(ExcuteReboundWall(60, {-2, 0, 0}, wall), -60);
  EXPECT_EQ(ExcuteReboundWall(180, {0, 0, -1}, wall), 0) << "flies away from it";

  EXPECT_EQ(ExcuteReboundWall({0, 0, -50}, 0, box, 0), 180);
  EXPECT_EQ(ExcuteReboundWall({0, 0, -50}, 180, box, 0), -180);
  EXPECT_EQ(ExcuteReboundWallSkill(90, {-1, 0, 0}, box), -90) << "begins outside again";
  Object& line = Object::Make("line");
  line.SetPosition({-10, 0, 0});
  line.SetEuler({0, 90, 0});
  EXPECT_NEAR(ExcuteReboundWallRedLine(line, box), -90, 1e-3);

  // The far wall of a room, whose object stands where the wall begins.
  box.SetSize({13, 3, 1});
  box.SetCentre({0, 0.5f, 0.5f});
  EXPECT_EQ(ExcuteReboundWallSkill(30, {2, 0, -0.3f}, box), 150);
}

TEST(ColliderEnable, SwitchesAgainEachTimeItIsShown) {
  engine::Engine engine({});
  Object& trap = Object::Make("trap");
  // Hidden before the components are added, so the first pass of the loop already counts as a
  // showing.
  trap.SetActive(false);
  auto& box = trap.Add<engine::BoxCollider>();
  auto& delayed = trap.Add<ColliderEnable>();
  delayed.SetSeconds(0.1f);
  delayed.bDelayEnable = true;
  for (int round = 0; round < 2; ++round) {
    trap.SetActive(true);
    EXPECT_FALSE(box.Enabled());
    for (int i = 0; i < 10; ++i) engine.Frame();
    EXPECT_TRUE(box.Enabled());
    trap.SetActive(false);
  }
}

}  // namespace
