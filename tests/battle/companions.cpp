// Who and what goes with an entity: pets, helpers that skills raise, objects that circle around it.
#include "core/ask.h"
#include "tests/battle/fight.h"

using engine::Object;
using engine::Vec3;

namespace {

// Supplies small templates for the helpers and the circling objects, so that the tests can make,
// count and place them without the game's own content. The tests then let frames pass, change
// rooms or remove one companion, and look at where the others are. Places around an owner are
// worked out anew whenever one joins or leaves, so the order of adding decides who stands where.
struct Companions : Fight {
  Companions() {
    for (int id : {1801, 1803}) {
      AddTemplate("Game/PartBody/PartBodyNode" + std::to_string(id),
                  "<object name='x'><CapsuleCollider/><HitEdit/><EntityPartBodyBase/></object>");
    }
    AddTemplate("Effect/Swords", "<object name='x'><object name='0' position='0 1 0'/><object name='1'/></object>");
    AddTemplate("Effect/Wall", "<object name='x'/>");
  }
  static float Heading(const EntityBase& around, Vec3 place) {
    Vec3 way = place - around.position();
    // 0 lies along z and the angle grows towards x: a way of (3, 0, 0) is 90 and one of (-3, 0, 0)
    // is -90, returned as 270.
    float angle = std::atan2(way.x, way.z) * engine::kRadToDeg;
    // The small margin keeps a zero that was rounded slightly below from turning into nearly 360.
    return angle < -0.01f ? angle + 360 : angle;
  }
};

TEST_F(Companions, PetsComeAlongIntoTheNextRoom) {
  EntityBase& hero = MakeHero();
  Object& object = Object::Make("pet");
  object.Add<HitEdit>();
  object.Add<engine::CapsuleCollider>();
  auto& pet = object.Add<EntityBabyBase>();
  pet.SetParent(&hero);
  // Given before Init and before the pet is on the list, the bonus must still be there once the
  // pet is ready.
  Change(hero, {"Baby:Attack + 30"});
  pet.Init(2001);
  hero.m_EntityData->AddBaby(pet);
  EXPECT_EQ(pet.m_EntityData->attribute.AttackValue.Value(), 30);
  EXPECT_FALSE(pet.GetColliderEnable());
  hero.m_EntityData->Modify_BabyResistBullet(1);
  EXPECT_TRUE(pet.GetColliderEnable());

  hero.SetPosition({3, 0, 8});
  // The draws are an angle and a distance: 0.5 at 30 degrees is 0.25 along x and 0.433 along z,
  // added to the hero's place.
  floats = {30, 0.5f};
  GameLogic::Release()->Game().OnGotoNextRoom();
  EXPECT_NEAR((pet.position() - Vec3{3.25f, 0, 8.433f}).Length(), 0, 1e-3f);
  // An index outside 0 to 2 is held at the nearer end.
  EXPECT_EQ(EntityBase::GetBabyGroundPos(7), EntityBase::GetBabyGroundPos(2));
  EXPECT_EQ(EntityBase::GetBabyGroundPos(-3), EntityBase::GetBabyGroundPos(0));
}

TEST_F(Companions, OnlySoManyHelpersLiveAtATime) {
  EntityBase& hero = MakeHero();
  // The third id has no template, so not even one can be made. The bound of 20 ends the loop
  // should a limit fail.
  for (auto [id, most] : {std::pair{1801, 10}, {1803, 8}, {1999, 0}}) {
    int made = 0;
    while (made < 20 && hero.CreatePartBody(id, {1, 0, 1}, id == 1801 ? 0.5f : 0)) ++made;
    EXPECT_EQ(made, most) << id;
  }
  // Just over the half second given to 1801. The 1803 were made with a time of 0, which means no
  // end, and still fill their limit.
  Frames(32);
  EXPECT_TRUE(hero.CreatePartBody(1801, {}, 0)) << "the time of the others is over";
  EXPECT_FALSE(hero.CreatePartBody(1803, {}, 0)) << "these stay";
  GameLogic::Release()->Game().OnGotoNextRoom();
  EntityPartBodyBase* helper = hero.CreatePartBody(1803, {}, 0);
  ASSERT_TRUE(helper) << "they stayed behind";
  GameLogic::SendHit_Skill(helper, -500);
  EXPECT_FALSE(helper->GetIsDead());
}

TEST_F(Companions, SwordsAndShieldsCircle) {
  EntityBase& hero = MakeHero();
  Object &first = *GameLogic::EffectGet("Effect/Swords"), &second = *GameLogic::EffectGet("Effect/Swords");
  hero.m_Orbits.AddNewRotateSword(first);
  // The two swords are moved 0.3 to either side, and the height from the template stays.
  EXPECT_EQ(first.Find("0")->LocalPosition(), (Vec3{0.3f, 1, 0}));
  EXPECT_EQ(first.Find("1")->LocalPosition(), (Vec3{-0.3f, 0, 0}));
  hero.m_Orbits.AddNewRotateSword(second);
  // Each object carries two swords opposite each other, so a quarter turn spreads all four. A
  // shield is single, and the second stands at 180.
  EXPECT_NEAR(second.LocalEuler().y, 90, 1e-3f) << "four swords, evenly";
  Object &wall = *GameLogic::EffectGet("Effect/Wall"), &other = *GameLogic::EffectGet("Effect/Wall");
  hero.m_Orbits.AddNewRotateShield(wall);
  hero.m_Orbits.AddNewRotateShield(other);
  EXPECT_NEAR(other.LocalEuler().y, 180, 1e-3f);
  Frames(10);
  // In the same ten frames swords turn by 4 degrees each and shields by 1.
  EXPECT_NEAR(first.Euler().y, 40, 1e-2f);
  EXPECT_NEAR(wall.Euler().y, 10, 1e-2f);

  hero.m_Orbits.RemoveRotateSword(&first);
  EXPECT_FALSE(first.Active()) << "back in its pool";
  // The one left is placed as the first of a new ring.
  EXPECT_NEAR(second.LocalEuler().y, 0, 1e-3f);
}

TEST_F(Companions, FollowersCloseUp) {
  EntityBase& hero = MakeHero();
  hero.SetPosition({5, 0, 5});
  EntityBase* followers[] = {&Make<TestMonster>(3001), &Make<TestMonster>(3001), &Make<TestMonster>(3001)};
  // Who is not in the ring is sent to the owner itself.
  EXPECT_EQ(hero.m_Orbits.GetRotateFollowPosition(*followers[0]), hero.position());
  auto expect = [&](std::initializer_list<std::pair<int, float>> places) {
    for (auto [who, angle] : places) {
      Vec3 place = hero.m_Orbits.GetRotateFollowPosition(*followers[who]);
      EXPECT_NEAR((place - hero.position()).Length(), 3, 1e-3f);
      EXPECT_NEAR(Heading(hero, place), angle, 0.1f) << who;
    }
  };
  for (EntityBase* one : followers) hero.m_Orbits.AddRotateFollow(*one);
  // Adding one twice must not take a second place, or the angles would be 90 apart instead of 120.
  hero.m_Orbits.AddRotateFollow(*followers[0]);
  expect({{0, 0}, {1, 120}, {2, 240}});
  Frames(10);
  hero.m_Orbits.RemoveRotateFollow(*followers[1]);
  // The ring has turned by 30 in ten frames. The two that remain are spread by 180 from there: 30
  // and 210.
  expect({{0, 30}, {2, 210}});
  // Follower 1 has left already, so this also removes one that is not in the ring.
  for (EntityBase* one : followers) hero.m_Orbits.RemoveRotateFollow(*one);
  EXPECT_EQ(hero.m_Orbits.GetRotateFollowPosition(*followers[0]), hero.position()) << "an empty ring divided by zero";
}

TEST_F(Companions, WhoSummonsHearsWhoIsGone) {
  struct Mind : battle::Mind {
    std::string* told;
    void RemoveMove() override { *told += "stands "; }
    void DeadBefore() override { *told += "dies "; }
    void RemoveCall(int id, Vec3) override { *told += "lost " + std::to_string(id) + " "; }
    void DeInit() override { *told += "ends "; }
  };
  std::string told;
  struct Minds : core::Answers<battle::Behaviours> {
    std::string* told;
    engine::Own<battle::Mind> Make(int id) const override {
      // Only the summoner gets a mind. The empty result leaves the other entity without one, so
      // everything told comes from the summoner.
      if (id != 3001) return {};
      auto mind = engine::MakeOwn<Mind>();
      mind->told = told;
      return mind;
    }
  } minds;
  // Must be set before the first monster is made, as Make copies the pointer into each new mind.
  minds.told = &told;
  auto& summoner = Make<TestMonster>(3001);
  auto& summoned = Make<TestMonster>(3002);
  summoned.SetParent(&summoner);
  summoned.ChangeHP(nullptr, -9999);
  EXPECT_EQ(told, "lost 3002 ");
  summoner.ChangeHP(nullptr, -9999);
  // The order matters: movement stops first, then the mind hears of the death, and only then does
  // it end.
  EXPECT_EQ(told, "lost 3002 stands dies ends ");
}

}  // namespace
