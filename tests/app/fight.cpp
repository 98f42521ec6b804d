// Fights as fingers play them, with the real rows, rooms, bodies and bullets.
#include "engine/graphics/graphics.h"
#include "engine/numbers.h"
#include "engine/scene.h"
#include "tables/characters.h"
#include "tests/ai/arena.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/entity_attack.h"
#include "weapons/shot_pattern.h"

using namespace engine;

namespace {

// Plays fights in the arena by finger and by frame, then looks at places, health and bullets. Walk
// holds the stick for a while, and Flying scans the scene for the bullets of one shooter. The hero
// fires by itself only in the test that calls LetShoot first. Other tests go through the weapon
// patterns and the soldier rows one by one and clear up after each, so that the next starts fresh.
struct Fights : Arena {
  static Vec3 At() { return Hero().position(); }
  // Pulls the stick that way for so many frames.
  void Walk(Vec2 way, int frames) {
    // The finger comes to rest 90 units from where it went down and stays there until LetGo: {0,
    // 1} ends at {360, 390}.
    play.Slide({360, 300}, Vec2{360, 300} + way * 90, 5, false);
    play.Frames(frames);
    play.LetGo();
  }
  static size_t Flying(const EntityBase& shooter) {
    size_t count = 0;
    for (BulletBase* bullet : Scene::Get().FindComponents<BulletBase>()) {
      // The bool adds one. Shooters are compared by address, so a second monster of the same kind
      // does not count.
      count += bullet->GetInit() && bullet->m_Entity == &shooter;
    }
    return count;
  }
  static void LetShoot() { BattleModuleData::Get().Challenge_DeInit(); }
};

TEST_F(Fights, WallsStonesAndWaterStopTheHero) {
  constexpr const char* kPonds = "c1r02_1";  // two of them, with a way between
  MapCreator& maps = GameLogic::Release()->MapCreatorCtrl();
  int size = maps.GetRoomResourceID(kPonds);
  maps.CreateMap({.roomctrl = GameLogic::Release()->Mode().RoomGenerate()->GetRoomCtrl(),
                  .roomid = 1,
                  .resourcesid = size,
                  .tmxid = kPonds});
  RemoveMonsters();
  // Walks much longer than the way is, so that the cell it returns is where something stopped the
  // hero.
  auto walk = [&](Cell from, Vec2 way) {
    Hero().SetPosition(GameLogic::Map().GetWorldPosition(from));
    Walk(way, 130);
    return GameLogic::Map().GetRoomXY(At());
  };
  // Rows count down as the stick is pushed up: from row 7 the hero gets past row 3 here, but only
  // to row 5 below the water.
  EXPECT_LT(walk({5, 7}, {0, 1}).y, 3) << "between the ponds";
  EXPECT_EQ(At().y, 0);
  EXPECT_EQ(walk({1, 7}, {0, 1}), (Cell{1, 5})) << "the water";
  EXPECT_EQ(walk({3, 12}, {0, 1}), (Cell{3, 10})) << "a stone";
  EXPECT_EQ(walk({5, 12}, {-1, 0}), (Cell{0, 12})) << "the wall";
}

TEST_F(Fights, TheHeroShootsTheNearestByItselfWhileItStands) {
  LetShoot();
  EntityBase& near = Monster(3016, {1, 0, 0});
  EntityBase& far = Monster(3016, {-3, 0, 4});
  // So much health that no hit kills: any loss shows a hit, and the near one stays the nearest.
  for (EntityBase* one : {&near, &far}) one->m_EntityData->MaxHP = one->m_EntityData->CurrentHP = 1'000'000;
  EXPECT_TRUE(play.Until(120, [&] { return near.m_EntityData->CurrentHP < 1'000'000; }));
  EXPECT_EQ(far.m_EntityData->CurrentHP, 1'000'000);
  play.Slide({360, 300}, {360, 390}, 5, false);
  play.Frames(90);  // what was under way has landed
  EXPECT_EQ(Flying(Hero()), 0u) << "it shoots while it runs";
  play.LetGo();
  EXPECT_TRUE(play.Until(60, [] { return Flying(Hero()) > 0; }));
}

// Who stood at a wall went into it instead, and with the next blow out of the room: nobody could end that fight.
TEST_F(Fights, WhoIsKnockedAwayFromAWallLeavesIt) {
  EntityBase& flower = Monster(3004, {0, 0, GameLogic::Map().FarEdge - 1});
  auto knock = [&](float way) {
    ASSERT_TRUE(flower.SetHitted({.backtatio = 2}));
    // Written after the hit, so that the push runs along z: 2 towards the far wall, -0.5 back into
    // the room.
    flower.HittedX = 0, flower.HittedY = way;
    play.Frames(10);
  };
  knock(2);
  float wall = flower.position().z;
  EXPECT_LT(wall, GameLogic::Map().FarEdge);
  knock(-0.5f);
  EXPECT_LT(flower.position().z, wall - 0.5f);
}

// Every pattern that content/ has.
TEST_F(Fights, EveryWeaponShoots) {
  auto& monster = Monster(3001);
  if (monster.GetAI()) monster.GetAI()->DeInit();  // no plans of its own
  int weapons = 0;
  for (const std::string& path : Resources::Get().PathsOf<ShotPattern>()) {
    // Drops the leading "Weapon", so that Weapon3001 gives 3001.
    int id = ParseNumber(std::string_view(path).substr(strlen("Weapon")), 0);
    if (id > 1'000'000 || (id >= 8001 && id <= 8004)) continue;  // the hero's
    // Healed before each pattern, or the hero would wear down over more than 150 of them.
    Hero().m_EntityData->CurrentHP = Hero().m_EntityData->MaxHP;
    play.Until(600, [&] { return !monster.m_AttackCtrl->GetAttacking(); });  // a storm takes long
    auto attack = MakeAttack();
    attack->Init(monster, id);
    EXPECT_TRUE(play.Until(120, [&] { return Flying(monster) > 0; })) << path;
    attack->UnInstall();
    // A bullet left over from this pattern would pass for a shot of the next one.
    for (BulletBase* bullet : Scene::Get().FindComponents<BulletBase>()) {
      if (bullet->GetInit()) bullet->DeInit();
    }
    ++weapons;
  }
  EXPECT_GT(weapons, 150);
}

TEST_F(Fights, EveryKindOfMonsterIsMade) {
  int made = 0;
  for (auto& row : Tables().Soldier_soldier().GetAllBeans()) {
    int id = row.CharID;
    bool tower = id > 8000;
    // The higher bound is asked first: 8001 is a tower, 5001 a boss, 3001 a soldier. Turned round,
    // towers would be looked for among the bosses.
    std::string family = tower ? "Game/Tower/Tower" : id > 5000 ? "Game/Boss/Boss" : "Game/Soldier/Soldier";
    std::string path = family + "Node" + ToText(id);
    auto node = Resources::Get().Load<Template>(path);
    auto* monster = node ? node->Instantiate(GameNode::m_Monster).Get<EntityCallBase>() : nullptr;
    ASSERT_TRUE(monster) << path;
    monster->Init(id);
    // A tower must have its collider off and the others on, which is what the != says.
    EXPECT_TRUE(monster->m_Body && monster->GetColliderEnable() != tower && monster->GetBossHP() > 0) << path;
    play.Frames(1);
    monster->DeInit();
    ++made;
  }
  EXPECT_GT(made, 150);
}

TEST_F(Fights, LookAsBefore) {
  struct {
    int id;
    Vec3 place;
  } constexpr kMonsters[] = {{3001, {-3.5f, 0, 3}},  {3002, {0, 0, 3.6f}},     {3008, {3.4f, 0, 2.4f}},
                             {3005, {-4, 0, -0.6f}}, {3011, {4.2f, 0, -1.2f}}, {3015, {2.3f, 0, 0.6f}}};
  for (auto& [id, place] : kMonsters) {
    auto& monster = Monster(id, place);
    // Without an AI they keep their places, and the picture comes out the same each time.
    if (monster.GetAI()) monster.GetAI()->DeInit();
  }
  play.Frames(30);
  EXPECT_TRUE(LooksAsBefore(Graphics::Get().TakePicture(360, 640), "battle"));
}

}  // namespace
