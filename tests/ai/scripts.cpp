// Every monster and every boss fights in a room of its own.
#include "battle/doors.h"
#include "core/error_reports.h"
#include "core/timer.h"
#include "engine/clip_player.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "tables/characters.h"
#include "tests/ai/arena.h"
#include "weapons/bullets/bullet_manager.h"

#include <set>
#include <sstream>

using namespace engine;

namespace {

// What somebody who watches a monster sees, in words: a line for each frame in which something changes.
class Watcher {
 public:
  explicit Watcher(EntityBase& entity) : entity_(&entity) {}

  std::string Look() {
    if (!entity_ || !entity_->m_AniCtrl) return Said("gone");
    std::string now;
    for (const char* state : {"Idle", "Run", "Hitted", "AttackPrev", "AttackEnd", "Dead", "Call", "Skill", "Continuous",
                              "Dizzy", "SkillEnd"}) {
      if (entity_->m_AniCtrl->IsCurrentState(state)) now += state;
    }
    if (entity_->m_MoveCtrl && entity_->m_MoveCtrl->GetMoving()) now += ", walks";
    if (entity_->position().y > 0.01f) now += ", flies";
    if (entity_->position().y < -0.01f) now += ", is under the ground";
    if (!entity_->GetMeshShow()) now += ", is hidden";
    if (entity_->m_Weapon && entity_->m_Weapon->m_Data) {
      now += ", weapon " + std::to_string(entity_->m_Weapon->m_Data->WeaponID);
    }
    return Said(now);
  }
  Vec3 Place() const { return entity_ ? entity_->position() : Vec3{}; }

 private:
  std::string Said(const std::string& now) { return now == before_ ? "" : before_ = now; }
  Ref<EntityBase> entity_;
  std::string before_;
};

// TOLVANE_WATCH="3001 5001" test_ai --gtest_filter=*Watch* tells frame by frame what they do, one after the other.
TEST_F(Arena, Watch) {
  const char* wanted = std::getenv("TOLVANE_WATCH");
  std::istringstream ids(wanted ? wanted : "3001");
  for (int id; ids >> id;) {
    auto& monster = Monster(id);
    Watcher watcher(monster);
    size_t lines = 0;
    for (int frame = 0; frame < 900; ++frame) {
      Frames(1);
      std::string line = watcher.Look();
      if (line.empty()) continue;
      ++lines;
      Vec3 at = watcher.Place();
      if (wanted) std::printf("%d %5.2f  %s  (%.1f %.1f)\n", id, frame / 60., line.c_str(), double(at.x), double(at.z));
    }
    EXPECT_TRUE(wanted || lines > 5);
    Clear();
  }
}

// Elites too. What one does beside its list shows in its shots and in those whom it summons. Three of them had no curve
// to leap along, and what one boss lets fall flew away: that was reported, and nobody listened.
TEST_F(Arena, EveryMonsterAndBossActs) {
  const std::set<int> idle{3016, 5011};
  core::CaughtReports reports;
  for (auto& row : Tables().Soldier_soldier().GetAllBeans()) {
    int id = row.CharID;
    if (id > 8000 || idle.count(id)) continue;
    Ref<EntityCallBase> monster = &Monster(id, {0, 0, 3}, id % 2 == 0);
    Watcher watcher(*monster);
    watcher.Look();
    auto acts = [&] {
      Frames(1);
      return !watcher.Look().empty() || All().GetEntities().size() > 1 || GameLogic::Release()->Bullet().Flying() > 0;
    };
    int frames = 0;
    while (frames < 400 && !acts()) ++frames;
    EXPECT_LT(frames, 400) << id << " only stands there";
    Frames(120);
    if (monster) monster->m_EntityData->CurrentHP = monster->m_EntityData->MaxHP / 10;  // some then heal
    Frames(400);
    Clear();
    for (auto& report : reports.Take()) ADD_FAILURE() << id << " " << report.title << ": " << report.message;
  }
}

// In the pose of its storm no attack begins: one after the other was announced, and none came.
TEST_F(Arena, WhatGaleAnnouncesComes) {
  auto& boss = Monster(5033);
  auto in = [&](const char* state) { return boss.m_AniCtrl->IsCurrentState(state); };
  int storms = 0, attacks = 0, armed = 0;
  for (int frame = 0, before = 0; frame < 7200; ++frame) {
    bool stormed = in("Continuous"), struck = in("AttackPrev");
    Frames(1);
    storms += in("Continuous") && !stormed;
    attacks += in("AttackPrev") && !struck;
    int weapon = boss.m_Weapon && boss.m_Weapon->m_Data ? boss.m_Weapon->m_Data->WeaponID : 0;
    if (weapon != std::exchange(before, weapon) && in("Continuous")) ++armed;
  }
  EXPECT_GT(storms, 5);
  EXPECT_GT(attacks, 10);
  EXPECT_EQ(armed, 0) << "times it took up a weapon and did not strike";
}

// It had no bullets for that.
TEST_F(Arena, OneOfThemShootsBack) {
  auto& monster = Monster(3086);
  Frames(30);
  EXPECT_TRUE(monster.SetHitted({}));
  EXPECT_EQ(GameLogic::Release()->Bullet().Flying(), 2u);
}

// All walked, and what hurts those who fly hurt nobody more.
TEST_F(Arena, BatsBeesAndRavensFly) {
  for (int id : {3008, 3009, 3033, 3056, 3034, 3092}) EXPECT_TRUE(Monster(id).GetFlying()) << id;
  for (int id : {3001, 3012, 3028}) EXPECT_FALSE(Monster(id).GetFlying()) << id;
}

// An effect that is missing is only not seen: nobody reports it.
TEST_F(Arena, WhatTheyPutDownIsThere) {
  for (const char* path :
       {"Game/PrevEffect/TowerPrev_3057", "Game/PrevEffect/prev_circle", "Effect/Monster/3097_blue",
        "Effect/Monster/3097_red", "Effect/Monster/3097_yellow", "Game/WeaponHand/WeaponHand1018Effect"}) {
    EXPECT_TRUE(Resources::Get().Load<Template>(path)) << path;
  }
  for (const char* colour : {"blue", "red", "yellow"}) {
    EXPECT_TRUE(Resources::Get().Load<Texture>("Game/ModelsTexture/3097_" + std::string(colour))) << colour;
  }
}

}  // namespace
