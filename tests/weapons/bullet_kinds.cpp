// Bullets that do more than fly ahead.
#include "engine/scene.h"
#include "tables/weapons.h"
#include "tests/weapons/range.h"
#include "weapons/bullets/area_bullets.h"
#include "weapons/bullets/dividing_bullets.h"
#include "weapons/bullets/steered_bullets.h"

using engine::Vec3;

namespace {

// The fixture for bullets that divide, wait, return or beam. A speed of 6 makes 0.1 a frame, and a
// range of 30 lasts 300 frames, so within a test a bullet ends for other reasons unless its row is
// changed. Bullet 1002 serves as the child of those that divide.
struct BulletKinds : Range {
  BulletKinds() {
    for (int id : {1001, 1002, 1003}) {
      Row(id).Speed = 6, Row(id).Distance = 30;
    }
    AddBullet(1002);
  }
  TableTool::Weapon_weapon& Row(int id) {
    // The tables hand out const rows; the cast lets a test change one in place. The id must have a
    // row, as the pointer is not checked.
    return const_cast<TableTool::Weapon_weapon&>(*tables.Weapon_weapon().GetBeanById(id));
  }
  BulletBase& Fire(const std::string& component, const char* shape = "<SphereCollider radius='0.2'/>",
                   EntityBase* by = nullptr) {
    AddBullet(1001, component, shape);
    return *GameLogic::CreateBullet(by ? by : &hero, 1001, {0, 0.5f, 0}, 0);
  }
  // The headings of all bullets of that kind that fly.
  std::vector<int> Headings(int id) {
    std::vector<int> found;
    for (auto* bullet : engine::Scene::Get().FindComponents<BulletBase>()) {
      // Bullets that wait in a pool stay in the scene, and GetInit tells them from those in
      // flight.
      if (bullet->GetInit() && bullet->BulletID == id) found.push_back(int(std::lround(bullet->bulletAngle)) % 360);
    }
    std::sort(found.begin(), found.end());
    return found;
  }
};

}  // namespace

TEST_F(BulletKinds, SplitOnceAtTheirEndOrAtAWall) {
  MakeWall({0, 0.5f, 3}, {8, 2, 1});
  BulletBase& bullet = Fire("<BulletDivideBase DivideID='1002' DivideCount='4' AngelOffset='45'/>");
  // The wall's face is at 2.5, about 23 frames away for a radius of 0.2. The loop stops at the
  // split, before the children can meet anything.
  for (int i = 0; i < 60 && bullet.GetInit(); ++i) Frames(1);
  EXPECT_FALSE(bullet.GetInit());
  // Four children stand 360 / 4 = 90 degrees apart, turned by the offset of 45.
  EXPECT_EQ(Headings(1002), (std::vector<int>{45, 135, 225, 315}));
}

TEST_F(BulletKinds, SpreadAFan) {
  Row(1001).Distance = 1;
  Fire("<BulletDivideRangeBase DivideID='1002' DivideCount='3' angle_min='-30' angle_max='30'/>");
  Frames(15);
  // Both ends of the fan are used: 60 / (3 - 1) = 30 degrees between neighbours, and -30 reads as
  // 330.
  EXPECT_EQ(Headings(1002), (std::vector<int>{0, 30, 330}));
}

// Children that had ended and flew for somebody else were taken back too.
TEST_F(BulletKinds, TakeBackOnlyTheChildrenThatTheyStillCarry) {
  BulletBase& carrier = Fire("<BulletCarrierBase DivideID='1002' DivideCount='4' DivideDistance='2'/>");
  Frames(25);
  ASSERT_EQ(Headings(1002).size(), 4u);
  BulletBase* child = carrier.GetObject().GetAllBelow<BulletBase>()[1];
  child->DeInit();
  // This shot has the id of the child that has just ended, so it may be that same object from the
  // pool. The carrier must leave it alone when it takes back the other three.
  BulletBase* other = GameLogic::CreateBullet(&hero, 1002, {9, 0.5f, 0}, 77);
  carrier.DeInit();
  EXPECT_EQ(Headings(1002), std::vector<int>{77});
  EXPECT_TRUE(other->GetInit());
}

