// A shooting range for pictures: a meadow without anything on it, the hero, and a monster without plans of its own.
#pragma once

#include <string>

#include "actors/entity_hero.h"
#include "app/driver.h"
#include "battle/entity_call_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "battle/self_attribute_data.h"
#include "core/game_node.h"
#include "engine/graphics/camera.h"
#include "engine/template.h"
#include "maps/room_map.h"
#include "tables/goods.h"
#include "tables/registry.h"

// Sets up a battle with a hero and one monster facing each other, and hands both to the caller.
// OpenRange lets the app run for 30 frames, switches the game to battle, makes the room, then has
// PutOnRange make the two fighters. Either pointer may be null, so callers test both.
struct Opponents {
  EntityHero* hero = nullptr;
  EntityBase* monster = nullptr;  // none of this number, or no content: none
};

// Null when nothing is made from the path or it has no T. Place and health are set after Init, so
// that they have the last word.
template <class T>
T* PutOnRange(const std::string& path, engine::Object* parent, int id, engine::Vec3 place, bool elite) {
  engine::Object* object = engine::MakeFrom(path, parent);
  T* entity = object ? object->Get<T>() : nullptr;
  if (!entity) return nullptr;
  entity->m_bElite = elite;
  entity->Init(id);
  entity->SetPosition(place);
  entity->m_EntityData->MaxHP = entity->m_EntityData->CurrentHP = 1'000'000'000;
  return entity;
}

// `seen`: half of the height that the picture shows, in cells.
inline Opponents OpenRange(Driver& play, int monster, bool elite, float seen) {
  play.Frames(30);
  GameLogic::SetInGame(true);
  GameLogic::SetGameState(GameLogic::EGameState::Gaming);
  if (GameNode::m_Root) GameNode::m_Root->SetActive(false);
  engine::MakeFrom("Range/Room", GameNode::m_Room);
  GameLogic::SelfAttribute().ClearBattle();
  GameLogic::SelfAttribute().Init();
  // 5001 gives Game/Boss/BossNode5001, while 5000 still gives Game/Soldier/SoldierNode5000.
  const char* node = monster > 5000 ? "Game/Boss/BossNode" : "Game/Soldier/SoldierNode";
  Opponents both{
      PutOnRange<EntityHero>("Game/Player/PlayerNode", GameNode::m_Battle, 1001, {0, 0, -4}, false),
      PutOnRange<EntityBase>(node + std::to_string(monster), GameNode::m_Monster, monster, {0, 0, 4}, elite)};
  // A null monster stays null through the cast, so a missing one passes; monsters of another type
  // are left as they are.
  auto* called = dynamic_cast<EntityCallBase*>(both.monster);
  if (called && called->GetAI()) called->GetAI()->DeInit();
  GameLogic::Map().CombineOffset = {-5, 8};
  GameLogic::Map().Read(CellGrid<int>(11, 17), Tables().Goods_goods());
  GameLogic::Release()->Game().SetRunning();
  // Without a camera, `seen` has no effect.
  auto* camera = GameNode::m_Camera ? GameNode::m_Camera->Get<engine::Camera>() : nullptr;
  if (camera) camera->size = seen;
  return both;
}
