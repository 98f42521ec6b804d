// Fights in a real run that end at any moment: by a stun, a death, an open door, or the player who leaves.
#include <random>
#include <set>

#include "core/ask.h"
#include "engine/scene.h"
#include "tables/characters.h"
#include "tests/ai/arena.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

namespace {

struct Ends : Arena, core::Answers<battle::Stage> {
  Ends() : Arena(Empty()) {
    play.Frames(2);
    Begin();
  }
  void Begin() {
    EXPECT_TRUE(BeginRun(play));
    Enter();
  }
  void Leave() {
    GameLogic::SetGameState(GameLogic::EGameState::Over);
    GameLogic::Release()->Release();
    BattleModuleData::Get().PutBack();
    play.Frames(2);
  }
  void Enter() {  // the next room, emptied
    EnterEmptyRoom(play);
    Clear();
  }
};

// TOLVANE_FIGHT=15 lets each fight that many seconds, and names them: for the sanitizers.
TEST_F(Ends, AnyMomentMayBeTheLast) {
  const char* wanted = std::getenv("TOLVANE_FIGHT");
  const int longest = 60 * (wanted ? std::atoi(wanted) : 2);
  std::mt19937 chance(5);
  unsigned end = 0;
  for (auto& row : Tables().Soldier_soldier().GetAllBeans()) {
    if (row.CharID > 8000) continue;
    engine::Ref<EntityBase> monster = &Monster(row.CharID, {0, 0, 3}, chance() % 2 == 0);
    monster->m_EntityData->MaxHP = monster->m_EntityData->CurrentHP = 1'000'000'000;  // the hero shoots back
    int moment = int(chance() % unsigned(longest));
    if (wanted) std::printf("%d %u %d\n", row.CharID, end % 4, moment), std::fflush(stdout);
    Frames(moment);
    ASSERT_TRUE(monster) << row.CharID;
    switch (end++ % 4) {
      case 0:
        monster->m_EntityData->UpdateDizzy(1);
        Frames(40);
        monster->m_EntityData->UpdateDizzy(-1);
        Frames(longest - moment);
        Clear();
        break;
      case 1:
        monster->ChangeHP(nullptr, -2'000'000'000);
        Frames(60);
        Clear();
        break;
      case 2:
        Enter();
        break;
      default:
        Leave();
        Begin();
    }
  }
  Leave();
}

// Whose volley has just begun. What is in the air flies on.
TEST_F(Arena, WhoIsDeadShootsNoMore) {
  auto& shots = GameLogic::Release()->Bullet();
  for (int id : {3012, 3013, 3022, 3031, 3055, 3064, 3091, 3096}) {
    engine::Ref<EntityBase> monster = &Monster(id, {0, 0, 3}, true);
    for (int i = 0; i < 500 && shots.Flying() == 0; ++i) Frames(1);
    ASSERT_GT(shots.Flying(), 0u) << id;
    monster->ChangeHP(nullptr, -2'000'000'000);
    for (int i = 0; i < 90; ++i) {
      size_t before = shots.Flying();
      Frames(1);
      EXPECT_LE(shots.Flying(), before) << id << ", frame " << i;
    }
    Clear();
  }
}

// The wave of a landing stays for a second.
TEST_F(Arena, WhoIsDeadHurtsNobodyWhereItHasLanded) {
  for (int id : {5005, 5046}) {
    engine::Ref<EntityBase> boss = &Monster(id, {0, 0, 0});
    auto flies = [&] { return boss && boss->position().y > 0.5f; };
    ASSERT_TRUE(play.Until(3000, flies)) << id;
    Hero().SetPosition({5, 0, -5});
    ASSERT_TRUE(play.Until(120, [&] { return !flies(); })) << id;
    play.Frames(1);
    ASSERT_TRUE(boss) << id;
    boss->ChangeHP(nullptr, -2'000'000'000);
    const int64_t health = Hero().m_EntityData->CurrentHP = Hero().m_EntityData->MaxHP;
    play.Frames(8);
    Hero().SetPosition({0, 0, -5});  // where it had aimed
    play.Frames(30);
    EXPECT_EQ(Hero().m_EntityData->CurrentHP, health) << id;
    Clear();
  }
}

// A pool hit for twice as much when its shooter fell meanwhile, and for nothing once the body had gone.
TEST_F(Arena, WhatAShotLeavesIsAsStrongAsItsShooter) {
  constexpr int kLob = 1018, kPool = 1019;
  std::vector<int64_t> strength;
  for (int fallen : {-1, 0, 1, 120}) {  // frames; -1: it stands
    engine::Ref<EntityBase> shooter = &Monster(3088, {0, 0, 3});
    BulletBase* shot = GameLogic::CreateBullet(shooter.get(), kLob, {0, 1, 3}, 0);
    ASSERT_TRUE(shot);
    shot->bMoveEnable = false;
    if (fallen >= 0) {
      shooter->ChangeHP(nullptr, -2'000'000'000);
      Frames(fallen);
    }
    EXPECT_EQ(shooter.get() == nullptr, fallen == 120);
    shot->Cache();
    for (auto* one : engine::Scene::Get().FindComponents<BulletBase>()) {
      if (one->GetInit() && one->BulletID == kPool) strength.push_back(one->mBulletTransmit.Damage()), one->Cache();
    }
    Clear();
  }
  ASSERT_EQ(strength.size(), 4u);
  EXPECT_GT(strength[0], 1);
  EXPECT_EQ(std::set(strength.begin(), strength.end()).size(), 1u) << "stands, falls, falls, has gone";
}

}  // namespace