// They pointed where the carrier flies, and its children flew elsewhere.
TEST_F(BulletKinds, WarnWhereTheirChildrenWillFly) {
  AddBullet(1003, "<BulletCarrierBase DivideID='1002' DivideCount='4' DivideDistance='2'/>",
            "<SphereCollider radius='0.2'/><object name='lines'/>");
  BulletBase& carrier = *GameLogic::CreateBullet(&hero, 1003, {0, 0.5f, 0}, 30);
  Frames(15);
  engine::Object* lines = carrier.GetObject().Find("lines");
  EXPECT_TRUE(lines->Active());
  // After 15 frames the carrier has flown 1.5 of the 2 before it divides. It heads to 30 degrees,
  // but the lines stay at 0 like its children.
  EXPECT_NEAR(lines->Euler().y, 0, 0.1);
  Frames(10);
  EXPECT_EQ(Headings(1002), (std::vector<int>{0, 90, 180, 270}));
}

TEST_F(BulletKinds, ThatWaitForgetItWhenTheyAreTakenBack) {
  BulletBase& bullet = Fire("<BulletWaitBase waitTime='0.5'/>");
  Frames(20);
  EXPECT_EQ(bullet.CurrentDistance, 0);
  bullet.DeInit();
  BulletBase* again = GameLogic::Release()->PlayerBullet().Get(1001);
  ASSERT_EQ(again, &bullet);
  again->Init(&hero, 1001);
  // 40 frames have passed since the first Init, more than the 30 of a wait, but only 20 since the
  // second.
  Frames(20);
  EXPECT_EQ(again->CurrentDistance, 0) << "the first wait has not ended this one";
  Frames(20);
  EXPECT_GT(again->CurrentDistance, 0);
}

TEST_F(BulletKinds, StrikeOnlyInTheirMoment) {
  Row(1001).Speed = 0;
  EntityBase& monster = MakeMonster({0, 0, 0});
  Fire("<BulletHitOnceBase DelayTimeEnable='300'/>");
  // 300 ms are 18 frames: nothing may happen by frame 15, and the hit must have come by frame 21.
  Frames(15);
  EXPECT_EQ(Lost(monster), 0);
  Frames(6);
  EXPECT_GT(Lost(monster), 0);
}

TEST_F(BulletKinds, ComeBackFromAWallUnlessNobodyWaits) {
  MakeWall({0, 0.5f, 4}, {8, 2, 1});
  EntityBase& monster = MakeMonster({0, 0, 0});
  Row(1001).Speed = 12;
  BulletBase& bullet = Fire("<BulletReturnBase/>", "<SphereCollider radius='0.2'/>", &monster);
  Frames(20);
  ASSERT_TRUE(bullet.GetInit());
  EXPECT_NEAR(bullet.bulletAngle, 180, 1);
  // The bullet flies back to its shooter; once that is gone it has to end instead of flying on.
  Destroy(&monster.GetObject());
  Frames(2);
  EXPECT_FALSE(bullet.GetInit());
  reports.Take();  // the effect at the wall has no row here
}

// A stone on the way back was struck in every frame, with its sound.
TEST_F(BulletKinds, StrikeOneWallBeforeTheyComeBack) {
  struct Counting : BulletReturnBase {
    int walls = 0;
    void HitWall() override { ++walls, BulletReturnBase::HitWall(); }
  };
  // Registering the class lets the template below name it as a component.
  engine::Classes::Get().Add<Counting>("Counting");
  MakeWall({0, 0.5f, 4}, {8, 2, 1});
  MakeWall({2, 0.5f, 2}, {1, 2, 1}, "Bullet2Map");
  auto& bullet = dynamic_cast<Counting&>(Fire("<Counting/>"));
  // The hero steps aside so that the way back crosses the stone: from about (0, 3.3) to (4, 0) it
  // passes z = 2 at x = 1.6, and the stone spans 1.5 to 2.5.
  hero.SetPosition({4, 0, 0});
  for (int i = 0; i < 120 && bullet.GetInit(); ++i) Frames(1);
  EXPECT_FALSE(bullet.GetInit()) << "it is back";
  EXPECT_EQ(bullet.walls, 1);
  reports.Take();
}

TEST_F(BulletKinds, BeamsReachTheFirstWall) {
  MakeWall({0, 0.5f, 6}, {8, 2, 1});
  MakeWall({0, 0.5f, 9}, {8, 2, 1});
  Row(1001).Speed = 0, Row(1001).Ballistic = 4, Row(1001).SpecialAttribute = 17, Row(1001).AliveTime = 1000;
  EntityBase &hit = MakeMonster({0, 0, 4}), &behind = MakeMonster({0, 0, 7.5f});
  Fire("<BulletBeamBase/>", "<BoxCollider size='0.4 1 0.4'/>");
  Frames(5);
  // The first wall's face is at 5.5, between the monsters at 4 and 7.5.
  EXPECT_GT(Lost(hit), 0);
  EXPECT_EQ(Lost(behind), 0);
}
