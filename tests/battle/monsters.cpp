// Monsters made from their rows: what they do to whom they touch, how hits push them, what they leave behind, and those
// that are not like the others.
#include "actors/entity_monster_base.h"
#include "battle/layer_manager.h"
#include "battle/special_entities.h"
#include "core/ask.h"
#include "tables/characters.h"
#include "tests/battle/fight.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"
#include "weapons/bullets/classes.h"

using engine::Object;
using engine::Vec3;

namespace {

// The fixture itself answers for the room: calls that would drop goods or check the door end in
// its fields, where a test reads them.
struct Monsters : Fight, core::Answers<battle::Room> {
  EntityMonsterBase& Monster(int id, Vec3 at = {}) {
    auto& monster = Make<EntityMonsterBase>(id);
    monster.SetPosition(at);
    monster.GetObject().SetLayer(LayerManager::Get().Player);
    return monster;
  }

  std::vector<BattleDropData> dropped;
  int radius = 0, doorChecks = 0;
  void CreateGoods(Vec3, const std::vector<BattleDropData>& list, int within, EntityBase*) override {
    // Holds the last list alone, so a test that kills more than one has to clear it in between.
    dropped = list;
    radius = within;
  }
  void CheckOpenDoor() override { ++doorChecks; }
};

TEST_F(Monsters, HurtWhomTheyTouchAndGoOnWhileItLasts) {
  EntityBase& hero = MakeHero();
  int hits = 0;
  hero.OnHitted.Add({&hero, [&](EntityBase*, int64_t) { ++hits; }});
  auto& monster = Monster(3001, {5, 0, 0});
  auto& other = Monster(3002, {5.2f, 0, 0});
  // The two stand 0.2 apart for longer than the 72 frames between touches, so harm between
  // monsters would show in the HP checked below.
  Frames(100);
  for (int layer : {LayerManager::Get().Player, LayerManager::Get().Fly}) {
    hits = 0;
    hero.GetObject().SetLayer(layer);
    hero.SetPosition({4.3f, 0, 0});
    other.SetPosition({5, 0, 9});
    Frames(3);
    EXPECT_EQ(hits, 1) << "at once";
    // 1.2 seconds are 72 frames at 60 a second: 3 + 68 = 71 is just short of the second hit, and 5
    // more go past it.
    Frames(68);
    EXPECT_EQ(hits, 1);
    Frames(5);
    EXPECT_EQ(hits, 2) << "after 1.2 seconds";
    hero.SetPosition({0, 0, 0});
    Frames(150);
    EXPECT_EQ(hits, 2);
  }
  EXPECT_EQ(other.m_EntityData->CurrentHP, other.m_EntityData->MaxHP) << "they do not hurt each other";
  hero.SetPosition({4.3f, 0, 0});
  monster.ChangeHP(nullptr, -9999);
  Frames(80);
  EXPECT_EQ(hits, 2) << "the dead hurt nobody";
}

TEST_F(Monsters, AHitPushesForFourSteps) {
  auto& monster = Monster(3001);
  ASSERT_TRUE(monster.SetHitted({.backtatio = 0.5f}));
  // The speed falls by 5 at each fixed step, and the state stays Hitted through the step at 0; the
  // step after that returns to Normal.
  for (float speed : {15.f, 10.f, 5.f, 0.f}) {
    monster.UpdateFixed();
    EXPECT_EQ(monster.m_State, EntityState::Hitted);
    EXPECT_FLOAT_EQ(monster.HittedV, speed);
    // Sent in the middle of the push, a stronger hit neither restarts it nor raises the speed: the
    // next step is still 5.
    if (speed == 10) monster.SetHitted({.backtatio = 1});  // changes nothing
  }
  monster.UpdateFixed();
  EXPECT_EQ(monster.m_State, EntityState::Normal);
  Vec3 from = monster.position();
  GameLogic::SendHit_Bullet(&monster, &MakeHero(), -10, HitType::Normal, Bullet(1));
  Frames(20);
  EXPECT_NEAR((monster.position() - from).z, 1, 1e-3f) << "the way of the bullet";
  monster.SetSuperArmor(true);
  EXPECT_FALSE(monster.SetHitted({}));
  EXPECT_EQ(monster.m_State, EntityState::Normal);
}

// They heaped up where the hero stood, and looked like one.
TEST_F(Monsters, WhoWalkToOnePlaceStandSideBySide) {
  std::vector<EntityMonsterBase*> walkers;
  // They start 0.2 apart, closer than the 0.5 demanded at the end, and the walk draws them
  // together, so the bodies themselves have to keep the distance.
  for (int i = 0; i < 4; ++i) walkers.push_back(&Monster(3001, {0.2f * float(i), 0, 3}));
  for (int frame = 0; frame < 180; ++frame) {
    for (auto* one : walkers) {
      Vec3 way = Vec3{} - one->position();
      if (way.Length() > 0.6f) one->SelfMoveBy(way.Normalized() * (1.5f / 60));
    }
    Frames(1);
  }
  for (auto* one : walkers) {
    for (auto* other : walkers) {
      EXPECT_TRUE(one == other || (one->position() - other->position()).Length() > 0.5f);
    }
  }
}

TEST_F(Monsters, DieAndDrop) {
  GameLogic::Release()->Game().SetRunning();
  auto kill = [&](EntityMonsterBase& monster) {
    // Clearing first keeps the last monster's goods from being read as this one's when nothing is
    // dropped.
    dropped.clear();
    monster.ChangeHP(nullptr, -99999);
    std::string found;
    for (auto& one : dropped) found += std::to_string(int(one.childtype)) + " ";
    return found;
  };
  // The scripted draw decides the heart, 1001: 19.9 gives it and 20 does not, so the bound of 20
  // itself is outside.
  floats = {19.9f};
  EXPECT_EQ(kill(Monster(3001)), "3002 3001 3001 1001 ") << "experience in large and small pieces, and a heart";
  EXPECT_EQ(radius, 3);
  floats = {20};
  EXPECT_EQ(kill(Monster(3001)), "3002 3001 3001 ");
  auto& summoned = Monster(3001);
  summoned.bCall = true;
  EXPECT_EQ(kill(summoned), "");
  kill(Monster(5002));
  EXPECT_EQ(BattleModuleData::Get().GetKillMonsters(), 3);
  EXPECT_EQ(BattleModuleData::Get().GetKillBoss(), 1);
  EXPECT_EQ(doorChecks, 4);
  GameLogic::Release()->Game().roomState = RoomState::Over;
  EXPECT_EQ(kill(Monster(3001)), "");
  Frames(120);
  EXPECT_EQ(GameLogic::Release()->Entity().GetEntities().size(), 0u);
}

TEST_F(Monsters, TheRunMakesThemStronger) {
  BattleModuleData::Get().EnterRoom(1);
  EXPECT_EQ(Monster(3003).m_EntityData->MaxHP, 150);
  auto& object = Object::Make("elite");
  object.Add<engine::CapsuleCollider>();
  object.Add<HitEdit>();
  auto& elite = object.Add<EntityMonsterBase>();
  // The elite flag and type go in before Init, so that it finds them when the HP is set up: 300
  // against the 150 of a plain 3003.
  elite.m_bElite = true;
  elite.SetEntityType(EntityType::Elite);
  elite.Init(3003);
  EXPECT_EQ(elite.m_EntityData->MaxHP, 300);
  EXPECT_EQ(elite.HPSliderName, "HPSlider_Elite");
}

TEST_F(Monsters, EverySpecialOneIsMade) {
  for (int id : {3002, 3005, 3016, 3019, 3020, 3032, 3037, 3039, 3041, 3054, 3072, 3079,
                 3082, 3086, 3089, 3113, 5004, 5008, 5014, 5018, 5021, 5023, 5027}) {
    SCOPED_TRACE(id);
    // The scripted 3 serves those that face a diagonal: 45 + 3 * 90 = 315. It is cleared again so
    // that it does not leak into later draws.
    ints = {3};  // the last of four diagonals
    auto& monster = Monster(id);
    ints.clear();
    float facing = id == 3041 ? 0 : id == 5004 || id == 5014 ? 315 : 180;
    EXPECT_FLOAT_EQ(monster.m_AttackCtrl->GetCurrentAngle(), facing);
    bool armed = std::set{3005, 3032, 3054, 3082, 3113, 5008}.count(id) > 0;
    EXPECT_EQ(bool(monster.m_Weapon), armed);
    EXPECT_EQ(!monster.GetDivideID().empty(), (std::set{3019, 3020, 5004, 5027}.count(id) > 0));
    EXPECT_TRUE(monster.GetColliderEnable());
    EXPECT_FLOAT_EQ(monster.m_Body->GetObject().LocalPosition().z, id == 5023 ? -5 : 0);
    int64_t bar = id == 5004 || id == 5014 ? 500 + 14 * 100
                  : id == 5018             ? 500 + 800
                  : id == 5027             ? 500 + 1800
                                           : monster.m_EntityData->MaxHP;
    // Those that split add the full HP of two of what they become, so 3019 shows its own MaxHP and
    // twice that of 3002.
    for (auto [splits, into] : {std::pair{3019, 3002}, {3020, 3011}, {3089, 3103}}) {
      if (id == splits) bar += 2 * GameLogic::GetMaxHP(into);
    }
    EXPECT_EQ(monster.GetBossHP(), bar);
    Frames(1);
    monster.ChangeHP(nullptr, -99999);
  }
  for (int id : {8001, 8002, 8003, 8004, 8005}) {
    auto& tower = Make<EntityTowerBase>(id);
    EXPECT_FALSE(tower.GetColliderEnable());
    EXPECT_FLOAT_EQ(tower.m_AttackCtrl->GetCurrentAngle(), 0);
  }
  Frames(120);
}

TEST_F(Monsters, StrengthEndsWithDeath) {
  constexpr const char* kEffect = "Effect/Battle/effect_strengh";
  AddTemplate(kEffect, "<object name='x'/>");
  // The effect goes back to the cache with a Ref kept to it, so the monster picks up this very
  // object and the test can follow it.
  engine::Ref<Object> effect = GameLogic::EffectGet(kEffect);
  GameLogic::EffectCache(effect.get());
  auto& monster = Monster(3113);
  EXPECT_TRUE(effect->Active());
  monster.ChangeHP(nullptr, -9999);
  // It must still exist and be inactive: put away for the next user, not destroyed with the body.
  ASSERT_TRUE(effect);
  EXPECT_FALSE(effect->Active()) << "it stayed on the body, which the next monster takes over";
}

TEST_F(Monsters, SomeAnswerHits) {
  AddBulletClasses(engine::Classes::Get());
  AddTemplate("Game/Bullet/Bullet1", "<object name='x'><BulletBase/><SphereCollider/></object>");
  // The row is changed in place, so this has to come before the monster is made from it.
  const_cast<TableTool::Character_Char*>(tables.Character_Char().GetBeanById(3086))->WeaponID = 1;
  auto& thorny = Monster(3086);
  thorny.SetHitted({});
  auto& shots = GameLogic::Release()->Bullet().All();
  ASSERT_EQ(shots.size(), 2u);
  EXPECT_LT(shots[0]->bulletAngle, 180);
  EXPECT_GE(shots[1]->bulletAngle, 180) << "one to each side";
  thorny.SetSuperArmor(true);
  thorny.SetHitted({});
  EXPECT_EQ(shots.size(), 2u);

  auto& bearer = Monster(3039);  // looks to the front, 180
  auto ratio = [&](bool through, float angle) { return bearer.GetHittedData(through, angle).hitratio; };
  EXPECT_EQ(ratio(false, 0), 1) << "it stands";
  JoyData way;
  way.name = "MoveJoy";
  way.action = "Run";
  bearer.m_MoveCtrl->AIMoveStart(way);
  // A bullet flying at 0 meets a face turned to 180 head on. One flying at 269 is 89 degrees off
  // that facing, so it travels roughly the way the bearer looks and comes from behind. With
  // through set, the front does not help either.
  EXPECT_FLOAT_EQ(ratio(false, 0), 0.4f);
  EXPECT_FLOAT_EQ(ratio(false, 269), 1) << "from behind";
  EXPECT_FLOAT_EQ(ratio(true, 0), 1);
}

TEST_F(Monsters, HelpersStrikeOnceAndFollow) {
  EntityBase& hero = MakeHero();
  for (int id : {1802, 1803}) {
    AddTemplate("Game/PartBody/PartBodyNode" + std::to_string(id),
                "<object name='x' layer='Player'><CapsuleCollider/><HitEdit/><EntityPartBodyBase/>"
                "<object name='Touch' layer='Player'><SphereCollider trigger='true'/><EntityTouch/></object></object>");
  }
  auto& monster = Monster(3001, {5, 0, 0});
  hero.GetObject().SetLayer(LayerManager::Get().Player);
  engine::Ref<EntityPartBodyBase> helper = hero.CreatePartBody(1802, {0, 0, 0}, 0);
  engine::Ref<EntityPartBodyBase> stays = hero.CreatePartBody(1803, {0, 0, 0}, 0);
  Frames(5);
  ASSERT_TRUE(helper) << "its owner touches it";
  hero.SetPosition({4, 0, 1});
  // The two draws are the offsets from the hero: 4 + 1 and 1 + 0.5 make the (5, 0, 1.5) expected
  // below.
  floats = {1, 0.5f};
  GameLogic::Release()->Game().OnGotoNextRoom();
  Frames(1);
  // Of the two, 1803 is gone after the change of room, while 1802 goes with the hero.
  EXPECT_FALSE(stays);
  ASSERT_TRUE(helper);
  EXPECT_EQ(helper->position(), (Vec3{5, 0, 1.5f}));
  // From 1.5 away it is brought within 0.5 of the monster. One touch takes 10 of the 500 HP and
  // uses the helper up.
  helper->SetPosition({5, 0, 0.5f});
  Frames(3);
  EXPECT_FALSE(helper);
  EXPECT_EQ(monster.m_EntityData->CurrentHP, 490);
}

}  // namespace
