// How bullets fly, what they hit for, and how they end.
#include "battle/entity_call_base.h"
#include "maps/room_map.h"
#include "tables/weapons.h"
#include "tests/weapons/range.h"

using engine::Vec3;

namespace {

constexpr int kBullet = 1001;

// The fixture for ordinary bullets. A speed of 12 makes 0.2 a frame, so a range of 20 lasts 100
// frames; the frame counts in the tests follow from this. Bullet 3001 is there for shots that
// leave another one behind.
struct Bullets : Range {
  Bullets() {
    AddBullet(kBullet);
    AddBullet(3001);
    row().Speed = 12, row().Distance = 20;
    Row(3001).Speed = 12, Row(3001).Distance = 20;
  }
  TableTool::Weapon_weapon& Row(int id) {
    return const_cast<TableTool::Weapon_weapon&>(*tables.Weapon_weapon().GetBeanById(id));
  }
  static ReleaseManager& battle() { return *GameLogic::Release(); }
  TableTool::Weapon_weapon& row() { return Row(kBullet); }
  // Fires without the hero's skills. A test that gives the hero modifiers has to use FireAll, and
  // has to set them before the shot is made.
  BulletBase& Fire(float heading = 0, Vec3 from = {0, 0.5f, 0}, EntityBase* by = nullptr) {
    return *GameLogic::CreateBullet(by ? by : &hero, kBullet, from, heading);
  }
  // With all that the hero's skills add.
  BulletBase& FireAll(float heading = 0) {
    return *GameLogic::CreateBullet(&hero, kBullet, {0, 0.5f, 0}, heading, false);
  }
};

}  // namespace

TEST_F(Bullets, HitForTheirShareOfTheAttackButAtLeastOne) {
  EntityBase& monster = MakeMonster({0, 0, 3});
  struct {
    int64_t attack;
    float attackRatio, hitRatio;
    int64_t hit;
  } cases[] = {{10, 1.25f, 1, 13}, {10, 1.25f, 0.5f, 6}, {1, 0.1f, 0.2f, 1}, {3000000000, 1, 1, 2147483647}};
  for (auto& one : cases) {
    // Health is filled up for each case so that Lost shows one hit alone, and it is large enough
    // to outlast the greatest.
    monster.m_EntityData->CurrentHP = monster.m_EntityData->MaxHP = 10000000000;
    BulletBase& bullet = Fire();
    // These values are set after the shot is made but before a frame runs, so they hold for its
    // first contact.
    bullet.mBulletTransmit.SetAttack(one.attack);
    bullet.mBulletTransmit.attackratio = one.attackRatio;
    bullet.currentHitRatio = one.hitRatio;
    Frames(30);
    EXPECT_NEAR(double(Lost(monster)), double(one.hit), double(one.hit) * 1e-6);
    EXPECT_FALSE(bullet.GetInit());
  }
}

TEST_F(Bullets, FastOnesMissNothingThin) {
  EntityBase& monster = MakeMonster({0, 0, 5});
  // A step is 400 / 60 = 6.7 long and would jump from 0 past the monster at 5, so the way between
  // two frames has to be tested as well.
  row().Speed = 400, row().Distance = 1000;
  Fire();
  Frames(5);
  EXPECT_GT(Lost(monster), 0);
}

TEST_F(Bullets, PassThroughEnemiesAndLoseStrength) {
  EntityBase* row[] = {&MakeMonster({0, 0, 2}), &MakeMonster({0, 0, 4}), &MakeMonster({0, 0, 6})};
  hero.m_EntityData->Modify_ThroughEnemy(1, 0.8f);
  FireAll().mBulletTransmit.SetAttack(100);
  Frames(90);
  EXPECT_EQ(Lost(*row[0]), 100);
  // Each enemy passed leaves 0.8 of the strength: 100, 80, 64.
  EXPECT_EQ(Lost(*row[1]), 80);
  EXPECT_EQ(Lost(*row[2]), 64);
}

