// What a monster drops comes out of it one by one, every third frame, and lands on free cells around it.
#pragma once

#include <vector>

#include "battle/battle_drop_data.h"
#include "engine/live.h"
#include "engine/object.h"
#include "maps/cells.h"

class DeadGoodMgr : public engine::Live {
 public:
  DeadGoodMgr();
  void StartDrop(engine::Vec3 position, std::vector<BattleDropData> goodslist, int radius, engine::Object* parent);
  void DeInit() { sprays_.clear(); }  // what has not come out by now is lost

 private:
  struct Spray {
    engine::Vec3 position;
    std::vector<BattleDropData> goodslist;
    std::vector<Cell> cells{};
    Cell centre{};
    engine::Ref<engine::Object> parent{};
    int frame = 0;
    size_t next = 0;
  };
  void Step(float);
  static void Drop(const Spray& spray, const BattleDropData& one);
  static engine::Vec3 GetRandomEndPosition(const std::vector<Cell>& cells, Cell centre);

  std::vector<Spray> sprays_;
};
