/*
 * Keeps two grids: one holds how far each bomb reaches, the other is worked out from it as the
 * cells in danger. Laying or removing a bomb touches only the first; asking about danger or a safe
 * cell rebuilds the second and hands it to the path search as walls. A bomb that has just been
 * laid is therefore no obstacle to a path until one of those questions is asked.
 */
#include "maps/danger_grid.h"

#include "core/chance.h"
#include "maps/room_map.h"

void DangerGrid::BombRun_Init(const CellGrid<int>& tiledata) {
  bombrun_rect_ = bombrun_danger_ = tiledata;
  BombRun_danger_reset();
  BombRun_path_.Init(bombrun_danger_);
}

void DangerGrid::BombRun_Use(engine::Vec3 position, int length) {
  Cell at = map_.GetRoomXY(position);
  if (bombrun_rect_.Has(at)) bombrun_rect_[at] = length;
}
void DangerGrid::BombRun_Cache(engine::Vec3 position) { BombRun_Use(position, 0); }
bool DangerGrid::BombRun_is_empty(engine::Vec3 position) const {
  return bombrun_rect_.At(map_.GetRoomXY(position), 0) == 0;
}

bool DangerGrid::BombRun_is_danger(Cell cell) {
  BombRun_update_danger();
  return bombrun_danger_.At(cell, 0) > 0;
}

Cell DangerGrid::BombRun_get_safe_near(engine::Vec3 position) {
  Cell at = map_.GetRoomXY(position);
  BombRun_update_danger();
  std::vector<Cell> safe;
  bombrun_danger_.ForEach([&](Cell c) {
    if (bombrun_danger_[c] == 0) safe.push_back(c);
  });
  if (safe.empty()) return map_.RandomRoomXY();
  auto distance = [&](Cell c) { return (c.x - at.x) * (c.x - at.x) + (c.y - at.y) * (c.y - at.y); };
  int few = std::min(int(safe.size()), 3);
  // Squares order cells as distances do, and only the nearest three need sorting; with two safe
  // cells the draw is between those two.
  std::partial_sort(safe.begin(), safe.begin() + few, safe.end(),
                    [&](Cell a, Cell b) { return distance(a) < distance(b); });
  return safe[size_t(GameLogic::Random(0, few))];
}

std::vector<Cell> DangerGrid::BombRun_find_path(engine::Vec3 start, engine::Vec3 end) {
  return BombRun_path_.FindingPath(map_.GetRoomXY(start), map_.GetRoomXY(end));
}

void DangerGrid::BombRun_danger_reset() {
  bombrun_danger_.ForEach([&](Cell c) {
    if (bombrun_danger_[c] <= 10) bombrun_danger_[c] = 0;
  });
}

void DangerGrid::BombRun_update_danger() {
  BombRun_danger_reset();
  auto blast = [&](Cell c) { bombrun_danger_[c] = 1; };
  bombrun_rect_.ForEach([&](Cell c) {
    // Capped so that adding it to a coordinate cannot overflow; a reach of width plus height
    // already spans the room.
    int length = std::min(bombrun_rect_[c], bombrun_rect_.Width() + bombrun_rect_.Height());
    if (length <= 0) return;
    bombrun_rect_.ForEach({c.x - length, c.y}, {c.x + length, c.y}, blast);
    bombrun_rect_.ForEach({c.x, c.y - length}, {c.x, c.y + length}, blast);
  });
  BombRun_path_.Init(bombrun_danger_);
}