TEST_F(Bullets, LeaveTheirOwnSideAlone) {
  EntityBase& shooter = MakeMonster({0, 0, 0});
  EntityBase& friendly = MakeMonster({0, 0, 3});
  // On this layer the hero can be struck, as the monsters of the range are.
  hero.GetObject().SetLayer(engine::Layers::Get().Number("Player"));
  hero.SetPosition({0, 0, 6});
  int64_t before = hero.m_EntityData->CurrentHP;
  Fire(0, {0, 0.5f, 0}, &shooter);
  Frames(60);
  EXPECT_EQ(Lost(shooter) + Lost(friendly), 0);
  // The hero stands behind the friend, so the shot must have gone through the friend and not
  // merely ended there.
  EXPECT_LT(hero.m_EntityData->CurrentHP, before);
}

// The shots of a pet that had gone meanwhile hit its hero, for a fifth of its health and more.
TEST_F(Bullets, KnowTheirSideWithoutTheirShooter) {
  EntityBase& shooter = MakeMonster({0, 0, 0});
  EntityBase& friendly = MakeMonster({0, 0, 5});
  BulletBase& shot = Fire(0, {0, 0.5f, 0}, &shooter);
  Frames(5);
  // After 5 frames the shot is at 1, well before the friend at 5, so it meets the friend with no
  // shooter to ask.
  Destroy(&shooter.GetObject());
  Frames(60);
  EXPECT_FALSE(shot.GetEntity());
  EXPECT_EQ(Lost(friendly), 0);
}

// What they left was nobody's, and hit the hero.
TEST_F(Bullets, LeaveWhatIsOnTheirSide) {
  auto& pet = Make<EntityBabyBase>(2001);
  pet.SetParent(&hero);
  BulletBase& shot = Fire(0, {0, 0.5f, 0}, &pet);
  // This is the id of the bullet that appears where the shot ends.
  shot.leaves = 3001;
  Destroy(&pet.GetObject());
  Frames(2);
  ASSERT_FALSE(shot.GetEntity());
  // The pet is gone before the shot ends, so what is left behind has to take its side from the
  // shot itself.
  shot.Cache();
  auto& flying = battle().Bullet().All();
  ASSERT_EQ(flying.size(), 1u);
  EXPECT_TRUE(flying[0]->IsFriendOf(&hero));
}

// A pool lay in the next room, where a shot had been in the air of the last one.
TEST_F(Bullets, LeaveNothingBehindADoor) {
  Fire(0, {0, 0.5f, 0}, &MakeMonster({20, 0, 20})).leaves = 3001;
  // CacheAll takes bullets back without letting them leave anything, whereas Cache on a single one
  // does.
  battle().Bullet().CacheAll();
  EXPECT_EQ(battle().Bullet().Flying(), 0u);
}

// The shots of the hero's pets and turrets ended at its own shield.
TEST_F(Bullets, OnlyEnemiesEndAtAShield) {
  MakeWall({0, 0.5f, 2}, {2, 2, 0.3f}, "BulletResist").Add<EntityParentBase>().SetEntityParent(&hero);
  auto& pet = Make<EntityBabyBase>(2001);
  pet.SetParent(&hero);
  EntityBase& monster = MakeMonster({0, 0, 4});
  for (EntityBase* friendly : {&hero, static_cast<EntityBase*>(&pet)}) {
    // The monster is struck once in each round, so the loss is compared with that before the shot.
    int64_t before = Lost(monster);
    Fire(0, {0, 0.5f, 0}, friendly);
    Frames(40);
    EXPECT_GT(Lost(monster), before);
  }
  BulletBase& stopped = Fire(180, {0, 0.5f, 4}, &monster);
  Frames(20);
  EXPECT_FALSE(stopped.GetInit());
}

