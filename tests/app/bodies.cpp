// Every character that the tables name has what a fight asks of it.
#include "battle/body_mask.h"
#include "battle/entity_types.h"
#include "engine/assets.h"
#include "engine/clip_player.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tests/harness/game.h"

using namespace engine;

namespace {

// Walks the character table and loads what a row names: the fighting object by type and id, the
// texture if one is given, and the body model. Models go into a set first, so rows that share one
// have it checked once. Check then wants the rig, its nodes and its clips, and the hero's weapon
// bodies go through it as well. A type without a folder here gets null, and its row is tested for
// model and texture alone.
const char* NodeOf(EntityType type) {
  switch (type) {
    case EntityType::Soldier:
      return "Game/Soldier/SoldierNode";
    case EntityType::Boss:
      return "Game/Boss/BossNode";
    case EntityType::Baby:
      return "Game/Baby/BabyNode";
    case EntityType::PartBody:
      return "Game/PartBody/PartBodyNode";
    case EntityType::Tower:
      return "Game/Tower/TowerNode";
    default:
      return nullptr;
  }
}

// An ASSERT leaves only this function, so a model that lacks a part does not keep the next ones
// from being checked.
void Check(const std::string& model) {
  SCOPED_TRACE(model);
  auto made = Resources::Get().Load<Template>("Game/Models/" + model);
  ASSERT_TRUE(made);
  auto* rig = made->Original().Get<BodyMask>();
  ASSERT_TRUE(rig);
  for (auto& node : {rig->Body, rig->RotateMask, rig->EffectMask, rig->HPMask, rig->HeadMask, rig->FootMask,
                     rig->BulletHitMask, rig->SpecialHitMask, rig->HeadTopEffect, rig->LeftWeapon, rig->RightWeapon,
                     rig->LeftBullet, rig->BodyCenter, rig->AnimatorBodyObj}) {
    ASSERT_TRUE(node);
  }
  auto* player = rig->AnimatorBodyObj->Get<ClipPlayer>();
  ASSERT_TRUE(player && player->clips);
  for (const char* state :
       {"Idle", "Run", "Hitted", "AttackPrev", "AttackEnd", "Dead", "Call", "Skill", "Continuous", "Dizzy", "SkillEnd",
        // asked for by name
        "Begin", "Jump", "MoveMiss", "MoveShow", "Jump3011", "FireAttackPrev1", "FireAttackEnd1", "Recharging",
        "ClawAttack", "CastSpell", "Spawn", "SpinAttack"}) {
    EXPECT_TRUE(player->Has(state)) << state;
  }
}

struct BodiesTest : GameTest {};

TEST_F(BodiesTest, EveryCharacterHasABodyThatMovesAndAnObjectThatFights) {
  std::set<std::string> models;
  for (auto& row : Tables().Character_Char().GetAllBeans()) {
    models.insert(row.ModelID);
    if (const char* node = NodeOf(EntityType(row.TypeID))) {
      // The id is appended to the folder's node name: a Soldier with CharID 3001 is looked for at
      // Game/Soldier/SoldierNode3001.
      EXPECT_TRUE(Resources::Get().Load<Template>(node + std::to_string(row.CharID))) << row.CharID;
    }
    if (!row.TextureID.empty()) {
      EXPECT_TRUE(Resources::Get().Load<Texture>("Game/ModelsTexture/" + row.TextureID)) << row.TextureID;
    }
  }
  EXPECT_GT(models.size(), 192u);  // each its own
  for (const std::string& model : models) Check(model);
}

TEST_F(BodiesTest, TheHeroHasABodyForEachWeaponItCanWearInBothForms) {
  for (int kind = 1; kind <= 4; ++kind) {
    // Kind 1 with better 2 asks for model 2020102; kind 4 with hero 8 below asks for 1020408.
    for (int better : {1, 2}) Check(std::to_string(2020000 + kind * 100 + better));
    for (int hero = 1; hero <= 8; ++hero) Check(std::to_string(1020000 + kind * 100 + hero));
  }
}

}  // namespace
