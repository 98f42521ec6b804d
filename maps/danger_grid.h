// Where bombs lie in a room, and which cells their blasts reach: a cross as long as the bomb says.
#pragma once

#include "maps/find_path.h"

class RoomMap;
namespace engine {
struct Vec3;
}

class DangerGrid {
 public:
  explicit DangerGrid(RoomMap& map) : map_(map) {}
  void BombRun_Init(const CellGrid<int>& tiledata);  // every tile of it counts as a bomb of its value

  void BombRun_Use(engine::Vec3 position, int length);  // a bomb is laid
  void BombRun_Cache(engine::Vec3 position);            // it is gone
  bool BombRun_is_empty(engine::Vec3 position) const;

  bool BombRun_is_danger(Cell cell);
  bool BombRun_is_danger(int x, int y) { return BombRun_is_danger(Cell{x, y}); }
  Cell BombRun_get_safe_near(engine::Vec3 position);  // any cell when none is safe
  // Around the blasts, as they were when danger was last asked for.
  std::vector<Cell> BombRun_find_path(engine::Vec3 start, engine::Vec3 end);

 private:
  void BombRun_danger_reset();
  void BombRun_update_danger();

  RoomMap& map_;
  CellGrid<int> bombrun_rect_;    // how far a bomb reaches; 0: none
  CellGrid<int> bombrun_danger_;  // 0 safe, 1 in a blast, above 10 the map's own
  FindPath BombRun_path_;
};