TEST_F(Bullets, EndAtWallsOrBounceBetweenThem) {
  MakeWall({0, 0.5f, 5}, {8, 2, 1});
  MakeWall({0, 0.5f, -5}, {8, 2, 1});
  BulletBase& plain = Fire();
  Frames(40);
  EXPECT_FALSE(plain.GetInit());

  // One modifier allows bouncing, and the other two set the least and the greatest number of
  // bounces, both to 2 here.
  Change(hero, {"ReboundWall + 1", "ReboundWallMin + 2", "ReboundWallMax + 2"});
  BulletBase& bullet = FireAll();
  float headings[] = {0, 180, 0};
  for (float heading : headings) {
    // Heading 0 is expected twice. A full hit ratio marks the first time, when one frame is
    // enough; later rounds wait 50 frames, in which the bullet meets one wall.
    Frames(heading == 0 && bullet.currentHitRatio == 1 ? 1 : 50);
    ASSERT_TRUE(bullet.GetInit());
    EXPECT_FLOAT_EQ(std::fmod(bullet.bulletAngle + 360, 360), heading);
  }
  // Two bounces halve the strength twice, while the speed ends at 0.8 of its first value, not at
  // 0.8 * 0.8.
  EXPECT_FLOAT_EQ(bullet.currentHitRatio, 0.25f);
  EXPECT_FLOAT_EQ(bullet.Speed, 12 * 0.8f);
  Frames(70);
  EXPECT_FALSE(bullet.GetInit()) << "no bounce is left";
}

// The hero's greatest arrow was gone at once when it stood at a wall.
TEST_F(Bullets, LeaveWallsThatTheyAreTooLargeFor) {
  MakeWall({0, 0.5f, -0.8f}, {20, 2, 1});
  // The wall's face is at -0.3, so a radius of 0.5 reaches 0.2 into it from the start. Headings
  // that lead away or along it must survive this contact; 120 leads into the wall and must not.
  AddBullet(kBullet, "<BulletBase/>", "<SphereCollider radius='0.5'/>");
  for (float heading : {0.f, 60.f, 90.f, -90.f}) {
    BulletBase& bullet = Fire(heading);
    Frames(20);
    EXPECT_TRUE(bullet.GetInit()) << heading;
    bullet.DeInit();
  }
  BulletBase& into = Fire(120);
  Frames(20);
  EXPECT_FALSE(into.GetInit());
}

// Nobody over a stone could shoot or be shot at.
TEST_F(Bullets, FlyOverStonesWithThoseWhoDo) {
  MakeWall({0, 0.5f, 0}, {1.6f, 2, 1.6f}, "Bullet2Map");
  MakeWall({0, 0.5f, 5}, {1.6f, 2, 1.6f}, "Bullet2Map");
  EntityBase& monster = MakeMonster({0, 0, 5});
  hero.GetObject().SetLayer(engine::Layers::Get().Number("Player"));
  // Fires once and tells whether the target lost health since. A start at 0 or 5 lies inside a
  // stone, and one at 2 lies between the two.
  auto lost = [&](EntityBase& target, float from, float heading, EntityBase& by) {
    int64_t before = Lost(target);
    Fire(heading, {0, 0.5f, from}, &by);
    Frames(40);
    return Lost(target) > before;
  };
  EXPECT_FALSE(GameLogic::GetCanHit(hero, &monster));
  // The stone around the monster spans 4.2 to 5.8 and stops the shot before it reaches the
  // monster.
  EXPECT_FALSE(lost(monster, 2, 0, hero));
  monster.SetFlyStone(true);
  EXPECT_TRUE(GameLogic::GetCanHit(hero, &monster));
  EXPECT_TRUE(lost(monster, 2, 0, hero));
  EXPECT_FALSE(lost(monster, 0, 0, hero)) << "it stands in a stone";
  hero.SetFlyStone(true);
  EXPECT_TRUE(lost(monster, 0, 0, hero));
  EXPECT_TRUE(lost(hero, 5, 180, monster));
}

TEST_F(Bullets, JumpToTheNextEnemy) {
  EntityBase &first = MakeMonster({0, 0, 3}), &second = MakeMonster({3, 0, 3});
  Change(hero, {"ArrowEjectCount + 1", "ArrowEjectMin + 1", "ArrowEjectMax + 1"});
  FireAll().mBulletTransmit.SetAttack(100);
  Frames(60);
  EXPECT_EQ(Lost(first), 100);
  // The second enemy stands 3 to the side of the path, so only a jump gets there, and the jump
  // leaves 0.7 of the strength.
  EXPECT_EQ(Lost(second), 70);
}

TEST_F(Bullets, MakeSideBulletsThatMakeNone) {
  EntityBase &hit = MakeMonster({0, 0, 3}), &left = MakeMonster({-3, 0, 3}), &right = MakeMonster({3, 0, 3});
  hero.m_EntityData->Modify_HitCreate2(1, 0.5f);
  FireAll().mBulletTransmit.SetAttack(100);
  Frames(60);
  // A side bullet that made more of its own could strike this one again, and the loss would pass
  // 100.
  EXPECT_EQ(Lost(hit), 100);
  EXPECT_GT(Lost(left), 0);
  EXPECT_EQ(Lost(left), Lost(right));
}

