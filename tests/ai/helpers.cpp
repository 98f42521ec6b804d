// Those who act and are no monsters: pets, parts of bodies, traps, a hero that plays by itself. And what keeps monsters
// from acting.
#include "actors/entity_hero_ai.h"
#include "core/ask.h"
#include "tests/ai/arena.h"

using namespace engine;

namespace {

// Puts pets, body parts, traps, a hero that plays by itself and bosses into the emptied room and
// measures what they do: the health a victim loses, the shots in the air, the way walked. Arena
// begins with attacks switched off; a test that needs them calls Fight(true), which replaces the
// whole challenge. Loses refills its victim before each frame and adds up the losses, so that a
// dummy can be shot at for seconds. The loops over ids that add pets, parts or traps remove each
// one before the next has its turn.
struct Helpers : Arena {
  void Fight(bool may) {
    auto rules = MakeOwn<battle::Challenge>();
    rules->rules.AttackEnable = may;
    BattleModuleData::Get().SetChallenge(std::move(rules));
  }
  // How much that one loses in so many frames.
  int64_t Loses(EntityBase& victim, int frames) {
    int64_t lost = 0;
    for (; frames > 0; --frames) {
      // Losses count frame by frame: hits of 30 in two different frames make 60, though the health
      // was full again between them.
      victim.m_EntityData->CurrentHP = victim.m_EntityData->MaxHP;
      Frames(1);
      lost += victim.m_EntityData->MaxHP - victim.m_EntityData->CurrentHP;
    }
    return lost;
  }
  EntityBase& Pet(int id) {
    auto node = Resources::Get().Load<Template>("Game/Baby/BabyNode" + std::to_string(id));
    auto& pet = *node->Instantiate(GameNode::m_Battle).Get<EntityBabyBase>();
    pet.SetPosition({2, 0, -4});
    // Owner and place are set before Init, as Arena::Monster sets place and rank.
    pet.SetParent(&Hero());
    pet.Init(id);
    return pet;
  }
};

TEST_F(Helpers, PetsShootInAFightAndStayNearTheirOwner) {
  Fight(true);
  for (int id = 2001; id <= 2012; ++id) {
    EntityBase& pet = Pet(id);
    // Attacks are allowed here, so the hero would shoot too. Without its attack control, what the
    // dummy loses is the pet's doing.
    auto hero = std::move(Hero().m_AttackCtrl);
    EntityBase& dummy = Monster(3016, {0, 0, 0});
    EXPECT_GT(Loses(dummy, 600), 0) << id;
    Hero().m_AttackCtrl = std::move(hero);
    EXPECT_LT((pet.position() - Hero().position()).Length(), 8) << id;
    GameLogic::Release()->Entity().RemoveBaby(pet);
    Clear();
  }
}

TEST_F(Helpers, PartsOfBodiesFightForTheirOwner) {
  for (int id = 1801; id <= 1807; ++id) {
    EntityBase* part = Hero().CreatePartBody(id, {1, 0, -3}, 0);
    ASSERT_TRUE(part) << id;
    // Fight is not called here: the hero stays peaceful, and the loss comes from the part.
    EntityBase& dummy = Monster(3016, {0, 0, 0});
    EXPECT_GT(Loses(dummy, 500), 0) << id;
    GameLogic::Release()->Entity().RemovePartBody(*part);
    Clear();
  }
}

TEST_F(Helpers, TrapsShootWhenTheFloorsButtonIsStruckAndInWaves) {
  // Arena::Monster cannot make these: it would take 8002 for a boss, as it does every id from 5000
  // on.
  auto made = [&](int id) -> EntityCallBase& {
    auto node = Resources::Get().Load<Template>("Game/Tower/TowerNode" + std::to_string(id));
    auto& trap = *node->Instantiate(GameNode::m_Monster).Get<EntityCallBase>();
    trap.SetPosition({0, 0, 0});
    trap.Init(id);
    return trap;
  };
  auto& room = core::Ask<battle::Newcomers>();
  auto flying = [] { return GameLogic::Release()->Bullet().Flying(); };
  for (int id = 8002; id <= 8005; ++id) {
    auto& trap = made(id);
    Frames(60);
    EXPECT_EQ(flying(), 0u) << id;
    room.Event_Button1101();
    // The first shot is there without a frame being played; the other two follow within the next
    // 30.
    EXPECT_EQ(flying(), 1u) << id;
    Frames(30);
    EXPECT_EQ(flying(), 3u) << id;
    room.Event_Button1101();
    GameLogic::Release()->Entity().RemoveTower(trap);
    // Clears the first shot of the second volley and the three before it, so that whatever flies
    // later could only be new.
    GameLogic::Release()->Bullet().CacheAll();
    Frames(30);
    EXPECT_EQ(flying(), 0u) << id << " is gone, and two of its shots with it";
  }
  made(8001);
  Frames(60);
  room.Event_Wave(2);
  Frames(33);
  EXPECT_EQ(flying(), 8u);
  // Wave 0 stops the trap: 60 frames bring nothing, where 33 were enough for eight shots.
  room.Event_Wave(0);
  GameLogic::Release()->Bullet().CacheAll();
  Frames(60);
  EXPECT_EQ(flying(), 0u);
}

TEST_F(Helpers, AHeroThatPlaysByItselfStrollsAndShoots) {
  Fight(true);
  Object& object = Resources::Get().Load<Template>("Game/Soldier/SoldierNode3016")->Instantiate(GameNode::m_Monster);
  // The body of a monster is borrowed; its own entity goes before the hero is added.
  Destroy(object.Get<EntityBase>());
  auto& hero = object.Add<EntityHeroAI>();
  hero.SetPosition({0, 0, 3});
  hero.Init(1001);
  hero.m_EntityData->MaxHP = hero.m_EntityData->CurrentHP = 1'000'000'000;  // outlives the test
  size_t most = 0;
  float way = 0;
  Vec3 before = hero.position();
  for (int i = 0; i < 600; ++i) {
    Frames(1);
    // Added up frame by frame, so that strolling to and fro counts too.
    way += (hero.position() - before).Length();
    before = hero.position();
    // Both managers are asked, so it does not matter which of them holds its shots.
    most = std::max(most, GameLogic::Release()->Bullet().Flying() + GameLogic::Release()->PlayerBullet().Flying());
  }
  EXPECT_GT(most, 0u);
  EXPECT_GT(way, 1);
}

TEST_F(Helpers, BombsAreFledFrom) {
  auto& monster = Monster(3106, {0, 0, 0});
  auto& bombs = GameLogic::Map().BombRun();
  bombs.BombRun_Init(CellGrid<int>(11, 17));
  for (int round = 0; round < 5; ++round) {
    // The middle of the cell in which the monster stands now, so each round threatens it where the
    // last one left it. Kept, because the bomb must be withdrawn from the same place after the
    // monster has fled.
    Vec3 place = GameLogic::Map().GetWorldPosition(GameLogic::Map().GetRoomXY(monster.position()));
    bombs.BombRun_Use(place, 2);
    Frames(150);
    EXPECT_FALSE(bombs.BombRun_is_danger(GameLogic::Map().GetRoomXY(monster.position()))) << round;
    bombs.BombRun_Cache(place);
  }
}

TEST_F(Helpers, ABossWaitsUntilItWasIntroduced) {
  struct : core::Answers<battle::Guide> {
    bool needed = true;
    bool NeedShowBossInfo() const override { return needed; }
  } guide;
  for (int id : {5001, 5003, 5016, 5031}) {
    // The round before left it false.
    guide.needed = true;
    auto& boss = Monster(id);
    Frames(200);
    // Taken after 200 frames, so that settling into place is not mistaken for a move. From here on
    // the position must stay exactly equal.
    Vec3 place = boss.position();
    GameLogic::Release()->Bullet().CacheAll();
    Frames(100);
    EXPECT_EQ(boss.position(), place) << id;
    EXPECT_EQ(GameLogic::Release()->Bullet().Flying(), 0u) << id;
    guide.needed = false;
    EXPECT_TRUE(play.Until(300, [&] {
      return boss.position() != place || GameLogic::Release()->Bullet().Flying() > 0;
    })) << id;
    Clear();
  }
}

// Who walked on to where it appears lost half of his health before he saw it.
TEST_F(Helpers, ABossHurtsNobodyBeforeItWasIntroduced) {
  struct : core::Answers<battle::Guide> {
    bool needed = true;
    bool NeedShowBossInfo() const override { return needed; }
  } guide;
  Monster(5011, Hero().position());
  int64_t whole = Hero().m_EntityData->CurrentHP;
  // Played directly, because Arena's Frames would refill the hero's health and hide a blow.
  play.Frames(200);
  EXPECT_EQ(Hero().m_EntityData->CurrentHP, whole);
  guide.needed = false;
  play.Frames(60);
  EXPECT_EQ(Hero().m_EntityData->CurrentHP, whole) << "it has time to step back";
  // Shows that the boss can hurt at all, or the checks above would prove nothing.
  EXPECT_TRUE(play.Until(60, [&] { return Hero().m_EntityData->CurrentHP < whole; }));
}

TEST_F(Helpers, ElitesKnowASkillMore) {
  for (int id : {3043, 3051, 3104}) {
    EXPECT_TRUE(Monster(id).GetSkillList().empty()) << id;
    // The rank is set before Init runs, and the list grows from none to one.
    EXPECT_EQ(Monster(id, {}, true).GetSkillList().size(), 1u) << id;
  }
}

}  // namespace
