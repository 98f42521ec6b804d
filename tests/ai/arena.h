// An emptied room of a real run, for monsters that fight in it. The hero stands at the near edge and does not shoot.
#pragma once

#include "actors/entity_hero.h"
#include "actors/entity_monster_base.h"
#include "ai/ai_base.h"
#include "battle/battle_module_data.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "player/empty_room.h"
#include "tests/harness/game.h"

struct Arena : GameTest {
  Arena() {
    play.Frames(2);
    EXPECT_TRUE(BeginRun(play));
    EnterEmptyRoom(play);
    auto peace = engine::MakeOwn<battle::Challenge>();
    peace->rules.AttackEnable = false;
    BattleModuleData::Get().SetChallenge(std::move(peace));
    Clear();
  }
  static EntityBase& Hero() { return *GameLogic::Self(); }
  static EntityManager& All() { return GameLogic::Release()->Entity(); }

  void Clear() {
    RemoveMonsters();
    Hero().SetPosition({0, 0, -5});
    play.Frames(2);
  }
  // As a room makes them.
  EntityCallBase& Monster(int id, engine::Vec3 place = {0, 0, 3}, bool elite = false) {
    const char* kind = id < 5000 ? "Game/Soldier/SoldierNode" : "Game/Boss/BossNode";
    auto node = engine::Resources::Get().Load<engine::Template>(kind + std::to_string(id));
    auto& monster = *node->Instantiate(GameNode::m_Monster).Get<EntityCallBase>();
    monster.SetPosition(place);
    monster.m_bElite = elite;
    monster.Init(id);
    return monster;
  }
  // Frames in which nobody dies.
  void Frames(int count) {
    for (; count > 0; --count) {
      Hero().m_EntityData->CurrentHP = Hero().m_EntityData->MaxHP;
      play.Frames(1);
    }
  }

 protected:
  struct Empty {};
  explicit Arena(Empty) {}  // without a room yet
};