TEST_F(Bullets, ThatStayHitOnceASecondAndAgainWhenTouchedAnew) {
  row().SpecialAttribute = 1 + 16, row().Speed = 0, row().Ballistic = 4, row().AliveTime = 5000;
  EntityBase& monster = MakeMonster({0, 0, 0});
  BulletBase& area = Fire();
  area.mBulletTransmit.SetAttack(10);
  Frames(30);
  EXPECT_EQ(Lost(monster), 10);
  // By frame 90 the monster has been struck twice: at the first contact and a second later.
  Frames(60);
  EXPECT_EQ(Lost(monster), 20);
  monster.SetPosition({9, 0, 0});
  Frames(2);
  monster.SetPosition({0, 0, 0});
  Frames(2);
  // Only 4 frames have passed, so the new contact counts at once and does not wait for the second
  // to end.
  EXPECT_EQ(Lost(monster), 30);
  // This brings the total to 334 frames, more than the 300 that 5000 ms take.
  Frames(240);
  EXPECT_FALSE(area.GetInit()) << "its time is over";
}

// Only the nearest contact counts, and a wall or a friend was as near as whoever stood beside it.
TEST_F(Bullets, ThatStayHitAllWhoStandInThemWhateverElseDoes) {
  row().SpecialAttribute = 1, row().Speed = 0, row().Ballistic = 4, row().AliveTime = 500;
  AddBullet(1002, "<BulletBase/>", "<SphereCollider radius='0.6'/>");
  Row(1002) = row();
  // The copied row brought the id of the other bullet along.
  Row(1002).WeaponID = 1002;
  // With a radius of 0.6 the bullet touches this wall and the stone, whose faces are 0.4 away, as
  // well as the hero and all three monsters.
  MakeWall({0, 0.5f, 0.9f}, {8, 2, 1});
  MakeWall({-0.9f, 0.5f, 0}, {1, 2, 8}, "Bullet2Map");
  EntityBase* struck[] = {&MakeMonster({0, 0, 0.2f}), &MakeMonster({0.2f, 0, 0}), &MakeMonster({0, 0, -0.2f})};
  hero.SetPosition({0.1f, 0, 0.1f});
  GameLogic::CreateBullet(&hero, 1002, {0, 0.5f, 0}, 0)->mBulletTransmit.SetAttack(10);
  Frames(40);
  // The bullet lives for 30 frames, less than the second between two hits, so each monster is
  // struck exactly once.
  for (EntityBase* one : struck) EXPECT_EQ(Lost(*one), 10);
}

TEST_F(Bullets, LandWhereTheyWereThrown) {
  row().Ballistic = 2;
  EntityBase& target = MakeMonster({0, 0, 8});
  MakeWall({0, 0.5f, 4}, {8, 2, 1});
  BulletBase& bullet = Fire();
  bullet.SetTarget(&target);
  float highest = 0;
  for (int i = 0; i < 60 && bullet.GetInit(); ++i) {
    Frames(1);
    highest = std::max(highest, bullet.GetObject().Position().y);
  }
  // The wall's top is at 1.5 and the arc passes over it. The height is read once a frame, hence
  // the tolerance.
  EXPECT_NEAR(highest, 2, 0.1);
  EXPECT_GT(Lost(target), 0);
}

// Rocks came down in the wood, and who stood at the wall shot from behind it.
TEST_F(Bullets, StayInTheirRoom) {
  GameLogic::Map().CombineOffset = {-5, 4};
  GameLogic::Map().Read(CellGrid<int>(11, 9), tables.Goods_goods());  // up to 5.5 and 5.535
  BulletBase& behind = Fire(0, {0, 0.5f, 6});
  Frames(1);
  // A start at 6 lies beyond the room's edge at 5.5.
  EXPECT_FALSE(behind.GetInit());
  row().Ballistic = 2;
  BulletBase& thrown = Fire();
  thrown.SetTarget(&MakeMonster({0, 0, 12}));
  float furthest = 0;
  for (int i = 0; i < 90 && thrown.GetInit(); ++i) {
    furthest = std::max(furthest, thrown.GetObject().Position().z);
    Frames(1);
  }
  // The target at 12 is outside the room, so the shot has to come down short of the edge.
  EXPECT_NEAR(furthest, 5, 0.3);
  // The map is reached through GameLogic and not through the fixture, so it is emptied for whoever
  // comes next.
  GameLogic::Map().Clear();
}

