// A shooting range: entities, walls and bullets by their own rows, in a scene without graphics.
#pragma once

#include <gtest/gtest.h>

#include "battle/layer_manager.h"
#include "tests/battle/fight.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"
#include "weapons/bullets/classes.h"

struct Range : Fight {
  EntityBase& hero;

  // The comma makes Prepare run before MakeHero, so layers and classes are in place when the first
  // entity is made.
  Range() : hero((Prepare(), MakeHero())) {}
  ~Range() override { GameLogic::Release()->Release(); }

  static void Prepare() {
    engine::Layers::Get().Set({{"Default", "Player", "Map", "Stone", "Waters", "MapOutWall", "Hide", "UI", "Fly",
                                "Bullet2Map", "BulletResist", "Bullet"},
                               {}});
    BattleHub::Get().layers = LayerManager();
    AddBulletClasses(engine::Classes::Get());
  }
  // A bullet by its columns of Weapon_weapon, with a component and a shape; seen as an empty object.
  void AddBullet(int id, const std::string& component = "<BulletBase/>",
                 const std::string& shape = "<SphereCollider radius='0.2'/>") {
    // Only the template is made here; the row has to exist in the tables. Adding an id again gives
    // later bullets the new component and shape.
    AddTemplate("Game/Bullet/Bullet" + std::to_string(id), "<object name='x'>" + component + shape + "</object>");
  }
  EntityBase& MakeMonster(engine::Vec3 at, int64_t hp = 100000) {
    TestMonster& monster = Make<TestMonster>(3001);
    monster.GetObject().SetLayer(engine::Layers::Get().Number("Player"));
    monster.SetPosition(at);
    // Both values are set together so that Lost begins at 0; the default health outlasts ordinary
    // hits.
    monster.m_EntityData->CurrentHP = monster.m_EntityData->MaxHP = hp;
    return monster;
  }
  // The size is the full extent around the middle: at z = 3 with a depth of 1 the near face is at
  // 2.5.
  engine::Object& MakeWall(engine::Vec3 at, engine::Vec3 size, const char* layer = "MapOutWall") {
    engine::Object& wall = engine::Object::Make("wall");
    wall.SetLayer(engine::Layers::Get().Number(layer));
    wall.SetPosition(at);
    wall.Add<engine::BoxCollider>().SetSize(size);
    return wall;
  }
  // Counts from MaxHP, so losses add up over several hits until a test fills the health again.
  static int64_t Lost(const EntityBase& entity) { return entity.m_EntityData->MaxHP - entity.m_EntityData->CurrentHP; }
};
