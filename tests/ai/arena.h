// An open room of the real game, for monsters that fight in it. The hero stands at the near edge and does not shoot.
#pragma once

#include "actors/entity_hero.h"
#include "app/yard/battle_yard.h"
#include "actors/entity_monster_base.h"
#include "ai/ai_base.h"
#include "battle/battle_module_data.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/game_node.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "maps/room_map.h"
#include "tables/goods.h"
#include "tables/registry.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"
#include "weapons/bullets/bullet_manager.h"

struct Arena : GameTest {
  Arena() {
    play.Frames(2);
    WindowUI::CloseWindow(WindowID_Main);
    BattleYard::Enter();
    play.Frames(30);
    MakeRoom();
    auto peace = engine::MakeOwn<battle::Challenge>();
    peace->rules.AttackEnable = false;
    BattleModuleData::Get().SetChallenge(std::move(peace));
    Clear();
  }
  // Whatever stands in the room goes.
  void MakeRoom() {
    Open(*GameNode::m_Room);
    GameLogic::Map().Read(CellGrid<int>(11, 17), TableTool::LocalModelManager::Get().Goods_goods());
  }
  static EntityBase& Hero() { return *GameLogic::Self(); }
  static EntityManager& All() { return GameLogic::Release()->Entity(); }

  void Clear() {
    auto all = All().GetEntities();
    for (auto& one : all) {
      if (one) All().Remove(*one);
    }
    GameLogic::Release()->Bullet().CacheAll();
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

 private:
  static void Open(engine::Object& object) {
    int layer = object.Layer();
    if (layer == LayerManager::Get().Stone || layer == LayerManager::Get().Waters) object.SetActive(false);
    for (auto& child : object.Children()) Open(*child);
  }
};