TEST_F(Bullets, EndOnceAndGoBackAfterTheirDelay) {
  GameLogic::Release()->Game().SetRunning();
  row().DeadDelay = 500, row().Distance = 1000;
  BulletBase& bullet = Fire(90, {29.9f, 0.5f, 0});
  int back = 0;
  bullet.OnBulletCache = {[&] { ++back; }};
  // The delay of 500 ms lasts 30 frames: after 25 the bullet has ended but is still out, and after
  // 35 it is back.
  Frames(25);
  EXPECT_TRUE(bullet.Ended());
  EXPECT_TRUE(bullet.GetInit()) << "it stays outside of the field meanwhile";
  Frames(10);
  EXPECT_FALSE(bullet.GetInit());
  Frames(60);
  EXPECT_EQ(back, 1);
}

TEST_F(Bullets, WaitInTheirPoolsAndKeepNothingOfTheirLastFlight) {
  EntityBase& monster = MakeMonster({20, 0, 20});
  BulletBase &heros = Fire(), &monsters = Fire(0, {0, 0.5f, 0}, &monster);
  heros.AddCantHit(monster);
  heros.currentHitRatio = 0.1f;
  // The second DeInit must change nothing: the pool counts one idle bullet, not two.
  heros.DeInit(), heros.DeInit();
  monsters.DeInit();
  EXPECT_EQ(battle().PlayerBullet().Idle(kBullet), 1u);
  EXPECT_EQ(battle().Bullet().Idle(kBullet), 1u);

  Fire();
  // The hero's shot takes the one that the monster's left in Bullet(), but goes back to
  // PlayerBullet(), which then holds 1 + 1 = 2.
  EXPECT_EQ(battle().Bullet().Idle(kBullet), 0u);
  battle().Bullet().CacheAll();  // through a door
  EXPECT_EQ(battle().PlayerBullet().Idle(kBullet), 2u);
  battle().Bullet().CacheAll();
  EXPECT_EQ(battle().PlayerBullet().Idle(kBullet), 2u) << "those that are back are not taken back again";

  BulletBase* again = battle().PlayerBullet().Get(kBullet);
  again->Init(&hero, kBullet);
  // The ratio of 0.1 set above must not outlast Init.
  EXPECT_EQ(again->currentHitRatio, 1);
}

// One that stuck in a body was handed out again after the body had gone.
TEST_F(Bullets, EndWithTheBodyTheyStickIn) {
  row().DeadNode = 2, row().DeadDelay = 5000;
  EntityBase& monster = MakeMonster({0, 0, 3});
  engine::Ref<BulletBase> bullet = &Fire();
  Frames(30);
  // The bullet hangs below the monster's object now and is destroyed along with it, in the middle
  // of its delay of 5000 ms.
  ASSERT_TRUE(bullet->GetObject().IsBelow(monster.GetObject()));
  Destroy(&monster.GetObject());
  Frames(1);
  EXPECT_FALSE(bullet);
  // The manager must have dropped the destroyed bullet by now, since this call goes through those
  // it still counts.
  battle().Bullet().CacheAll();
  EXPECT_TRUE(Fire().GetInit());
}

TEST_F(Bullets, WithoutARowOrTemplateAreReportedOnce) {
  EXPECT_EQ(GameLogic::CreateBullet(&hero, 77, {}, 0), nullptr);
  EXPECT_EQ(GameLogic::CreateBullet(&hero, 1002, {}, 0), nullptr);
  EXPECT_EQ(GameLogic::CreateBullet(&hero, 1002, {}, 0), nullptr);
  // One report for 77, which has no row, and one for 1002, which has no template; the repeated
  // request adds none.
  EXPECT_EQ(reports.Take().size(), 2u);
}
