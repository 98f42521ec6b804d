// Physics layers by name, and the masks that bullets, rays and steps use.
//
//   Physics::Get().Ray(from, way, 5, LayerManager::Get().HitEntity);
#pragma once

#include <cstdint>

#include "tables/weapons.h"

struct LayerManager {
  static const LayerManager& Get();  // of the running game

  LayerManager();  // as the project numbers them now

  int UI, Player, Map, Goods, Fly, MapOutWall, Bullet, Bullet2Map, PlayerAbsorb, PlayerAbsorbImme;
  int Entity2MapOutWall, Entity2Stone, Entity2Water, Stone, Waters, BattleHits, BulletResist, Hide;

  uint32_t HitEntity, MapAllInt, Move_Ground;
  uint32_t Walls, OuterWalls;  // that stop shots; those of the room alone
  static constexpr uint32_t Move_Fly = 0;
  uint32_t GetBullet(TableTool::BulletLayer kind) const { return bulletTriggers_[int(kind)]; }
  bool IsCollisionMap(int layer) const { return layer == Stone || layer == Waters || layer == MapOutWall; }

  bool IsStep = false;  // the hero is on a bridge

  // Places in the order of drawing.
  static constexpr int RenderQueue_Fly = 3000, RenderQueue_Default = 2000;

 private:
  uint32_t bulletTriggers_[3];
};
