// Who is found: near, in sight, in a sector, behind a wall.
#include "battle/layer_manager.h"
#include "tests/battle/fight.h"

namespace {

using engine::Object;
using engine::Vec3;

struct Targets : Fight {
  EntityManager& all = GameLogic::Release()->Entity();
  EntityBase& hero = MakeHero();

  EntityBase& At(Vec3 place, int id = 3001) {
    EntityBase& made = Make<TestMonster>(id);
    made.SetPosition(place);
    return made;
  }
  void Wall(Vec3 place) {
    Object& wall = Object::Make("wall");
    wall.SetLayer(LayerManager::Get().MapOutWall);
    wall.Add<engine::BoxCollider>();
    wall.SetPosition(place);
  }
};

TEST_F(Targets, TheNearestThatCanBeHit) {
  EXPECT_EQ(all.FindTargetInCamera(), nullptr);
  EntityBase& hidden = At({0, 0, 3});
  EntityBase& open = At({5, 0, 0});
  EntityBase& same = At({-5, 0, 0});
  EntityBase& sunken = At({1, -2, 0});
  // The wall hides the one at 3. The sunken one, about 2.2 away, is passed over too, and of the
  // two at 5 the one made first wins.
  Wall({0, 0, 1.5f});
  EXPECT_EQ(all.FindTargetInCamera(), &open);
  EXPECT_EQ(all.FindTargetExclude(&open), &same);
  // GetNearTarget looks through walls but still skips the sunken one; GetNearEntity takes that one
  // as well.
  EXPECT_EQ(all.GetNearTarget(hero), &hidden);
  EXPECT_EQ(all.GetNearEntity(hero, 3, false), &sunken);
  open.ChangeHP(nullptr, -500);
  same.ChangeHP(nullptr, -500);
  EXPECT_EQ(all.FindTargetInCamera(), &hidden) << "better than none";
  // Unlike FindTargetInCamera, this search does not settle for someone behind a wall.
  EXPECT_EQ(all.FindTargetExclude(nullptr), nullptr);
  EXPECT_EQ(all.GetActiveEntityCount(), 2);
}

TEST_F(Targets, SectorsReachOverNorth) {
  EntityBase& east = At({0.2f, 0, 2});
  EntityBase& west = At({-1, 0, 2});
  At({2, 0, 0});
  At({0, 0, 9});
  // The 20 counts to each side of 350, so the sector runs from 330 over north to 10. East stands
  // at about 5.7 degrees and west at about 333.4; the one at 90 degrees and the one 9 away fall
  // outside.
  EXPECT_EQ(EntityManager::List(all.GetSectorEntities(hero, 5, 350, 20, false)), (EntityManager::List{&east, &west}));
  EXPECT_TRUE(all.GetSectorEntities(hero, 5, 180, 20, false).empty());
  EXPECT_EQ(EntityManager::List(all.GetSectorEntities(east, 5, 180, 20, false)), (EntityManager::List{&hero}));
  EXPECT_EQ(all.GetRoundEntities(east, 3, false).size(), 2u);
  EXPECT_EQ(all.GetRoundEntities(hero, 20, false).size(), 4u);
}

TEST_F(Targets, ArrowsJumpToTheirLikeThatTheyReach) {
  EntityBase& hit = At({0, 0, 0});
  EntityBase& behind = At({0, 0, 3});
  At({7.5f, 0, 0});
  // Nearer than the other monsters, but a 5001 is not the like of a 3001, so it is passed over;
  // the one at 7.5 is too far.
  At({1, 0, 0}, 5001);
  Wall({0, 0, 1.5f});
  EXPECT_EQ(all.FindArrowEject(hit), &behind) << "behind a wall is better than nothing";
  EntityBase& open = At({3, 0, 0});
  EXPECT_EQ(all.FindArrowEject(hit), &open);
}

TEST_F(Targets, ARandomOneFromAPlaceOn) {
  EntityBase& first = At({1, 0, 0});
  At({99, 0, 0});
  EntityBase& last = At({2, 0, 0});
  // Draw 1 lands on the one at 99, beyond the 10 allowed, and the search goes on to the next that
  // fits, which is the last.
  ints = {0, 1, 2};
  EXPECT_EQ(all.GetRandomEntity(hero, 10, false), &first);
  EXPECT_EQ(all.GetRandomEntity(hero, 10, false), &last);
  EXPECT_EQ(all.GetRandomEntity(hero, 10, false), &last);
}

TEST_F(Targets, TeamsFollowTheParent) {
  auto& pet = Make<EntityBabyBase>(2001);
  EXPECT_EQ(GameLogic::GetTeam(&pet), 2);
  pet.SetParent(&hero);
  EXPECT_EQ(GameLogic::GetTeam(&pet), 1);
  EXPECT_EQ(GameLogic::GetTeam(nullptr), 0);
}

TEST_F(Targets, StonesCrossALine) {
  EntityBase& other = At({0, 0, 5});
  EXPECT_FALSE(GameLogic::CheckLine(hero, other));
  Object& stone = Object::Make("stone");
  stone.SetLayer(LayerManager::Get().Stone);
  stone.Add<engine::BoxCollider>();
  // The stone's centre is 0.9 beside the line between the two, and it still counts as crossing.
  stone.SetPosition({0.9f, 0, 2});
  EXPECT_TRUE(GameLogic::CheckLine(hero, other));
}

// Whoever died inside the loop and asked again changed the list that was being walked.
TEST_F(Targets, AnAnswerIsTheAskersOwn) {
  EntityManager& all = GameLogic::Release()->Entity();
  EntityBase& hero = MakeHero();
  for (int i = 0; i < 5; ++i) Make<TestMonster>(3001);
  int hit = 0;
  for (auto& one : all.GetRoundEntities(hero, 50, false)) {
    one->ChangeHP(nullptr, -500);
    // Before the increment, hit is the number killed earlier, and this one has just died, so 4
    // remain after the first and 0 after the fifth.
    EXPECT_EQ(all.GetRoundEntities(hero, 50, false).size(), size_t(4 - hit++));
  }
  EXPECT_EQ(hit, 5);
}

}  // namespace
