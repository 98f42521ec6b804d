// What a monster drops comes out of it one by one, every third frame, and lands on free cells around it. Out of one
// that has died it comes when the body bursts; a boss's springs out at once, in a fan below it.
#pragma once

#include <vector>

#include "battle/battle_drop_data.h"
#include "engine/live.h"
#include "engine/object.h"
#include "maps/cells.h"

class DeadGoodMgr : public engine::Live {
 public:
  struct Spray {
    engine::Vec3 position;
    std::vector<BattleDropData> goodslist;
    engine::Ref<engine::Object> parent;
    engine::Ref<engine::Object> body{};  // waits until this is gone, and comes out where it was
    bool fan = false;
  };

  DeadGoodMgr();
  void StartDrop(Spray spray, int radius);
  void DropAll();                      // now
  void DeInit() { running_.clear(); }  // what has not come out by now is lost

 private:
  struct Running : Spray {
    std::vector<Cell> cells{};
    Cell centre{};
    int frame = 0;
    size_t next = 0;
  };
  void Step(float);
  static void Drop(Running& spray);
  static engine::Vec3 GetRandomEndPosition(const std::vector<Cell>& cells, Cell centre);

  std::vector<Running> running_;
};
