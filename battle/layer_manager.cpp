/*
 * Looks up the project's physics layers by name and joins some of them into bit masks. The lookup
 * runs in the constructor alone, so an object keeps the numbers that it read then. Get hands out
 * the one that the battle hub holds.
 */
#include "battle/layer_manager.h"

#include "battle/battle_hub.h"
#include "battle/game_logic.h"
#include "engine/layers.h"

const LayerManager& LayerManager::Get() { return BattleHub::Get().layers; }

LayerManager::LayerManager() {
  const engine::Layers& table = engine::Layers::Get();
  auto number = [&](std::string_view name) { return table.Number(name); };
  UI = number("UI"), Player = number("Player"), Map = number("Map"), Goods = number("Goods"), Fly = number("Fly");
  MapOutWall = number("MapOutWall"), Bullet = number("Bullet"), Bullet2Map = number("Bullet2Map");
  PlayerAbsorb = number("PlayerAbsorb"), PlayerAbsorbImme = number("PlayerAbsorbImme");
  Entity2MapOutWall = number("Entity2MapOutWall"), Entity2Stone = number("Entity2Stone");
  Entity2Water = number("Entity2Water"), Stone = number("Stone"), Waters = number("Waters");
  BattleHits = number("BattleHits"), BulletResist = number("BulletResist"), Hide = number("Hide");

  HitEntity = table.Mask({"Player"});
  MapAllInt = table.Mask({"Waters", "Stone", "MapOutWall"});
  Walls = table.Mask({"MapOutWall", "Bullet2Map"});
  OuterWalls = table.Mask({"MapOutWall"});
  Move_Ground = table.Mask({"Waters", "Stone"});
  // The enum value is the index, so the three kinds must lie within 0 to 2. All three masks hold
  // Player and BulletResist; eOnlyOut adds MapOutWall, and eAll adds Bullet2Map to that.
  bulletTriggers_[int(TableTool::BulletLayer::eAll)] =
      table.Mask({"MapOutWall", "Player", "Bullet2Map", "BulletResist"});
  bulletTriggers_[int(TableTool::BulletLayer::eOnlyOut)] = table.Mask({"MapOutWall", "Player", "BulletResist"});
  bulletTriggers_[int(TableTool::BulletLayer::eNone)] = table.Mask({"BulletResist", "Player"});
}
